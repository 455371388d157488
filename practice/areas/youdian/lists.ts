/*
 * Turns two page roots into the same five links apiece, for the lists and the audit log.
 */
import type { Area, Link } from '../../practice'

/**
 * The root also picks the record of the last link: 971007 under '/sfa', 972007 otherwise.
 */
const roots: [string, string][] = [
  ['一代', '/sfa/pages/youdian/yd'],
  ['二代', '/partner/pages/youdian/yd'],
]

export default {
  title: '优店备档与验收',
  links: roots.flatMap(([name, root]): Link[] => [
    { text: `优店列表（${name}）`, as: 'provider', page: `${root}/yd-list` },
    { text: `选择验收优店（${name}）`, as: 'provider', page: `${root}/selectYsList` },
    { text: `业务经理审核（${name}）`, as: 'manager', page: `${root}/yd-list-ywjl` },
    { text: `省总审核（${name}）`, as: 'chief', page: `${root}/yd-list-ywjl` },
    { text: `审核记录（${name}）`, as: 'provider', page: `${root}/record?id=97${root.startsWith('/sfa') ? 1 : 2}007` },
  ]),
} satisfies Area
