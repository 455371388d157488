import { computed } from 'vue'
import { globalData } from '@/app/globalData'
import { useRecord } from '@/common/records/record'
import { useRecordFor } from '@/common/records/recordFor'
import { sessionUser } from '@/common/session/current'
import { readUserStatus } from '@/common/session/userStatus'
import { isSet, sameCode } from '@/common/values/codes'
import { readPackGoods, readPacks } from './calls'
import { goodsCodeOf, isDriverPack, packOf, type GiftPackRecord } from './packs'

const isShop = () => sessionUser()?.userType === 'ZDS'

/** The pack that a shop's master record tells of, unless that is one of another type. */
function knownPack(type: string): GiftPackRecord | undefined {
  const pack: GiftPackRecord = globalData.masterRecord?.giftMap ?? {}
  if (!isShop() || !Object.keys(pack).length) return undefined
  return !pack.gift_type || sameCode(pack.gift_type, type) ? pack : undefined
}

/** What leads to a pack's page: the code of its goods, its type, and how many driver packs it stands for. */
export interface OpenedPack {
  giftType: string
  type: string
  multiple: string
}

/** The user's pack of a type with its goods, as they stand each time the page shows. */
export function usePack({ giftType = '', type = '', multiple }: Partial<OpenedPack>) {
  const record = useRecord(
    async (): Promise<GiftPackRecord> => {
      const packs = await readPacks()
      if (packs.length) return packOf(packs, type) ?? {}
      // An empty list says nothing about a pack that is known. On a slow network the master record comes later.
      if (isShop() && !globalData.masterRecord) await readUserStatus(sessionUser()?.userId)
      return record.data.value ?? knownPack(type) ?? {}
    },
    { reloadOnShow: true },
  )
  const pack = computed((): GiftPackRecord | undefined => record.data.value ?? knownPack(type))

  /** Once a pack is claimed, the next one of its type takes its place, with goods and a number of its own. */
  const order = computed(() => {
    const read = record.data.value
    return {
      bagType: isSet(read?.gift_type) ? goodsCodeOf(read!) : giftType,
      giftId: pack.value?.id,
      multiple: (isDriverPack(type) && read?.card_num) || multiple,
    }
  })
  const goodsCode = () => order.value.bagType
  const goods = useRecordFor(goodsCode, async () => (goodsCode() ? readPackGoods(goodsCode()) : []))
  /** How many packs are claimed at once. */
  const count = computed(() => (isDriverPack(type) && Number(order.value.multiple)) || 1)

  return { record, pack, order, goods, count }
}
