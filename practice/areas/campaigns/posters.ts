/*
 * Lists links to campaign posters and rules, with no endpoints or state of its own. Two helpers
 * fix who opens a page, a shop or a provider, so an entry needs just a text and an address.
 */
import type { Area } from '../../practice'

const forShops = (text: string, page: string) => ({ text, as: 'shop', page })
const forProviders = (text: string, page: string) => ({ text, as: 'provider', page })
/**
 * Used once without a query, to show the page with no type, and then for types 1 to 5 with a
 * province and a period.
 */
const vouchers = '/activity/karstoTicket/activity'

export default {
  title: '活动海报与规则',
  links: [
    forProviders('网单时效PK赛预热', '/citypk/pages/yrPage'),
    forShops('城市挑战任务：终端商', '/activity/advertising/zds'),
    forProviders('城市挑战任务：服务商', '/activity/advertising/fws'),
    forShops('Karsto优店招募', '/activity/karstoShop/index'),
    forShops('新能源辅助', '/activity/newEnergy/index'),
    forShops('r318电池活动', '/activity/r318/index'),
    forShops('驻车空调活动', '/activity/parkingAirConditioner/index'),
    forShops('赢千元好礼（视频号）', '/activity/kj20240423/index'),
    forShops('赢豪华大奖（问卷）', '/activity/20231220/index'),
    forShops('浙江乘用车质保卡活动', '/activity/20240624/index'),
    forShops('ZAV积分活动规则', '/activity/ZAV/index2'),
    forShops('卖电池赢Karsto券', '/activity/karstoTicket/sellBatteries'),
    forShops('Karsto券活动：没有类型', vouchers),
    ...[1, 2, 3, 4, 5].map(type =>
      forShops(`Karsto券活动：规则${type}`, `${vouchers}?type=${type}&prov=湖北省&time=2024.11.01-2024.11.30`),
    ),
    forProviders('电商业务服务商招募', '/activity/netBill/index'),
    forShops('积分幸运大抽奖', '/activity/lottery/index'),
  ],
} satisfies Area
