/** Bank and branch are stored as one text. A branch's own name may hold a "-" too. */
export function splitBank(text: string | null | undefined) {
  const [bank, ...rest] = (text ?? '').split('-')
  return { bank, branch: rest.join('-') }
}

export const joinBank = (bank: string, branch: string) => `${bank}-${branch}`
