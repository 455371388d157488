/** The records of a log-in, as the backends send them. */

export type UserType =
  'FWS' | 'ZDS' | 'YWJL' | 'FWGCS' | 'BFYWY' | 'BFYWY-JY' | 'BFYWY-DQJL' | 'YG' | 'HSGC-YG' | 'KQDK_XSZL' | 'KQDK_RS'

/** The account choice's word for each user type; any other type has none. */
export const userTypeText: Record<string, string> = {
  FWS: '服务商',
  ZDS: '终端商',
  YWJL: '业务经理',
  FWGCS: '服务工程师',
  BFYWY: '业务员',
  'BFYWY-JY': '业务员',
  'BFYWY-DQJL': '大区经理',
  YG: '员工',
  'HSGC-YG': '回收工厂员工',
  KQDK_XSZL: '业务助理',
  KQDK_RS: '人事',
}

/** Stands in `sysPlatform` in place of the accounts for those who have a single role. */
export type SysPlatformRole = 'YWJL' | 'HSGC-YG' | 'FWGCS' | 'BFYWY'

export interface SessionUser {
  userId: string
  userType: UserType
  realName?: string
  recordName?: string
  nickName?: string
  userPhone?: string
  /** For a factory employee: the factory's id. */
  wxOpenId?: string
  wxPhone?: string
  /** Picture addresses joined by ",". */
  userIcon?: string
  isJh?: number | string
  kqdk?: unknown
  kqUser?: { userId: string; [field: string]: unknown }
  pRecordName?: string
  /** Added when a manager's session is set up. */
  userCompanyId?: string
  sysPlatform?: string
  [field: string]: unknown
}

/** The recycling platform's account. */
export interface BatteryAccount {
  token: string
  userId: string
  userCompanyId: string
  userStatus?: number | string
  sysPlatform: string
  userRecordId?: string
  userType?: string
  /** What it logs in with. */
  username?: string
  /** The company's name; `userTrueName` is the person's. */
  recordName?: string
  userTrueName?: string
  userMobile?: string
  /** The file id of its photo on the recycling backend. */
  userImgId?: string | number
  dealerNcNo?: string
  cityId?: string
  cityName?: string
  [field: string]: unknown
}

export interface SalesAccount {
  userId: string
  userRecordId?: string
  userType?: string
  [field: string]: unknown
}

/** The points and member platform's account. */
export interface PartnerAccount {
  dOpenid?: string
  wholesaleId?: string
  wholesale_id?: string
  t_id?: string
  w_id?: string
  d_id?: string
  dAreaId?: string
  [field: string]: unknown
}

/** The order-cloud dealer account. */
export interface CloudAccount {
  user_id: string
  /** "3" is delivery staff, anything else the dealer itself. */
  user_type: string
  d_id: string
  d_pid?: string
  d_level?: string
  d_status?: string
  d_audit_status?: string
  /** Picture ids of the signed agreement and of the signed delivery notice. */
  d_qz_img?: string
  d_hh_img?: string
  d_dealer_code?: string
  dl_top_dealer_status?: string
  d_shop_name?: string
  d_address?: string
  provinceName?: string
  cityName?: string
  districtName?: string
  [field: string]: unknown
}

export interface PlatformAccountMap {
  battery?: BatteryAccount
  partner?: PartnerAccount
  sfa?: SalesAccount
  qorda?: CloudAccount | ''
  qorda_yg?: CloudAccount | ''
}

export interface ServerMenuTag {
  menu_tag: string
  sub_menu?: ServerMenuTag[]
}

/** What a log-in answers with; kept whole for the session. */
export interface LoginReply {
  user: SessionUser
  userStatus?: number | string
  loginToken?: string
  /** A manager's request token. */
  token?: string
  sysPlatform: PlatformAccountMap | SysPlatformRole
  menu?: ServerMenuTag[]
  /** The employer of an employee, and the employee once the employer has taken its place in `user`. */
  pUser?: SessionUser
  YGuser?: SessionUser
  userClass?: string
  userIsJzzyd?: number | string
  userIsVlm?: number | string
  fbjg?: number | string
  txjg?: number | string
  isJxs?: number | string
  ydSecStatus?: number | string
  provinceName?: string
  cityName?: string
  customerCityName?: string
  customerCityIds?: string
  ywjlMap?: { user_id?: string; user_mobile?: string; user_nick_name?: string }
  cyMenu?: ServerMenuTag[]
  [field: string]: unknown
}

/** One of the accounts that share a phone number. */
export interface AccountChoice {
  userId: string
  userType: UserType
  recordName?: string
  realName?: string
  wxOpenId?: string
}

/** The sales backend's own record of the user. */
export interface SalesUserDetail {
  dealer_id?: string
  dealer_name?: string
  dealer_type?: string
  user_type?: string
  manager_mobile?: string
  manager_area?: string
  dealer_contact_mobile?: string
  listSub?: Record<string, unknown>[]
  listParent?: Record<string, unknown>[]
  [field: string]: unknown
}

export interface CreditLineSummary {
  /** "支付到车主" pays the car owner directly; any other text is a credit line of the recycling chain. */
  type?: string
  amount?: number | string
}

/** The user's master record on the recycling backend. */
export interface BaseUserRecord {
  userId: string
  userType: UserType
  userStatus?: number | string
  userRecordName?: string
  segmentForm?: string
  userRecordNo?: string
  userContactName?: string
  userContactPhone?: string
  userAddress?: string
  provinceId?: string
  provinceName?: string
  cityName?: string
  districtName?: string
  userSaleType?: string
  userClass?: string
  userClassMap?: { ydType?: string }
  userLabel?: string
  multiAreaBrand?: string
  isYdJxs?: number
  userDealerNcNo?: string
  userDealerNcName?: string
  customerCityName?: string
  userDoorImgId?: number | string
  userDoorAuditStatus?: number | string
  userLicenseImgId?: number | string
  userLicenseAuditStatus?: number | string
  authAuditStatus?: number | string
  ldAuthAuditStatus?: number | string
  edMap?: CreditLineSummary
  isED?: unknown
  streetQY?: string
  saleDealerId?: string
  outOrderImg?: string
  isSign?: string
  giftNum?: number
  giftMap?: Record<string, unknown>
  [field: string]: unknown
}

declare module '@/app/globalData' {
  interface GlobalData {
    loginReply?: LoginReply
    /** An employee is at work for its employer. */
    actsForEmployer?: boolean
    recyclingAccount?: BatteryAccount | SessionUser
    userCompanyId?: string
    memberAccount?: PartnerAccount
    salesAccount?: SalesAccount
    salesUser?: SalesUserDetail
    listSub?: Record<string, unknown>[]
    listParent?: Record<string, unknown>[]
    /** The active order-cloud account; an empty record while there is none. */
    cloudAccount?: Partial<CloudAccount>
    masterRecord?: BaseUserRecord
    saleChannel?: string
    /** The factory employee's id and its factory's name. */
    factoryUserId?: string
    factoryName?: string
  }
}
