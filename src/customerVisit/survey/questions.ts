/** Some of fixed answers; where `free` holds, a text of one's own may follow them. */
export interface ChoiceQuestion {
  name: 's3' | 's5' | 's7' | 's9' | 's10' | 's13'
  kind: 'choice'
  label: string
  options: string[]
  /** How many may be chosen; all of them without it. */
  most?: number
  free?: true
}

interface TextQuestion {
  name: 's1' | 's2' | 's4' | 's8' | 's11' | 's12'
  kind: 'number' | 'percent' | 'text'
  label: string
}

interface PhotoQuestion {
  name: 's6'
  kind: 'photos'
  label: string
  slots: { name: 's61' | 's62' | 's63'; label: string }[]
}

interface Section {
  title: string
  questions: (TextQuestion | ChoiceQuestion | PhotoQuestion)[]
}

/** What a provider asks a key customer; its door photo and the summary stand around these. */
export const sections: Section[] = [
  {
    title: '门店销量情况',
    questions: [
      { name: 's1', kind: 'number', label: '门店月均销量（只）' },
      { name: 's2', kind: 'percent', label: '启停电池销量占比（%）' },
      {
        name: 's3',
        kind: 'choice',
        label: '主要销售品牌（销量占比50%以上）',
        options: ['瓦尔塔', 'Karsto', '风帆', '其他'],
        most: 1,
        free: true,
      },
      { name: 's4', kind: 'text', label: '近期售卖的电池品牌' },
      {
        name: 's5',
        kind: 'choice',
        label: '选这个品牌的主要原因（最多选2个）',
        options: ['消费者制定', '利润更高', '厂家有奖励', '门店要求主推', '其他'],
        most: 2,
        free: true,
      },
    ],
  },
  {
    title: '竞品活动',
    questions: [
      {
        name: 's6',
        kind: 'photos',
        label: '门店竞品电池物料投放图片',
        slots: [
          { name: 's61', label: '墙上' },
          { name: 's62', label: '陈列' },
          { name: 's63', label: '地上' },
        ],
      },
    ],
  },
  {
    title: '服务时效',
    questions: [
      { name: 's7', kind: 'choice', label: '门店电池要货方式', options: ['随要随送', '可以铺货'], most: 1 },
      { name: 's8', kind: 'number', label: '门店要货后，一般多久可以送达（分钟）' },
    ],
  },
  {
    title: '售后响应',
    questions: [
      { name: 's9', kind: 'choice', label: '门店售后设备', options: ['电导仪', '防电叉', '无'] },
      { name: 's10', kind: 'choice', label: '是否有遇到电池售后问题', options: ['是', '否'], most: 1 },
      { name: 's11', kind: 'text', label: '电池卖出去多久出的问题' },
      { name: 's12', kind: 'text', label: '现有供货商什么时候给处理' },
      {
        name: 's13',
        kind: 'choice',
        label: '对现有供货商的售后服务是否满意',
        options: ['满意', '一般', '不满意'],
        most: 1,
      },
    ],
  },
]
