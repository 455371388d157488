/*
 * Gives a reader two kinds of entries: personal messages, which carry their own read flag, and
 * notices, whose read state is a set of user and notice ids in the world. forReader resolves the
 * reader first and hands the user id to every list and marking step. messagesFor and noticesFor do
 * the filtering for the overview, the paged lists and markAll alike, so these agree on what
 * belongs to a request.
 */
import { cutPage, noBody, ok, okBody, type Area, type Handler, type World } from '../../practice'
import { addMessageSamples, categories, noticesOf, type Message } from '../../messages'
import { fits, isFound, type Fields } from '../../sales/answer'

/** A manager names itself by its user id, everybody else by the number of the master record. */
const readerOf = ({ users }: World, { userRecordNo }: Fields) =>
  [...users.values()].find(({ record }) => userRecordNo && [record.userRecordNo, record.userId].includes(userRecordNo))
    ?.record.userId

/**
 * A step that returns nothing is answered with an empty success, so marking steps need no reply of
 * their own. An unknown reader is refused before the step runs.
 */
const forReader =
  (step: (userId: string, fields: Fields, world: World, origin: string) => unknown): Handler =>
  ({ fields, origin }, world) => {
    const userId = readerOf(world, fields)
    return userId ? (step(userId, fields, world, origin) ?? okBody()) : noBody('用户不存在')
  }

/**
 * Compared as text; an absent or empty start time lets everything through.
 */
const isSince = (time: string, { startTime = '' }: Fields) => time >= startTime

const messagesFor = (userId: string, fields: Fields, { messages }: World) =>
  messages.filter(
    message =>
      message.userId === userId &&
      fits(fields.infoType, message.infoType) &&
      isSince(message.addTime, fields) &&
      isFound(fields.keyName, [message.msgTitle, message.msgContent]),
  )

/**
 * The type is a separate argument because the overview and markAll ask for type 1 whatever the
 * request says, while the paged list passes on the request's own.
 */
const noticesFor = (userId: string, fields: Fields, world: World, infoType: string) =>
  noticesOf(world, userId).filter(
    notice =>
      fits(infoType, notice.infoType) &&
      fits(fields.infoId, notice.infoId) &&
      isSince(notice.infoReleaseTime, fields) &&
      isFound(fields.keyName, [notice.infoTitle]),
  )

const categoryList = forReader((userId, fields, world, origin) => {
  // Title and time come from the first row, so rows must be ordered newest first for them to
  // describe the latest entry. Despite its name, totalCount counts the unread rows alone.
  const row = (
    msgClassify: string,
    icon: string,
    rows: Pick<Message, 'msgTitle' | 'addTime' | 'msgMiniappReadFlag'>[],
  ) => ({
    msgClassify,
    msgIconUrl: `${origin}/pictures/${icon}.svg`,
    msgTitle: rows[0]?.msgTitle ?? '',
    lastUpdateTime: rows[0]?.addTime ?? '',
    totalCount: rows.filter(each => !each.msgMiniappReadFlag).length,
  })
  // Gives notices the field names of messages so that row can treat both alike.
  const system = noticesFor(userId, fields, world, '1').map(notice => ({
    ...notice,
    msgTitle: notice.infoTitle,
    addTime: notice.infoReleaseTime,
  }))
  const body = [
    row('系统消息', 'sfa/message', system),
    ...categories.map(([infoType, text, icon]) => row(text, icon, messagesFor(userId, { ...fields, infoType }, world))),
  ]
  // Unread counts of 2, 0 and 3 give the text 5; with nothing unread the text is empty rather than
  // 0.
  const unread = body.reduce((all, { totalCount }) => all + totalCount, 0)
  return ok({ code: 0, msg: unread ? String(unread) : '', body })
})

/**
 * The total is taken from the uncut rows.
 */
const paged = (rows: unknown[], fields: Fields) => okBody({ list: cutPage(rows, fields), total: rows.length })

const markOne = forReader((userId, { id, msgType }, world) => {
  // The key must have the same form as in markAll. void discards the set that add returns, which
  // would otherwise be sent as the answer.
  if (msgType === '1') return void world.readNotices.add(`${userId} ${id}`)
  // The user id is part of the match, so a reader cannot mark somebody else's message.
  const message = world.messages.find(each => each.userId === userId && each.msgLogId === id)
  if (!message) return noBody('消息不存在')
  message.msgMiniappReadFlag = 1
})

const markAll = forReader((userId, fields, world) => {
  // The request's filters apply, so naming an infoType marks the messages of that type and leaves
  // the others unread.
  for (const message of messagesFor(userId, fields, world)) message.msgMiniappReadFlag = 1
  // System notices are marked whichever infoType the request names; its start time, search text
  // and infoId still narrow them.
  for (const { infoId } of noticesFor(userId, fields, world, '1')) world.readNotices.add(`${userId} ${infoId}`)
})

const as = 'provider'
const pages = '/sfa/pages/note'

export default {
  title: '工作台与我的',
  after: ['sales/records', 'oldBatteries', 'delivery', 'network'],
  start: addMessageSamples,
  nested: ['sfa vlmMessage/'],
  endpoints: {
    'sfa vlmMessage/getVlmMessageTemplateList': categoryList,
    'sfa vlmMessage/getVlmMessageNoticeLogList': forReader((userId, fields, world) =>
      paged(messagesFor(userId, fields, world), fields),
    ),
    'sfa vlmMessage/getVlmCustomizeInfoList': forReader((userId, fields, world) =>
      paged(noticesFor(userId, fields, world, fields.infoType), fields),
    ),
    'sfa vlmMessage/updateMessageReadFlag': markOne,
    'sfa vlmMessage/batchUpdateMessageReadFlag': markAll,
    'sfa vlmCustomizeInfoClassApp/readClass': () => ok(),
  },
  links: [
    { text: '消息', as, page: `${pages}/index` },
    { text: '消息：新电池消息', as, page: `${pages}/note?infoType=4` },
    { text: '系统消息', as, page: `${pages}/systemNote/index` },
    { text: '系统消息详情', as, page: `${pages}/systemNote/deatil?infoId=1146838507368461&infoType=1` },
    {
      text: '消息：售后详情网页',
      as,
      page: `${pages}/noteH5`,
      handOver: { weburl: '{origin}/order/app/delivery/delivery.c.sh.jxs.detail.jsp?dId=700101' },
    },
  ],
} satisfies Area
