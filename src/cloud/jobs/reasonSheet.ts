import type { Ref } from 'vue'
import { showToast } from '@/app/ui'
import { Changed } from '@/common/records/recordChange'
import type { Refusal } from '@/common/requests/reply'

/** A refused step leaves the sheet that asked why open. When the record has changed, it is to be seen beneath. */
export const keepSheet = (isShown: Ref<boolean>) => (refusal: Refusal) => {
  showToast(refusal.message)
  if (refusal instanceof Changed) isShown.value = false
}
