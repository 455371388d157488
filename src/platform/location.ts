import { settings } from '@/app/settings'
import { http } from './http'

/** WGS-84 is what satellites say, GCJ-02 what the map service speaks, BD-09 what stored shops have. */
export type CoordinateSystem = 'gcj02' | 'bd09' | 'wgs84'

/** A place on the earth in degrees; it names its system, since the three lie hundreds of metres apart. */
export interface Point<System extends CoordinateSystem = 'gcj02'> {
  latitude: number
  longitude: number
  system: System
}

/** Backends send coordinates as texts as well. */
export const point = <System extends CoordinateSystem = 'gcj02'>(
  latitude: number | string,
  longitude: number | string,
  system = 'gcj02' as System,
): Point<System> => ({ latitude: Number(latitude), longitude: Number(longitude), system })

const { PI, sin, cos, sqrt, abs } = Math

/** The sum of sines that GCJ-02 is made of: a height and the half turns in each degree. */
const waves = (degrees: number, ...parts: [height: number, turns: number][]) =>
  parts.reduce((sum, [height, turns]) => sum + (2 / 3) * height * sin(degrees * turns * PI), 0)

/** How far GCJ-02 moves a point of WGS-84, in degrees; nothing outside China. */
function shift(latitude: number, longitude: number) {
  if (longitude < 72.004 || longitude > 137.8347 || latitude < 0.8293 || latitude > 55.8271) return [0, 0]
  const x = longitude - 105
  const y = latitude - 35
  const both = 0.1 * x * y + waves(x, [20, 6], [20, 2])
  const north =
    2 * x + 3 * y + 0.2 * y * y + 0.2 * sqrt(abs(x)) + waves(y, [20, 1], [40, 1 / 3], [160, 1 / 12], [320, 1 / 30])
  const east =
    x + 2 * y + 0.1 * x * x + 0.1 * sqrt(abs(x)) + waves(x, [20, 1], [40, 1 / 3], [150, 1 / 12], [300, 1 / 30])
  const radius = 6378245
  const flattening = 0.006693421622965943
  const angle = (latitude * PI) / 180
  const bend = 1 - flattening * sin(angle) ** 2
  return [
    ((both + north - 100) * 180 * bend ** 1.5) / (radius * (1 - flattening) * PI),
    ((both + east + 300) * 180 * sqrt(bend)) / (radius * cos(angle) * PI),
  ]
}

export function toGcj02({ latitude, longitude }: Point<'wgs84'>): Point {
  const [north, east] = shift(latitude, longitude)
  return point(latitude + north, longitude + east)
}

/** Right to about a metre. */
export function toWgs84({ latitude, longitude }: Point): Point<'wgs84'> {
  const [north, east] = shift(latitude, longitude)
  return point(latitude - north, longitude - east, 'wgs84')
}

/** denied: the user refused. off: the phone's own location service is switched off. */
export type LocationProblem = 'denied' | 'off' | 'failed'

export class LocationError extends Error {
  override name = 'LocationError'
  constructor(readonly kind: LocationProblem) {
    super(kind)
  }
}

/** Whether the user lets this app know the position; nothing when the browser keeps that to itself. */
export async function locationPermission() {
  try {
    return (await navigator.permissions.query({ name: 'geolocation' })).state
  } catch {
    return undefined
  }
}

async function problemOf({ code }: GeolocationPositionError): Promise<LocationProblem> {
  if (code === 2) return 'off'
  if (code !== 1) return 'failed'
  // The user agreed and the browser still may not: the phone itself keeps the position back.
  return (await locationPermission()) === 'granted' ? 'off' : 'denied'
}

const ask = (options: PositionOptions) =>
  new Promise<GeolocationPosition>((resolve, reject) =>
    navigator.geolocation.getCurrentPosition(resolve, reject, options),
  )

async function fromPhone(): Promise<Point<'wgs84'>> {
  try {
    const { coords } = await ask({ enableHighAccuracy: true, timeout: 8000, maximumAge: 10000 }).catch(error => {
      // Under a roof satellites stay silent; the network's rough position is better than none.
      if (error.code === 1) throw error
      return ask({ timeout: 8000, maximumAge: 120000 })
    })
    return point(coords.latitude, coords.longitude, 'wgs84')
  } catch (error) {
    throw new LocationError(await problemOf(error as GeolocationPositionError))
  }
}

/** Browsers have a position for pages that came by https only. */
const hasSource = () => isSecureContext && 'geolocation' in navigator

/** During development the practice backend stands in for a machine that does not know where it is. */
async function fromPractice(): Promise<Point> {
  const url = new URL('/practice/position', settings.mapBase).href
  const { text } = await http.send({ method: 'GET', url, headers: {}, timeout: 5000 })
  const { latitude, longitude } = JSON.parse(text).data
  return point(latitude, longitude)
}

async function find(): Promise<Point<'wgs84'>> {
  try {
    if (!hasSource()) throw new LocationError('off')
    return await fromPhone()
  } catch (error) {
    if (!import.meta.env.DEV || (error as LocationError).kind === 'denied') throw error
    return toWgs84(
      await fromPractice().catch(() => {
        throw error
      }),
    )
  }
}

/** The phone's position. Fails with a `LocationError`. */
export function getPosition(): Promise<Point>
export function getPosition<System extends 'gcj02' | 'wgs84'>(system: System): Promise<Point<System>>
export async function getPosition(system: 'gcj02' | 'wgs84' = 'gcj02'): Promise<Point<'gcj02' | 'wgs84'>> {
  const found = await find()
  return system === 'wgs84' ? found : toGcj02(found)
}

function followPractice(callback: (point: Point) => void) {
  let stopped = false
  const tell = async () => {
    const found = await fromPractice().catch(() => undefined)
    if (found && !stopped) callback(found)
  }
  void tell()
  const timer = setInterval(tell, 10000)
  return () => {
    stopped = true
    clearInterval(timer)
  }
}

/** Tells each new position until the returned function is called. A browser goes silent in the background. */
export function watchPosition(callback: (point: Point) => void, onError?: (error: LocationError) => void) {
  let stop = () => {}
  let stopped = false

  async function failed(error?: GeolocationPositionError) {
    const kind = await (error ? problemOf(error) : 'off')
    if (stopped) return
    if (import.meta.env.DEV && kind !== 'denied') {
      stop()
      stop = followPractice(callback)
    } else onError?.(new LocationError(kind))
  }

  if (hasSource()) {
    const tell = ({ coords }: GeolocationPosition) =>
      callback(toGcj02(point(coords.latitude, coords.longitude, 'wgs84')))
    const watch = navigator.geolocation.watchPosition(tell, failed, { enableHighAccuracy: true, maximumAge: 5000 })
    stop = () => navigator.geolocation.clearWatch(watch)
  } else void failed()

  return () => {
    stopped = true
    stop()
  }
}
