import type { Generation, AuditLogEntry } from '../programme/records'

/** The reason of a refused step, behind what it is called. Only the second generation returns records. */
function reasonOf({ info, remark }: AuditLogEntry, generation: Generation) {
  const label =
    generation === 2 && info?.includes('退回') ? '退回原因：' : info?.includes('不通过') ? '不通过原因：' : undefined
  return label && label + (remark ?? '')
}

export const auditSteps = (log: AuditLogEntry[], generation: Generation) =>
  log.map(entry => ({ text: entry.info ?? '', time: entry.addTime, reason: reasonOf(entry, generation) }))

/** Why a record was refused last. The entries come in any order. */
export const lastReason = (log: AuditLogEntry[], generation: Generation) =>
  auditSteps(log, generation)
    .filter(({ reason }) => reason)
    .sort((one, other) => (one.time ?? '').localeCompare(other.time ?? ''))
    .at(-1)?.reason
