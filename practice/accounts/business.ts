import { provinces } from '../areaData'

/** What shops of a province may do business in; the others may do everything, and 西藏自治区 takes no shops yet. */
const business: Record<string, string> = {
  北京市: 'XDXS,DSWD,SHYW,PTSH',
  广东省: 'XDXS,JDHS,DSWD,SHYW',
  西藏自治区: '',
}
export const saleBusiness = Object.fromEntries(
  provinces.flatMap(({ name }) => {
    const codes = business[name] ?? 'XDXS,JDHS,DSWD,SHYW,PTSH'
    return codes ? [[name, codes]] : []
  }),
)
