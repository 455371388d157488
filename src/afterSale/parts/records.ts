/** The after-sale backend's codes for yes and no. */
export const yes = '072'
export const no = '074'

/** Small-cycle pages hold the word, stored rows the code. */
export const isYes = (value: unknown) => String(value) === yes || value === '是'

/** A type that a battery may have. */
export interface PartType {
  productType: string
}

/** File ids of a comma text; an empty text is no photo. */
export const photoIds = (text: unknown) =>
  String(text ?? '')
    .split(',')
    .filter(id => id && id !== '0')
