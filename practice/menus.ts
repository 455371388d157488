import type { ServerMenuTag } from '@/common/session/records'

/** A menu as the server sends it: each group with its boxes in order. */
const makeMenu = (groups: Record<string, string>): ServerMenuTag[] =>
  Object.entries(groups).map(([menu_tag, boxes]) => ({
    menu_tag,
    sub_menu: boxes.split(' ').flatMap(tag => (tag ? [{ menu_tag: tag }] : [])),
  }))

/** The app adds the tabs of the home page and of the messages by itself. */
export const providerMenu = makeMenu({
  ZDS: '',
  WD: 'JBXX YGGL SHDZ ZBKTJFWS WDJF DHJL CJDD JFDHSH HSED DZQGL KRQ JDBT SHLB VLMHY PSDD LXYWY XGSJHM',
  SYTOP: 'SJD XDCPS CGXD',
  XDCCG: 'DKXD CGXD PSDD CGDD SHD SMRK XDCK KCCJ',
  HSZX: 'FWSSJD FWSYJHX FWSMJD FWSSJDD FWSMJDD JDK ZYD LOOKHSJG FWSFQBB HSJG',
  ZLDC: 'FWSCDBX DKBX CDJC FWSWDDD FWSLBDJC',
  PTSH: 'PTDD SPJJ',
})

export const shopMenu = makeMenu({
  WD: 'JBXX SHDZ ZBKTJZD WDJF DHJL CJDD JFDHSH HSED DZQGL KRQ JDBT SHLB VLMHY CGDD LXYWY LXFWS XGSJHM',
  SYTOP: 'ZDSMJD CGXD',
  XDCCG: 'CGXD CGDD SHD SMRK',
  HSZX: 'ZDSSJD ZDSMJD ZDSYJHX ZDSSJDD ZDSMJDD LOOKHSJG',
  ZLDC: 'ZDSCDBX ZDSWDDD ZDSLBDJC',
  PTSH: 'PTDD SPJJ',
})

/** Has its distributors' tab from the menu; a dealer gets that tab by `isJxs`. */
export const transferPointMenu = makeMenu({
  ZDS: '',
  FXS: '',
  WD: 'JBXX YGGL HSED DZQGL LXYWY XGSJHM',
  SYTOP: 'SJD FWSMJD',
  XDCCG: 'CGXD PSDD PSSHD',
  HSZX: 'FWSSJD FWSMJD FWSSJDD FWSMJDD JDK ZYD LOOKHSJG FWSFQBB HSJGJZZYD',
  ZLDC: 'FWSCDBX FWSWDDD',
  PTSH: 'PTDD SPJJ',
})

/** The app brings the boxes of a manager's home along. */
export const managerMenu = makeMenu({ WD: 'ZBKTJYWJL' })
