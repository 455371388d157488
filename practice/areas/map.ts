/*
 * Answers map requests from a small fixed table instead of a real map service. The places to
 * search are worked out once at load from the districts and their streets, so the same question
 * gets the same answer. Both map endpoints read the asked point in the same way and measure from
 * it: one picks the nearest district and makes up an address there, the other sorts matching
 * places by distance.
 */
import { mapPosition } from '@/common/values/positions'
import { ok, type Area, type PracticeRequest } from '../practice'

/**
 * `streets` is one text split at blanks, so a street name must not contain a blank. The order of
 * names is province, city, district.
 */
const district = (
  adcode: string,
  names: [string, string, string],
  lat: number,
  lng: number,
  town: string,
  streets: string,
) => ({
  adcode,
  province: names[0],
  city: names[1],
  district: names[2],
  lat,
  lng,
  town,
  streets: streets.split(' '),
})

/**
 * The first row doubles as the starting point for a search without a readable location, so moving
 * it changes those distances.
 */
const districts = [
  district('420103', ['湖北省', '武汉市', '江汉区'], 30.6015, 114.2709, '民意街道', '江汉路 新华路 建设大道'),
  district('420106', ['湖北省', '武汉市', '武昌区'], 30.5539, 114.3159, '中南路街道', '武珞路 中南路 和平大道'),
  district('420102', ['湖北省', '武汉市', '江岸区'], 30.5999, 114.3094, '大智街道', '中山大道 沿江大道 黄浦大街'),
  district('130102', ['河北省', '石家庄市', '长安区'], 38.0367, 114.5389, '青园街道', '中山东路 建华北大街 和平东路'),
  district('130108', ['河北省', '石家庄市', '裕华区'], 38.0064, 114.5314, '裕强街道', '裕华东路 体育南大街 槐安东路'),
  district('440106', ['广东省', '广州市', '天河区'], 23.1247, 113.3612, '石牌街道', '天河路 黄埔大道中 中山大道西'),
]

const kinds = ['顺达汽车维修中心', '中石化加油站', '汽配城东门', '安居小区', '物流园停车场', '便民服务中心']

/** Two places on each street, always the same ones. */
const places = districts.flatMap((area, row) =>
  area.streets.flatMap((street, at) =>
    [0, 1].map(side => {
      // The first street gets numbers 18 and 82, the second 55 and 119, the third 92 and 156. In
      // the title, `at * 2 + side` runs from 0 to 5, so the six places of a district each get a
      // different kind, and `row` shifts which one comes first.
      const number = 18 + 37 * at + 64 * side
      return {
        id: `${area.adcode}${at}${side}`,
        title: street + kinds[(row + at * 2 + side) % kinds.length],
        address: `${area.province}${area.city}${area.district}${street}${number}号`,
        location: { lat: area.lat + 0.004 * (at - 1) + 0.0015 * side, lng: area.lng + 0.005 * (side - at + 0.5) },
        area,
      }
    }),
  ),
)

/**
 * Both values are degrees. `metres` counts 111320 metres to a degree and shrinks the longitude
 * part by the cosine of the latitude, so 0.01 degrees of latitude come to 1113 metres.
 */
interface Spot {
  lat: number
  lng: number
}

/** Good enough to tell which of two places is nearer. */
const metres = (one: Spot, other: Spot) =>
  Math.round(Math.hypot(one.lat - other.lat, (one.lng - other.lng) * Math.cos((one.lat * Math.PI) / 180)) * 111320)
const byDistance = (from: Spot) => (one: Spot, other: Spot) => metres(from, one) - metres(from, other)

/**
 * Expects latitude first, as in '30.6,114.3'. A missing location leaves `lng` undefined, which
 * fails the check below, so the caller gets undefined and not a point at zero.
 */
function readPoint({ location = '', coord_type }: PracticeRequest['query']): Spot | undefined {
  const [lat, lng] = location.split(',').map(Number)
  if (!Number.isFinite(lat) || !Number.isFinite(lng)) return undefined
  // Only type '3' is converted by `mapPosition`; with another type, or none, the numbers are taken
  // as they stand.
  if (coord_type !== '3') return { lat, lng }
  const { latitude, longitude } = mapPosition({ longitude: lng, latitude: lat })
  return { lat: latitude, lng: longitude }
}

const wrong = { status: 310, message: '请求参数信息有误' }

export default {
  title: '地图',
  endpoints: {
    'map ws/geocoder/v1/': ({ query }) => {
      const spot = readPoint(query)
      if (!spot) return wrong
      // Sorting works in place, so it needs the copy: `districts[0]` is the fallback of the search
      // below. The copy still holds the same objects, which `place.area === area` relies on.
      const area = [...districts].sort(byDistance(spot))[0]
      // Derives a steady house number from the point, from 1 to 300. For 30.5928 and 114.3053 the
      // sum is 1448981, the remainder 281 and the number 282; 282 % 3 is 0, so the first street is
      // taken.
      const number = 1 + (Math.round(spot.lat * 1e4 + spot.lng * 1e4) % 300)
      const street = area.streets[number % area.streets.length]
      const { province, city, district, adcode } = area
      // With `get_poi` '1' the district's own places are moved around the asked point, at a
      // quarter of their distance from the district's centre: 0.004 degrees become 0.001.
      return {
        status: 0,
        message: 'query ok',
        result: {
          location: spot,
          address: `${province}${city}${district}${street}${number}号`,
          formatted_addresses: { recommend: `${district}${street}${number}号` },
          address_component: {
            nation: '中国',
            province,
            city,
            district,
            street,
            street_number: `${street}${number}号`,
          },
          ad_info: { adcode, name: `中国,${province},${city},${district}`, province, city, district },
          address_reference: { town: { id: `${adcode}005`, title: area.town } },
          // However far away the point lies, it has neighbours.
          ...(query.get_poi === '1' && {
            pois: places
              .filter(place => place.area === area)
              .map(({ id, title, address, location }) => ({
                id,
                title,
                address,
                location: {
                  lat: spot.lat + (location.lat - area.lat) / 4,
                  lng: spot.lng + (location.lng - area.lng) / 4,
                },
              })),
          }),
        },
      }
    },
    'map ws/place/v1/suggestion': ({ query }) => {
      if (!query.keyword) return wrong
      // A district carries `lat` and `lng` itself, so it can stand in for a point that could not
      // be read.
      const near = readPoint(query) ?? districts[0]
      // `filter` makes a new array, so sorting it leaves `places` in its order.
      const found = places
        .filter(({ title, address }) => (address + title).includes(query.keyword.trim()))
        .sort((one, other) => byDistance(near)(one.location, other.location))
      // `count` is the number of matches before the cut to 20, so it can be larger than the length
      // of `data`.
      return {
        status: 0,
        message: 'query ok',
        count: found.length,
        data: found.slice(0, 20).map(({ area, ...place }) => ({
          ...place,
          adcode: area.adcode,
          province: area.province,
          city: area.city,
          district: area.district,
          _distance: metres(near, place.location),
        })),
      }
    },
    /** Where a developer's machine is that doesn't know it itself. */
    'practice position': () => ok({ latitude: 30.59276, longitude: 114.30525 }),
  },
} satisfies Area
