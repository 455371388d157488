import type { PickAreaNode } from '@/common/session/areas'

interface AreaNames {
  provinceName?: string
  cityName?: string
  districtName?: string
}

/** "湖北省-武汉市-江岸区". */
export const areaText = ({ provinceName, cityName, districtName }: AreaNames) =>
  [provinceName, cityName, districtName].filter(Boolean).join('-')

export type Area = [province: PickAreaNode, city: PickAreaNode, district: PickAreaNode]

/** Finds a district by the map's city and district names, written together; the last one of that name counts. */
export function Setaddid(provinces: PickAreaNode[], name: string): Area | undefined {
  let found: Area | undefined
  for (const province of provinces)
    for (const city of province.children ?? [])
      for (const district of city.children ?? [])
        if (city.text + district.text === name) found = [province, city, district]
  return found
}
