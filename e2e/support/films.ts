/** A show of the day after tomorrow, in UTC+8: slot 2 is in 1号激光厅, slot 4 in 巨幕厅. */
export function seatsPage(slot: number) {
  const date = new Date(Date.now() + (48 + 8) * 3_600_000).toISOString().slice(0, 10)
  return `/pages/movie/seats?cityId=5&cinemaId=301&filmId=2001&date=${date}&showId=301_2001_${date}_${slot}`
}
