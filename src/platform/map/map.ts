/** A place in GCJ-02; backends may send it as texts. */
export interface Spot {
  latitude: number | string
  longitude: number | string
}

export interface MapMarker extends Spot {
  id: string
  icon: string
  /** Pixels; 40 when left out. */
  width?: number
  height?: number
  /** What a screen reader calls a marker without a label. */
  name?: string
  /** A short text above the icon. */
  label?: string
  labelColor?: string
}

export interface MapCircle extends Spot {
  /** Metres. */
  radius: number
  color?: string
  fillColor?: string
}

export interface MapLine {
  points: Spot[]
  color?: string
  width?: number
  dotted?: boolean
}

export interface MapPolygon {
  points: Spot[]
  color?: string
  fillColor?: string
  width?: number
}

/** What a map shows of the world, in degrees. */
export interface MapArea {
  south: number
  west: number
  north: number
  east: number
}

/** More markers hide each other and make cheap phones stutter; a closer look brings out the others. */
const most = 200

/** Those of many places that a map draws: what it shows, and no more than can be told apart. */
export const drawnIn = <Place extends Spot>({ south, west, north, east }: MapArea, places: Place[]) =>
  places
    .filter(({ latitude: y, longitude: x }) => +y >= south && +y <= north && +x >= west && +x <= east)
    .slice(0, most)
