import { computed } from 'vue'
import { useAction } from '@/common/records/action'
import { setsOnly } from '@/common/records/recordChange'
import { problemOf, type Check } from '@/common/forms/checks'
import { useDraft } from '@/common/forms/draft'
import { locate } from '@/common/forms/place'
import { placeFields, sendCheckIn, type CheckInPlace } from './calls'

/** The fields that carry the ids of the two kinds of photos. */
type PhotoField = 'xsdjImg' | 'zfpzImg'

interface PhotoKind {
  field: PhotoField
  title: string
  most: number
  missing: string
}

const placement: PhotoKind = { field: 'xsdjImg', title: '旧电摆放照片', most: 3, missing: '请上传旧电摆放照片' }
const proofs: Record<'transfer' | 'weighing', PhotoKind> = {
  transfer: { field: 'zfpzImg', title: '终端转账照片', most: 1, missing: '请上传终端转账照片' },
  weighing: { field: 'zfpzImg', title: '旧电称重照片', most: 3, missing: '请上传旧电称重照片' },
}

interface CheckInOptions {
  sellerId(): string | undefined
  /** What the second kind of photo shows: the money sent to the shop, or the scales. */
  proof: keyof typeof proofs
}

/** A buyer proves by position and photos that it was at the seller's place. `CheckInCards.vue` shows it. */
export function useCheckIn({ sellerId, proof }: CheckInOptions) {
  const entered = useDraft('check-in', {
    signed: undefined as { recordId: string; place: CheckInPlace } | undefined,
    xsdjImg: [] as string[],
    zfpzImg: [] as string[],
  })
  const photoKinds = [placement, proofs[proof]]
  const seller = () => String(sellerId() ?? '')

  /** A check-in holds only for the seller at whose place it was made. */
  const signedPlace = computed(() => (entered.signed?.recordId === seller() ? entered.signed.place : undefined))
  const isSignedIn = computed(() => Boolean(signedPlace.value))

  // Without an overlay: the phone may take long to find itself, and the page stays usable meanwhile.
  const action = useAction()
  function sign() {
    const recordId = seller()
    let place: CheckInPlace | undefined
    return action.run({
      record: setsOnly(`check-in at ${recordId}`, 'nothing'),
      before: async () => Boolean((place = await locate())),
      send: () => sendCheckIn(recordId, place!),
      done: '打卡成功',
      then: () => void (entered.signed = { recordId, place: place! }),
    })
  }

  return {
    entered,
    photoKinds,
    signedPlace,
    isSignedIn,
    signing: action.running,
    sign,
    keepPhotos(field: PhotoField, pictures: { id?: string | number }[]) {
      entered[field] = pictures.map(picture => String(picture.id))
    },
    /** What keeps the order from going out, if anything does. */
    problem: () =>
      problemOf([
        [!isSignedIn.value, '请打卡签到'],
        ...photoKinds.map(({ field, missing }): Check => [!entered[field].length, missing]),
      ]),
    fields: () => ({
      xsdjImg: entered.xsdjImg.join(','),
      zfpzImg: entered.zfpzImg.join(','),
      ...(signedPlace.value && placeFields(signedPlace.value)),
    }),
  }
}

export type CheckIn = ReturnType<typeof useCheckIn>
