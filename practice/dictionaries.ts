import { provinces } from './areaData'

/** What shops of a province may do business in; the others may do everything, and 西藏自治区 takes no shops yet. */
const business: Record<string, string> = {
  北京市: 'XDXS,DSWD,SHYW,PTSH',
  广东省: 'XDXS,JDHS,DSWD,SHYW',
  西藏自治区: '',
}
const saleBusiness = Object.fromEntries(
  provinces.flatMap(({ name }) => {
    const codes = business[name] ?? 'XDXS,JDHS,DSWD,SHYW,PTSH'
    return codes ? [[name, codes]] : []
  }),
)

/** The recycling backend's dictionaries; two of them are one text. */
export const dictionaries: Record<string, string[]> = {
  SALE_BUSINESS: [JSON.stringify(saleBusiness)],
  FWS_ADD_ZDSLIST: ['青海省,西藏自治区'],
  REVIEW_FAIL_TYPE: ['门头照片不清晰', '营业执照与门店名称不符', '门店地址不准确', '重复注册', '其他'],
}

const plates = '京 津 冀 晋 蒙 辽 吉 黑 沪 苏 浙 皖 闽 赣 鲁 豫 鄂 湘 粤 桂 琼 渝 川 贵 云 藏 陕 甘 青 宁 新'

const rows = (names: string[], from = 1) => names.map((name, at) => [String(at + from), name])

/** The order server's, each row a code and its name. */
export const orderDictionaries: Record<string, string[][]> = {
  ORDER_SOURCE: rows(['京东', '天猫', '苏宁', '拼多多', '抖音']),
  BUSINESS_RANGE: rows(['汽车维修', '轮胎服务', '汽车美容', '汽车配件', '道路救援', '电动车维修']),
  CAR_USE_TYPE: rows(['家用', '营运', '出租', '网约车', '货运', '工程', '农用', '公务', '其他']),
  CAR_SIMPLE_AREA: rows(plates.split(' ')),
  MODEL_MATCH_ERROR: rows(['车型适配有问题', '型号适配有问题', '排量错误', '图片与实物不符'], 0),
}
