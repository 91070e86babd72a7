/** The items in whose text the keyword occurs, in whatever case. */
export function matching<Item>(items: Item[], keyword: string, textOf: (item: Item) => string) {
  const wanted = keyword.trim().toLowerCase()
  return items.filter(item => textOf(item).toLowerCase().includes(wanted))
}
