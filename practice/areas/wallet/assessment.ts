/*
 * Answers a dealer's queries about assessment bills: the list of bills, the report of one bill,
 * and the figures of each merchant behind it. Bills are stored in the world, while amounts and
 * merchant counts are worked out by reportOf and merchantsOf on each request. Queries for a single
 * bill go through find, which ties the bill to the dealer that asks.
 */
import { sameCode } from '@/common/values/codes'
import { dateText } from '@/common/values/dates'
import { done, type Area, type Call, type Link, type World } from '../../practice'
import { makeAssessments, merchantsOf, reportOf, rules } from '../../wallet/assessments'

/**
 * Both id and dealer must match, so the id of another dealer's bill is treated like an unknown
 * one.
 */
const find = ({ assessments }: World, { dealerId }: Call, id: unknown) =>
  assessments.find(bill => sameCode(bill.id, id) && sameCode(bill.dealerId, dealerId))

const link = (text: string, page: string): Link => ({ text, as: 'topdealer', page: `/cloud/pages/assess/${page}` })

export default {
  title: '结算与员工',
  after: ['wallet/settlement'],
  start(world) {
    // Bills already in the world are kept; samples are made only when there are none.
    world.assessments ??= makeAssessments()
  },
  endpoints: {
    'order dealer.wallet.service/findSettlementByDealerId': ({ call }, world) =>
      done(
        world.assessments
          .filter(({ dealerId }) => sameCode(dealerId, call!.dealerId))
          .map(bill => ({
            ...bill,
            checkAmount: reportOf(world, bill).checkAmount,
            strikeDealerName: '襄阳汉江蓄电池销售服务有限公司',
            ncCode: bill.settlementState ? 'NC420606' : '',
          })),
      ),
    'order dealer.wallet.service/findDealerWalletReportDataList': ({ call }, world) => {
      const bill = find(world, call!, call!.settlementId)
      // The reply is a list in either case, with one report or with nothing in it.
      return done(bill ? [reportOf(world, bill)] : [])
    },
    'order dealer.wallet.service/queryTerminalStatisticsByDealerId': ({ call }, world) => {
      // The bill's id arrives as ID in this call, but as settlementId in the report call above.
      const bill = find(world, call!, call!.ID)
      // The cycle has to agree with the bill as well; a mismatch is answered with no data instead
      // of an error.
      if (!bill || !sameCode(bill.cycle, call!.cycle)) return done()
      const merchants = merchantsOf(world, bill)
      type Merchant = (typeof merchants)[number]
      // Makes one row per merchant: the name, joined by the counts that the callback picks. As
      // each list maps the same merchants, they all have equal length and order.
      const list = (counts: (merchant: Merchant) => object) =>
        merchants.map(merchant => ({ serviceName: merchant.serviceName, ...counts(merchant) }))
      // The first six lists read the online counts and the last four those of keyAccount. One
      // source can appear under several names: online.all is pdCount in two lists and ddpdCount in
      // two others. Renaming a field in one list therefore says nothing about the rest.
      return done({
        ksazList: list(({ online }) => ({ bxsCount: online.within30, yxsCount: online.within60 })),
        jsshList: list(({ online }) => ({ pdCount: online.all, qrshCount: online.received })),
        tdlList: list(({ online }) => ({ pdCount: online.all, tdCount: online.returned })),
        dtwjList: list(({ online }) => ({ ddpdCount: online.all, ddwjCount: online.sameDay })),
        sfzlxList: list(({ online }) => ({ ddpdCount: online.all, jslxCount: online.contacted })),
        qrbazList: list(({ online }) => ({ csCount: online.late })),
        kasxList: list(({ keyAccount }) => ({ bxsCount: keyAccount.within30, ka2xsCount: keyAccount.after2h })),
        katdlList: list(({ keyAccount }) => ({ pdCount: keyAccount.all, tdCount: keyAccount.returned })),
        jshjList: list(({ keyAccount }) => ({ jslxpdCount: keyAccount.all, jslxCount: keyAccount.called })),
        jsscList: list(({ keyAccount }) => ({ sfzscCount: keyAccount.early, cssfzscCount: keyAccount.overdue })),
      })
    },
    'order dealer.wallet.service/findOrderExamine': () => done(rules),
  },
  links: world => {
    // Takes the second bill for the sample links, so makeAssessments has to supply at least two.
    const [, bill] = world.assessments
    const { id, cycle } = bill
    // URLSearchParams encodes the values, and takes them as text, hence the String calls. The
    // amount is worked out as in the bill list, so the detail page opens with the same figure.
    const detail = new URLSearchParams({
      id,
      checkAmount: String(reportOf(world, bill).checkAmount),
      createTime: dateText(bill.createTime.time),
      settlementState: String(bill.settlementState),
      cycle,
    })
    return [
      link('考核账单', 'index'),
      link('考核明细', `detail?${detail}`),
      link('二批商考核明细', `secondaryMerchant?cycle=${cycle}&id=${id}`),
      link('考核规则', 'rule'),
    ]
  },
} satisfies Area
