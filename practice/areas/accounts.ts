/*
 * Answers the log-in and dictionary requests and brings the sample accounts and menus. A code sent
 * to a phone is kept in `world.codes`, and the log-in that follows either replies for one user or
 * hands out a list of accounts, from which a further request picks one by user id. The sales
 * service has a log-in of its own, which finds the same users by their sales id. Dictionary rows
 * come from one source and are renamed to the fields that each backend's pages read.
 */
import { saleBusiness } from '../accounts/business'
import { menus } from '../accounts/menus'
import { sampleUsers } from '../accounts/people'
import { areaRows } from '../areaData'
import { dictionaryOf, done, no, ok, PracticeFile, type Area, type Handler, type World } from '../practice'
import { choiceOf, codeFits, loginReply, salesRecordOf, usersByPhone } from '../users'

/** What links from outside log in with; while the app has no such setting, the empty text. */
const deepLinkCode: string = import.meta.env?.VITE_DEEP_LINK_CODE ?? ''

/**
 * A log-in code is refused for an unregistered phone. Other types pass, so that somebody who is
 * still to register gets a code too.
 */
const sendCode: Handler = ({ fields: { mobile, type } }, world) => {
  if (type === 'vlm_verifyCode_login' && !usersByPhone(world, mobile).length) return no('该手机号未注册')
  // Always six digits without a leading zero, from 100000 to 999999: a random 0.5 gives 450000 +
  // 100000 = 550000.
  const code = String(Math.floor(Math.random() * 900000) + 100000)
  // A second request for the same phone replaces the first code. The reply does not carry it, so
  // it is printed to the console.
  world.codes.set(mobile, code)
  console.log(`practice: 短信验证码 ${code}`)
  return ok()
}

const logIn: Handler = ({ fields: { phone, code, loginToken } }, world) => {
  // A token goes before phone and code, which are then not looked at. "login-100201" finds the
  // user under "100201".
  if (loginToken) {
    const user = world.users.get(loginToken.replace(/^login-/, ''))
    return user ? ok(loginReply(world, user)) : no('登录已过期，请重新登录')
  }
  const users = usersByPhone(world, phone)
  if (!users.length) return no('该手机号未注册')
  if (code !== deepLinkCode && !codeFits(world, phone, code)) return no('验证码错误')
  // Status 201 tells the page that the phone has several accounts; it gets the choices and ends
  // with `chooseUser`. With one account the log-in is complete at once.
  return users.length > 1 ? { status: 201, data: users.map(choiceOf) } : ok(loginReply(world, users[0]))
}

/**
 * The second half of a log-in that ended in choices. It is listed under `open` because the page
 * has no token yet.
 */
const choose: Handler = ({ fields }, world) => {
  const user = world.users.get(fields.userId)
  return user ? ok(loginReply(world, user)) : no('账号不存在')
}

const salesLogIn: Handler = ({ fields }, world) => {
  // `world.users` is keyed by the app's user id, not by the sales id, so all users are searched.
  // Users without a sales account are passed over by the `?.`.
  const user = [...world.users.values()].find(({ accounts }) => accounts.sfa?.userId === fields.userId)
  if (!user) return no('用户不存在')
  const cookie = `JSESSIONID=practice-${fields.userId}; Path=/sfa`
  // The reply is built as a file because it needs a header beside the JSON body.
  return new PracticeFile(JSON.stringify(ok(salesRecordOf(world, user))), 'application/json', {
    'x-set-cookie': cookie,
  })
}

/** Some pages read the rows' names with a capital, some without. */
const orderRows = (world: World, group: string) =>
  dictionaryOf(world, 'order', group).map(({ code, name }) => ({ dCode: code, dName: name, DCode: code, DName: name }))

export default {
  title: '登录与注册',
  accounts: sampleUsers,
  menus,
  dictionaries: { 'battery SALE_BUSINESS': [JSON.stringify(saleBusiness)] },
  start(world) {
    // Codes already sent survive when the dev server runs this again after an edit.
    world.codes ??= new Map()
  },
  open: [
    'battery appUserService/chooseUser',
    'battery appUserService/updateUserCfg',
    'battery appUserService/queryBaseUserInfoById',
  ],
  endpoints: {
    'battery loginService/getVerifyCode': sendCode,
    'battery appUserService/login': logIn,
    'battery appUserService/chooseUser': choose,
    'battery appUserService/updateUserCfg': () => ok(),
    // Somebody who is no longer registered has an empty record.
    'battery appUserService/queryBaseUserInfoById': ({ fields }, world) =>
      ok(world.users.get(fields.userId)?.record ?? ''),
    'sfa login/userInfo': salesLogIn,

    'battery view/areaData.jsp': () => areaRows,
    'battery baseWeb/queryBaseDictByDicTypeCode': ({ fields }, world) =>
      ok(dictionaryOf(world, 'battery', fields.dicTypeCode).map(({ code, name }) => ({ dName: name, dCode: code }))),
    'order auto.frame.base/queryBaseDictListByDicTypeCode': ({ call }, world) =>
      done(orderRows(world, call!.dicTypeCode)),
    'order auto.frame.base/queryBaseDictList': ({ call }, world) =>
      done({ dataKey: orderRows(world, call!.dicTypeCode) }),
    'battery outOrderAppController/queryWarrantyActInfo': () =>
      ok(
        ['宜昌市', '武汉市'].map(city_name => ({
          city_name,
          act_start_time: '2025-01-01 00:00:00',
          act_end_time: '2030-12-31 23:59:59',
        })),
      ),
  },
  // A function, since the hand-over of the account choice is made from the users in the records.
  links: world => [
    { text: '配送首页', as: 'provider', page: '/cloud/pages/deliver/deliveryItem' },
    { text: '我的（配送）', as: 'provider', page: '/cloud/pages/deliver/myHome' },
    { text: '启动页', href: '/#/pages/login/index' },
    { text: '启动页（自动登录）', as: 'provider', page: '/pages/login/index' },
    { text: '登录页', href: '/#/pages/login/login' },
    {
      text: '选择账号',
      as: 'several',
      page: '/pages/login/pickUser',
      handOver: { pickUserList: usersByPhone(world, '13800000011').map(choiceOf) },
    },
    { text: '注册', href: '/#/pages/login/regtext' },
    { text: '修改本店资料', as: 'shop', page: '/pages/login/regtext?nopass=true&baseUserInfo=100201&zdsbj=true' },
    {
      text: '服务商修改终端商',
      as: 'provider',
      page: '/pages/login/regtext?nopass=true&baseUserInfo=100201&fwsbj=true&userAreaId=420102',
    },
    {
      text: '业务经理修改服务商',
      as: 'manager',
      page: '/pages/login/regtext?nopass=true&baseUserInfo=100101&ywjlbj=true&userAreaId=420103',
    },
    { text: '服务商新增终端商', as: 'provider', page: '/pages/login/regtext?pId=100101&fwsadd=true' },
    { text: '提交成功', href: '/#/pages/login/subvue' },
    { text: '外部链接登录', href: '/#/sfa/pages/login/kong?mobile=13800000001&userType=FWS&urlType=13' },
  ],
} satisfies Area
