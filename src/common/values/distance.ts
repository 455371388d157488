const radians = (degrees: number | string) => (Number(degrees) * Math.PI) / 180

/** The distance of two places in km, to a tenth of a metre; NaN when one of them can't be read. */
export function kilometresBetween(
  lat1: number | string,
  lng1: number | string,
  lat2: number | string,
  lng2: number | string,
) {
  const [from, to] = [radians(lat1), radians(lat2)]
  const north = Math.sin((from - to) / 2) ** 2
  const east = Math.sin((radians(lng1) - radians(lng2)) / 2) ** 2
  const distance = 2 * Math.asin(Math.sqrt(north + Math.cos(from) * Math.cos(to) * east)) * 6378.137
  return Math.round(distance * 10000) / 10000
}
