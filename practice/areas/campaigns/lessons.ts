/*
 * Serves a catalogue of short lessons in two levels of categories, with a list, a detail page and
 * films. The lessons are generated once when the module loads and do not change afterwards, so the
 * list and the detail agree on ids and titles. The list filters by category and search text and
 * then cuts a page; the detail finds one lesson by its id and adds chapters if it is a video.
 */
import { cutPage, noBody, okBody, PracticeFile, timeText, type Area, type Handler } from '../../practice'
import { photoId } from '../../cloud/photos'
import { filmBytes } from '../../instalments/film'
import { fits, isFound } from '../../sales/answer'

/**
 * Each entry holds an id, a name and the file name of its icon. The first one is what getList
 * shows when no category is chosen.
 */
const levelOne = [
  ['9101', '产品知识', 'menu-kccj'],
  ['9102', '销售技巧', 'menu-xdck'],
  ['9103', '售后服务', 'menu-dkbx'],
  ['9104', '门店经营', 'menu-xjzds'],
]
/** After-sales lessons stand under no second level. */
const levelTwo: Record<string, [id: string, name: string][]> = {
  9101: [
    ['9201', '起动电池'],
    ['9202', '驻车空调电池'],
    ['9203', '锂电池'],
  ],
  9102: [
    ['9204', '开口话术'],
    ['9205', '成交案例'],
  ],
  9104: [
    ['9206', '陈列'],
    ['9207', '库存'],
  ],
}

const covers = (['新电池', '电池二维码', '安装中', '服务确认单'] as const).map(photoId)
const topics = ['选型三步法', '冬季检测要点', '安装注意事项', '老客户回访', '常见故障判断']
/**
 * Lessons are dated a day apart, going back from 20 September 2024. Each first level takes twelve
 * days, so the second one begins 12 days earlier; second levels under the same first level share
 * their dates.
 */
const day = 86_400_000

/** Twelve in each category: every third with a video, every other with a cover. */
const lessons = levelOne.flatMap(([one, oneName], group) =>
  (levelTwo[one] ?? [['', oneName]]).flatMap(([two, twoName]) =>
    Array.from({ length: 12 }, (_, at) => ({
      infoId: `${one}${two}${String(at + 1).padStart(2, '0')}`,
      one,
      two,
      classModel: at % 3 === 1 ? 2 : 1,
      infoTitle: `${twoName}：${topics[at % topics.length]}（第${at + 1}课）`,
      infoAbstract: `用三分钟讲清${twoName}的${topics[at % topics.length]}，附门店里的真实例子`,
      infoHomePageImg: at % 2 ? '' : covers[(group + at) % covers.length],
      addTime: timeText(Date.UTC(2024, 8, 20, 1, 30) - (group * 12 + at) * day),
    })),
  ),
)

const getList: Handler = ({ fields, origin }) => {
  const chosen = fields.classTypId || levelOne[0][0]
  // Lessons of 9103 have an empty second level, and their category name comes from the first level
  // instead.
  const found = lessons.filter(
    ({ one, two, infoTitle, infoAbstract }) =>
      one === chosen && fits(fields.classTypId2, two) && isFound(fields.infoContent, [infoTitle, infoAbstract]),
  )
  // The total counts all matches, not just those on the page. A first level without second levels
  // gives an empty levelTwoList.
  return okBody({
    levelOneList: levelOne.map(([classTypeId, classTypeName, icon]) => ({
      classTypeId,
      classTypeName,
      iconUrl: `${origin}/pictures/${icon}.svg`,
      iconUrlChecked: `${origin}/pictures/${icon}.svg`,
    })),
    levelTwoList: (levelTwo[chosen] ?? []).map(([classTypeId, classTypeName]) => ({ classTypeId, classTypeName })),
    list: cutPage(found, fields),
    total: found.length,
  })
}

const getDetail: Handler = ({ fields, origin }) => {
  // An id joins both levels and a two-digit number: 9101, 9201 and 02 give 9101920102. Without a
  // second level it is shorter, such as 910301.
  const lesson = lessons.find(({ infoId }) => infoId === fields.infoId)
  if (!lesson) return noBody('课程不存在')
  const { infoTitle, infoAbstract } = lesson
  // Chapters come with model 2, which lessons 2, 5, 8 and 11 of a category have; the others get
  // null.
  return okBody({
    vlmCustomizeInfo: {
      infoTitle,
      infoAbstract,
      infoDetail: `<h3>要点</h3><p>${infoAbstract}。</p><ul><li>先看车型和原车电池</li><li>再问用车习惯</li><li>最后推荐两款并说明差别</li></ul><p><img src="${origin}/pictures/qualityicon.svg" alt="检测"></p>`,
    },
    list:
      lesson.classModel === 2
        ? ['一、准备', '二、操作演示', '三、常见错误与处理'].map((classVideoName, at) => ({
            classVideoName,
            classVideoUrl: `${origin}/sfa/biz/lessons/${at + 1}.mp4`,
          }))
        : null,
  })
}

/**
 * One film stands behind all three chapter addresses. A further chapter in getDetail needs its own
 * endpoint below.
 */
const film: Handler = () => new PracticeFile(filmBytes(), 'video/mp4')

const as = 'shop'
const page = '/activity/redskinsClass/detail'

export default {
  title: 'Karsto红人课堂与竞赛榜',
  after: ['workstation/messages'],
  nested: ['sfa vlmCustomizeInfoClassApp/getList', 'sfa vlmCustomizeInfoClassApp/getDetail'],
  endpoints: {
    'sfa vlmCustomizeInfoClassApp/getList': getList,
    'sfa vlmCustomizeInfoClassApp/getDetail': getDetail,
    'sfa biz/lessons/1.mp4': film,
    'sfa biz/lessons/2.mp4': film,
    'sfa biz/lessons/3.mp4': film,
  },
  links: [
    { text: 'Karsto红人课堂', as, page: '/activity/redskinsClass/list' },
    { text: '图文课程', as, page: `${page}?classModel=1&infoId=9101920101` },
    { text: '视频课程', as, page: `${page}?classModel=2&infoId=9101920102` },
  ],
} satisfies Area
