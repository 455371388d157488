/** What a state means to whoever looks at it. Each tone has its colour in `styles/base.css`. */
export type Tone =
  /** Somebody has to do something. */
  | 'waiting'
  | 'under-way'
  | 'done'
  /** Refused, failed or overdue. */
  | 'refused'
  /** Void, cancelled, or only a draft. */
  | 'closed'
  /** The page's own colour, where all states of a subject share one. */
  | 'accent'

/** All subjects, and the texts that the backends send, use the same words for their states. */
const words: [state: RegExp, tone: Tone][] = [
  [/不通过|未通过|不合格|拒|驳回|退回|失败|逾期|超时|异常/, 'refused'],
  [/草稿|作废|关闭|取消|撤回|过期|失效|结束|流失/, 'closed'],
  [/^[（(]?(待|等待|未|还未|暂未)/, 'waiting'],
  [/中[）)]?$|^已(接单|派单?|发货|出库|挂起|提交|报备|分配)$/, 'under-way'],
  [/^已|通过|成功|完成/, 'done'],
]

/** The tone of a state by its words. Where they mislead, its subject's table of states gives the tone. */
export const toneOf = (state: string): Tone => words.find(([pattern]) => pattern.test(state))?.[1] ?? 'accent'
