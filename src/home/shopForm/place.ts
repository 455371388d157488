import type { PickAreaNode } from '@/common/session/areas'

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
