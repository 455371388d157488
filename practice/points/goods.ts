import { drawing } from '../network/banners'
import type { World } from '../practice'
import { svgFile } from '../svgFile'

export interface PointsShopGoods {
  goodsId: string
  goodsName: string
  goodsDiscountPrice: number
  goodsMainPhotoId: number
  classId: string
  /** What the search calls the family of goods. */
  platform: number
  freight: number
  sold: number
  isOff?: boolean
}

export const goodsClasses = ['食品', '运动', '数码', '电器'].map((pClassName, at) => ({
  pClassName,
  pGcId: String(501 + at),
}))

const names = [
  ['武昌鱼礼盒 500g', '洪湖莲子 1kg', '恩施富硒茶 250g', '孝感麻糖 400g', '东北大米 5kg', '坚果礼包 1.2kg'],
  ['羽毛球拍一对', '加厚瑜伽垫', '登山杖', '速干毛巾三条装', '户外折叠椅', '便携保温壶 1.5L'],
  ['蓝牙耳机', '车载充电器 66W', '无线鼠标', '128G 固态U盘', '运动手环', '行车记录仪'],
  ['电热水壶 1.7L', '手持吸尘器', '桌面风扇', '电饭煲 4L（商用大容量不粘内胆，含蒸笼与量杯）', '加湿器', '电烤箱'],
]

const special = (first: number, platform: number, names: [name: string, points: number][]) =>
  names.map(([goodsName, goodsDiscountPrice], at): PointsShopGoods => ({
    goodsId: String(first + at),
    goodsName,
    goodsDiscountPrice,
    goodsMainPhotoId: first + 1500 + at,
    classId: '501',
    platform,
    freight: 0,
    sold: 10 * at,
  }))

/**
 * 45 goods in four classes: one is off the shelf, one costs freight. The quality goods follow them, then the gifts for
 * coins and those of the regional campaign, which are not in the mall.
 */
export const shopGoods: PointsShopGoods[] = [
  ...Array.from({ length: 41 }, (_, at): PointsShopGoods => {
    const kind = at % 4
    const [name, round] = [names[kind][Math.floor(at / 4) % 6], Math.floor(at / 24)]
    return {
      goodsId: String(8201 + at),
      goodsName: round ? `${name}（升级款）` : name,
      goodsDiscountPrice: 300 + ((at * 1370) % 29000),
      goodsMainPhotoId: 9701 + at,
      classId: goodsClasses[kind].pGcId,
      platform: 1,
      freight: at === 1 ? 15 : 0,
      sold: (at * 37) % 101,
      isOff: at === 2,
    }
  }),
  ...special(8101, 3, [
    ['车载充气泵（便携款）', 1800],
    ['Karsto 定制双层真空保温杯 500ml 商务礼盒装（颜色随机发货）', 26800],
    ['电瓶检测仪', 128000],
    ['工作手套 10 双', 300],
  ]).map(goods => ({ ...goods, classId: '504', sold: 60 })),
  ...special(8301, 2, [
    ['定制钥匙扣', 200],
    ['车载手机支架（磁吸款，适配大多数车型出风口）', 680],
    ['洗车毛巾五条装', 120],
    ['电动打气泵', 1500],
  ]),
  ...special(8401, 4, [
    ['维生素功能饮料 250ml × 24 罐', 3200],
    ['啤酒 620ml × 12 瓶', 2800],
    ['新疆灰枣 1kg', 900],
  ]),
]

export const shopGoodsById = (id: unknown) => shopGoods.find(({ goodsId }) => goodsId === String(id))

/** What a picture says of its goods: their word without brand, size and remark. */
function captionOf(name: string) {
  const word =
    name
      .replace(/（.*/, '')
      .split(' ')
      .find(part => /^[\u4e00-\u9fff]/.test(part)) ?? name
  return word.length > 7 ? word.slice(-3) : word
}

/** Some goods have further photos. */
const more = { 9691: '细节图', 9692: '包装清单' }
export const morePhotos = Object.keys(more)

export function addGoodsPictures({ files }: World) {
  const captions = [
    ...shopGoods.map(({ goodsName, goodsMainPhotoId }) => [goodsMainPhotoId, captionOf(goodsName)] as const),
    ...Object.entries(more),
  ]
  for (const [at, [id, caption]] of captions.entries()) {
    const picture = drawing(caption, `hsl(${at * 80} 45% 45%)`, 400, 400)
    files.set(`order ${id}`, svgFile(picture))
  }
}
