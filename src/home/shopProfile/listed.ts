import { sameCode } from '@/common/values/codes'

/** Whether the shop finder of the official account lists a shop. */
export const listedChoices = [
  { text: '否', value: '0' },
  { text: '是', value: '1' },
]
export const listedCode = (isMddh: unknown) => (sameCode(isMddh, 1) ? '1' : '0')
export const listedText = (isMddh: unknown) => listedChoices[Number(listedCode(isMddh))].text
