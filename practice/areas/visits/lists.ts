/*
 * Lets visitors search for cities and enter customers of their own. A new customer is stored in
 * `world.outsiders` under a fresh id, with its place names worked out from the chosen district.
 * The start step completes the sample provider's record with the city fields for that form.
 */
import { okBody, noBody, cutPage, type Area } from '../../practice'
import { areaRows, provinces } from '../../areaData'
import { isFound } from '../../sales/answer'
import { userByAccount } from '../../users'
import { nextId, storedPoint } from '../../visits/records'

const provinceIds = new Set(provinces.map(({ id }) => id))
/**
 * Cities are recognised by their position in the area tree: rows whose parent is a province.
 */
const cities = areaRows.filter(({ pid }) => provinceIds.has(pid)).map(({ id, name }) => ({ id, name }))

const here = 'latitude=30.59276&longitude=114.30525&province=湖北省'

export default {
  title: '拜访与考勤',
  after: ['visits/visits'],
  start(world) {
    // A provider enters new customers of the city that its master record names.
    const provider = userByAccount(world, 'provider')?.record
    if (provider) Object.assign(provider, { userCustomerCity: provider.cityId, customerCityName: provider.cityName })
  },
  endpoints: {
    'sfa vlmVisit/addVisitZdInfo': ({ fields }, world) => {
      // Only name and address are required; other fields may be absent and are stored as they
      // come.
      if (!fields.visitZdName || !fields.visitZdAddress) return noBody('客户信息不完整')
      // The climb goes from district to city to province through pid. The request carries the id
      // as text, hence the String. An unknown district leaves the three names undefined but does
      // not stop the customer from being saved.
      const area = areaRows.find(({ id }) => String(id) === fields.visitZdAreaId)
      const city = areaRows.find(({ id }) => id === area?.pid)
      // The same id serves as map key and as user_id, so a lookup by key and the record itself
      // agree.
      const user_id = nextId(world)
      world.outsiders.set(user_id, {
        user_id,
        ownerId: fields.fwsId,
        user_type: fields.visitZdType,
        user_class: fields.visitZdType,
        user_dealer_nc_no: fields.userDealerNcNo,
        user_record_name: fields.visitZdName,
        user_address: fields.visitZdAddress,
        user_contact_name: fields.visitZdContactName,
        user_contact_phone: fields.visitZdContactPhone,
        provinceName: areaRows.find(({ id }) => id === city?.pid)?.name,
        cityName: city?.name,
        districtName: area?.name,
        ...storedPoint(fields.visitZdLat, fields.visitZdLng),
      })
      // The answer nests its own code and message inside data, with status 200 outside.
      return { status: 200, data: { code: 0, msg: '新增成功', body: null } }
    },
    'sfa vlmVisit/queryVisitYwyManageCity': ({ fields }) => {
      const found = cities.filter(({ name }) => isFound(fields.keyName, [name]))
      // No match is answered as a failure with code -1, not as an empty list. A page past the end
      // of a non-empty result still succeeds with the full total.
      return found.length ? okBody({ list: cutPage(found, fields), total: found.length }) : noBody('暂未查到地市', -1)
    },
  },
  links: [
    { text: '拜访列表', as: 'provider', page: '/customerVisit/pages/list' },
    { text: '拜访列表（业务经理）', as: 'manager', page: '/customerVisit/pages/list' },
    { text: '选择拜访客户', as: 'provider', page: '/customerVisit/pages/select/index?type=FWS' },
    { text: '附近客户', as: 'provider', page: `/customerVisit/pages/select/nearbyCustomers?type=FWS&${here}` },
    { text: '选择上级经销商', as: 'oilrep', page: '/customerVisit/pages/select/select' },
    { text: '新增拜访客户', as: 'provider', page: '/customerVisit/pages/FWS/addZDS?type=FWS' },
    { text: '新增拜访客户（业务经理）', as: 'manager', page: '/customerVisit/pages/FWS/addZDS?type=YWJL' },
  ],
} satisfies Area
