/** The kind of party behind a recycling account; the backend knows further ones. */
type RecyclingPlatform = 'HSWD' | 'SCZX' | 'JZZYD' | 'SCZX_SJ' | 'HSGC' | 'SQHSS' | 'JXS' | (string & {})

/** What a recycling log-in sends: "3" with the SMS code, "2" with the password's digest. */
export type RecycleLoginForm =
  { username: string; landingType: '3'; checkCode: string } | { username: string; landingType: '2'; password: string }

/** One of the accounts that share a phone number. */
export interface RecycleIdentity {
  userId: string
  platform: RecyclingPlatform
  platformName: string
  token: string
}
