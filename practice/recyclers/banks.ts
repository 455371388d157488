import { areaRows } from '../areaData'

export const banks = ['江城银行', '楚汉农村商业银行', '华川银行', '长江中游城市群联合发展股份制商业银行']

const below = (pid: number | undefined, name: string) =>
  areaRows.filter(row => (row.pid || undefined) === pid && (!name || row.name === name))

/** Every bank has a branch and an office in each district. Without names: those of the whole country. */
export const branchesIn = (province: string, city: string) =>
  below(undefined, province)
    .flatMap(({ id }) => below(id, city))
    .flatMap(({ id, name }) =>
      below(id, '').map(district => name.replace(/市$/, '') + district.name.replace(/区$/, '')),
    )
    .flatMap(place => [`${place}支行`, `${place}支行-中心分理处`])
