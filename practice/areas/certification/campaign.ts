/*
 * Serves a photo campaign for certified shops: two drawn pictures, the text of the campaign period
 * and an endpoint that records a shop's entry. A shop can enter once, and the mark of that is kept
 * on its user record. An entry names two photos by id, and both must already be among the world's
 * files when it arrives.
 */
import { no, ok, PracticeFile, type Area } from '../../practice'

/**
 * The media type is given here because the pictures are served under paths that end in .png. With
 * preserveAspectRatio set to none they stretch to fill the box they are shown in.
 */
const picture = (shapes: string, width: number, height: number) =>
  new PracticeFile(
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" width="${width}" height="${height}" preserveAspectRatio="none">${shapes}</svg>`,
    'image/svg+xml',
  )

const poster =
  '<defs><linearGradient id="night" x2="0" y2="1"><stop stop-color="#101a3c"/><stop offset="1" stop-color="#3b1530"/></linearGradient></defs>' +
  '<rect width="750" height="520" fill="url(#night)"/><path d="M468 330 40 210v250z" fill="#ffe9a8" opacity=".28"/>' +
  '<g fill="#d8342b"><path d="M470 250h190a40 40 0 0 1 40 40v110H470z"/></g><circle cx="500" cy="330" r="42" fill="#fff3c4"/><circle cx="500" cy="330" r="24" fill="#fff"/>' +
  '<path d="M0 470h750v50H0z" fill="#0b1024"/><circle cx="560" cy="440" r="46" fill="#0b1024"/><circle cx="560" cy="440" r="20" fill="#8d95a8"/>' +
  '<g fill="#fff" font-family="sans-serif" text-anchor="middle"><text x="375" y="120" font-size="84" font-weight="bold">晒照送头灯</text><text x="375" y="180" font-size="32">Brenlo驻车电池 · 全国联保认证店专享</text></g>'

const button =
  '<defs><linearGradient id="glow" x2="0" y2="1"><stop stop-color="#ff7a3d"/><stop offset="1" stop-color="#e02020"/></linearGradient></defs>' +
  '<rect width="600" height="96" rx="48" fill="url(#glow)"/>'

export default {
  title: '认证店',
  endpoints: {
    'battery view/images/huodong.png': () => picture(poster, 750, 520),
    'battery view/images/anniu.png': () => picture(button, 600, 96),
    'battery appUserService/queryWarrantyActivityTime': () => ok('2025年3月1日至2030年12月31日'),
    'battery appUserService/saveVlmUserWarrantyActivity': (
      { fields: { userId, batteryImgId, carImgId } },
      { users, files },
    ) => {
      const shop = users.get(userId)?.record
      // An unknown userId ends here too: Number(undefined) is NaN, which is not 1. Below this line
      // the shop therefore exists.
      if (Number(shop?.authAuditStatus) !== 1) return no('抱歉，该活动只针对联保认证店')
      if (shop!.isAttendActivity) return no('您已参加过该活动')
      if (![batteryImgId, carImgId].every(id => files.has(`order ${id}`))) return no('照片不存在')
      // Set after the photo check, so a refused attempt can be sent again.
      shop!.isAttendActivity = 1
      return ok()
    },
  },
  links: [
    { text: '晒照送头灯', as: 'shop', page: '/batteryPicture/pages/zdsPicture/index' },
    { text: '晒照送头灯（不是认证店）', as: 'lostShop', page: '/batteryPicture/pages/zdsPicture/index' },
    { text: '晒照', as: 'shop', page: '/batteryPicture/pages/zdsPicture/activity' },
  ],
} satisfies Area
