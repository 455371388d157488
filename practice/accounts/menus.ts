/**
 * What the server gives the standing roles, by role and group. Another area adds its boxes in its own `menus`.
 *
 * A group takes the boxes of one table in src/common/session/menuTable.ts: SYTOP of `topRow`, XDCCG of `newBattery`,
 * HSZX of `recycling`, WD of `mine`, ZLDC of `quality`, PTSH of `afterSale`. One without boxes is a tab.
 */
export const menus = {
  /** The app adds the tabs of the home page and of the messages by itself. */
  provider: {
    ZDS: '',
    WD: 'JBXX YGGL SHDZ ZBKTJFWS WDJF DHJL CJDD JFDHSH HSED DZQGL KRQ JDBT SHLB VLMHY PSDD LXYWY XGSJHM',
    SYTOP: 'SJD XDCPS CGXD',
    XDCCG: 'DKXD CGXD PSDD CGDD SHD SMRK XDCK KCCJ',
    HSZX: 'FWSSJD FWSYJHX FWSMJD FWSSJDD FWSMJDD JDK ZYD LOOKHSJG FWSFQBB HSJG',
    ZLDC: 'FWSCDBX DKBX CDJC FWSWDDD FWSLBDJC',
    PTSH: 'PTDD SPJJ',
  },

  shop: {
    WD: 'JBXX SHDZ ZBKTJZD WDJF DHJL CJDD JFDHSH HSED KRQ JDBT SHLB VLMHY CGDD LXYWY LXFWS XGSJHM',
    SYTOP: 'ZDSMJD CGXD',
    XDCCG: 'CGXD CGDD SHD SMRK',
    HSZX: 'ZDSSJD ZDSMJD ZDSYJHX ZDSSJDD ZDSMJDD LOOKHSJG',
    ZLDC: 'ZDSCDBX ZDSWDDD ZDSLBDJC',
    PTSH: 'PTDD SPJJ',
  },

  /** Has its distributors' tab from the menu; a dealer gets that tab by `isJxs`. */
  transferPoint: {
    FXS: '',
    WD: 'JBXX HSED DZQGL LXYWY XGSJHM',
    SYTOP: 'SJD FWSMJD',
    XDCCG: 'CGXD PSSHD',
    HSZX: 'FWSSJD FWSMJD FWSSJDD JDK ZYD LOOKHSJG FWSFQBB HSJGJZZYD',
  },

  /** The app brings the boxes of a manager's home along. */
  manager: { WD: 'ZBKTJYWJL' },
}
