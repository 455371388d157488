interface Position {
  longitude: number | string
  latitude: number | string
}

const turn = (Math.PI * 3000) / 180

/** Customers and visits are stored in other coordinates than those of the map service. */
export function storedPosition({ longitude, latitude }: Position) {
  const x = Number(longitude)
  const y = Number(latitude)
  const distance = Math.hypot(x, y) + 0.00002 * Math.sin(y * turn)
  const angle = Math.atan2(y, x) + 0.000003 * Math.cos(x * turn)
  return { longitude: distance * Math.cos(angle) + 0.0065, latitude: distance * Math.sin(angle) + 0.006 }
}

/** Where a stored position lies on the map. */
export function mapPosition({ longitude, latitude }: Position) {
  const x = Number(longitude) - 0.0065
  const y = Number(latitude) - 0.006
  const distance = Math.hypot(x, y) - 0.00002 * Math.sin(y * turn)
  const angle = Math.atan2(y, x) - 0.000003 * Math.cos(x * turn)
  return { longitude: distance * Math.cos(angle), latitude: distance * Math.sin(angle) }
}
