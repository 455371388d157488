/*
 * Serves a privacy page built from fixed texts, and a redirect that carries the query of an
 * invitation address over to the entry page.
 */
import { PracticeFile, type Area } from '../practice'
import { webPage } from '../webPage'

/**
 * Heading and text of each section. Both go into the markup unescaped, so a new text must itself
 * be valid HTML.
 */
const terms: [title: string, text: string][] = [
  [
    '我们收集哪些信息',
    '为了登录和派单，我们使用您的手机号码、门店名称、地址和联系人；为了配送、救援和拜访，在您使用这些功能时读取当前位置；为了审核和安装留档，保存您上传的照片。',
  ],
  ['我们如何使用', '这些信息只用于订单的派送、售后、回收和结算，不用于与业务无关的用途。'],
  ['谁可以看到', '与订单有关的服务商、终端商、业务经理和售后人员只能看到完成工作所需要的内容。'],
  [
    '您的权利',
    '您可以在“我的”中查看和修改资料，也可以联系业务经理注销账号。拒绝位置或相机权限，只影响需要它们的功能。',
  ],
  ['保存多久', '订单资料按法律规定的期限保存，到期后删除。'],
]

export default {
  title: '网页',
  endpoints: {
    'order app/vlmprivacy.html': () =>
      webPage(
        '用户隐私协议',
        `<section><p>本页是练习后台的样例，正式内容由运营方提供。</section>` +
          terms.map(([title, text]) => `<section><h2>${title}</h2><p>${text}</section>`).join(''),
      ),
    // The address in a provider's invitation code: it leads to the app's entry page, with the same query.
    'order vlm': ({ query }) =>
      new PracticeFile(null, 'text/plain', { location: `/?${new URLSearchParams(query)}` }, 302),
  },
} satisfies Area
