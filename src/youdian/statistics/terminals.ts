/** How a terminal stands in the programme, in the order of the filter. */
export const customerStatuses = {
  HYXK: '活跃新开',
  HYJK: '活跃健康',
  HYJH: '活跃激活',
  DYLS: '当月流失',
  WYLS: '往月流失',
  QZKH: '潜在客户',
}

export const statusText = (code?: string | null) => (customerStatuses as Partial<Record<string, string>>)[code ?? '']
