/** `20u` in a style is 20 of the 750 units that span the app's width. */
export const responsiveUnit = {
  Token: {
    dimension: ({ unit, value }: { unit: string; value: number }) =>
      unit === 'u' ? { raw: `calc(${value} * var(--u))` } : undefined,
  },
}
