export interface CustomerClass {
  text: string
  /** The same in the register as in the charts of a report; too pale for words. */
  colour: string
}

/** How a customer stands in the programme, in the order of the filter and the colours of the customer classes. */
export const customerStatuses = {
  HYXK: { text: '活跃新开', colour: 'var(--blue)' },
  HYJK: { text: '活跃健康', colour: 'var(--green)' },
  HYJH: { text: '活跃激活', colour: 'var(--accent)' },
  DYLS: { text: '当月流失', colour: 'var(--text-3)' },
  WYLS: { text: '往月流失', colour: 'var(--text-3)' },
  QZKH: { text: '潜在客户', colour: 'var(--orange)' },
}

export const statusOf = (code?: string | null) =>
  (customerStatuses as Partial<Record<string, CustomerClass>>)[code ?? '']
