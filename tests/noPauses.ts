/** For `vi.mock('@/common/navigation/pause', () => import('…/noPauses'))`: journeys in which no pause matters. */
export const pause = async () => {}
export const briefly = (awaited: Promise<unknown>) => awaited
