/** What cases of oil bring, the smallest tier first. */
export const tiers = [
  { cases: 2, batteries: 1, yuan: 10 },
  { cases: 4, batteries: 2, yuan: 35 },
  { cases: 6, batteries: 3, yuan: 100 },
]

/** The reward for an order of so many cases: each tier takes what the larger ones leave. */
export function oilReward(cases: number) {
  let [left, yuan] = [cases, 0]
  for (const tier of [...tiers].reverse()) {
    yuan += tier.yuan * Math.floor(left / tier.cases)
    left %= tier.cases
  }
  return { yuan, batteries: Math.floor(cases / 2) }
}
