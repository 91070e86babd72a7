/** Where the wheels stand after a turn: the uppermost change holds, and the wheels below it return to their top. */
export function afterTurn([province, city]: number[], [newProvince = 0, newCity = 0, district = 0]: number[]) {
  if (newProvince !== province) return [newProvince, 0, 0]
  return [newProvince, newCity, newCity === city ? district : 0]
}
