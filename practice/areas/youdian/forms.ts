/*
 * Offers links that open the filing, acceptance and audit forms under a named account, with no
 * endpoints or state of its own.
 */
import type { Area, Link } from '../../practice'

const link = (text: string, as: string, page: string): Link => ({ text, as, page })
/**
 * The ids belong to a root: those with 972 to `second`, those with 971 to `first`. Where a link
 * has both `status` and `id`, the id ends in the status, as 972013 does for 13.
 */
const [first, second] = ['/sfa/pages/youdian/yd', '/partner/pages/youdian/yd']

/** The forms in each of their faces. The records stand in `practice/youdian/programme.ts`. */
export default {
  title: '优店备档与验收',
  links: [
    link('新备档', 'provider', `${second}/jd`),
    link('备档退回后修改', 'provider', `${second}/jd?status=13&id=972013`),
    link('备档审核', 'manager', `${second}/jd?status=3&id=972003`),
    link('已验收优店', 'provider', `${second}/jd?status=11&id=972011`),
    link('优店确认备档', 'remindedShop', `${second}/jd?ydSecStatus=12`),
    link('验收申请', 'provider', `${second}/ys?status=6&id=972006`),
    link('省总验收审核', 'chief', `${second}/ys?status=9&id=972009`),
    link('24年：新备档', 'provider', `${first}/jd`),
    link('24年：已验收优店', 'provider', `${first}/jd?status=11&id=971011`),
    link('24年：验收申请', 'provider', `${first}/ys?status=6&id=971006`),
    link('审核页', 'manager', `${second}/jdSh`),
    link('24年：审核页', 'manager', `${first}/jdSh`),
  ],
} satisfies Area
