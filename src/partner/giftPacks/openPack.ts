import { computed } from 'vue'
import { globalData } from '@/app/globalData'
import { useRecord } from '@/common/records/record'
import { sameCode } from '@/common/values/codes'
import { sessionUser } from '@/common/session/current'
import { readPacks } from './calls'
import { packOf, type GiftPackRecord } from './packs'

/** The pack that a shop's master record tells of, unless that is one of another type. */
function knownPack(type: string): GiftPackRecord | undefined {
  const pack: GiftPackRecord = globalData.baseUserInfo?.giftMap ?? {}
  if (sessionUser()?.userType !== 'ZDS' || !Object.keys(pack).length) return undefined
  return !pack.gift_type || sameCode(pack.gift_type, type) ? pack : undefined
}

/** The user's pack of a type, as it stands each time the page shows; an empty record while it is not earned. */
export function usePack(type: string) {
  const known = knownPack(type)
  const record = useRecord(
    async (): Promise<GiftPackRecord> => {
      const packs = await readPacks()
      // An empty list says nothing about a pack that is known.
      return packs.length ? (packOf(packs, type) ?? {}) : (pack.value ?? {})
    },
    { reloadOnShow: true },
  )
  const pack = computed((): GiftPackRecord | undefined => record.data.value ?? known)
  return { record, pack }
}
