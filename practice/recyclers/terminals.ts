/*
 * Holds the terminals that recyclers buy from, builds the sample ones and looks them up.
 * `makeTerminals` returns the sample list, with `terminal` filling in whatever an entry leaves
 * out. Lookups go through `terminalsOf`, which narrows `world.recycleTerminals` to one recycler,
 * so a terminal is found only for its owner. `terminalRow` adds the area names for display.
 */
import { sampleUnits, companies } from '../oldBatteries/units'
import type { World } from '../practice'
import { areaFields } from '../samples'
import { recyclerIds } from './parties'

/** Whom an authorised recycler buys from. `dgId` is unique only together with `supplierType`. */
export interface Terminal {
  dgId: string
  /** 1: entered by the recycler. 2: an outlet of the system, under its company id. */
  supplierType: number
  /**
   * The user id of the recycler that the terminal belongs to, not of the terminal itself.
   */
  dgBatteryUserId: string
  dgNo: string
  dgName: string
  dgContactName: string
  dgMobile: string
  /**
   * A district id as text; `terminalRow` turns it into a number to look up the names.
   */
  dgAreaId: string
  dgAddress: string
  dgLng: string
  dgLat: string
  dgBankContactName: string
  /**
   * While this is empty, `placeOrder` refuses orders for the terminal.
   */
  dgBankNo: string
  /** Bank, "-" and branch. */
  dgBankName: string
}

declare module '../practice' {
  interface World {
    /** The oldest first. */
    recycleTerminals: Terminal[]
  }
}

/** All but the last are those of the account `recycler`. */
export const sampleTerminals = { own: '960001', withoutBank: '960002', outlet: companies.outlet, ofOther: '960003' }

/**
 * `fields` is spread last and so replaces the defaults. An entry that says nothing else is of type
 * 1 and belongs to the account `recycler`.
 */
const terminal = (dgId: string, fields: Partial<Terminal>): Terminal => ({
  dgId,
  supplierType: 1,
  dgBatteryUserId: recyclerIds.recycler,
  dgNo: `ZD${dgId}`,
  dgName: '',
  dgContactName: '',
  dgMobile: '',
  dgAreaId: '',
  dgAddress: '',
  dgLng: '',
  dgLat: '',
  dgBankContactName: '',
  dgBankNo: '',
  dgBankName: '',
  ...fields,
})

/**
 * Each call builds new terminal objects, so changing one list leaves another untouched.
 */
export function makeTerminals() {
  // Name, contact and address are taken from the unit, so the outlet reads the same here as among
  // the units.
  const outlet = sampleUnits().find(unit => unit.id === sampleTerminals.outlet)!
  return [
    terminal(sampleTerminals.own, {
      dgName: '洪山区老周汽车电瓶店',
      dgContactName: '周德旺',
      dgMobile: '13800000111',
      dgAreaId: '420111',
      dgAddress: '珞狮南路 452 号',
      dgLng: '114.3412',
      dgLat: '30.4876',
      dgBankContactName: '周德旺',
      dgBankNo: '6200000000000960001',
      dgBankName: '江城银行-武汉洪山支行',
    }),
    terminal(sampleTerminals.withoutBank, {
      dgName: '江夏区纸坊街道兴旺电动车维修保养与旧电池代收服务部',
      dgContactName: '欧阳兴旺',
      dgMobile: '13800000112',
      dgAreaId: '420115',
      dgAddress: '纸坊大街 1088 号兴旺五金机电市场 B 区 12 栋 105 号门面',
    }),
    terminal(outlet.id, {
      supplierType: 2,
      dgName: outlet.name,
      dgContactName: outlet.contact,
      dgMobile: outlet.mobile,
      dgAreaId: String(outlet.districtId),
      dgAddress: outlet.street,
      dgBankContactName: outlet.contact,
      dgBankNo: '6200000000200802',
      dgBankName: '江城银行-武汉硚口支行-古田分理处',
    }),
    terminal(sampleTerminals.ofOther, {
      dgBatteryUserId: recyclerIds.otherRecycler,
      dgName: '江夏区藏龙岛科技园通达汽车服务有限公司大客车维修分公司',
      dgContactName: '皇甫通达',
      dgMobile: '13800000113',
      dgAreaId: '420115',
      dgAddress: '杨桥湖大道 15 号',
      dgBankContactName: '江夏区藏龙岛科技园通达汽车服务有限公司',
      dgBankNo: '6200000000000960003',
      dgBankName: '楚汉农村商业银行',
    }),
  ]
}

export const terminalsOf = ({ recycleTerminals }: World, userId: string) =>
  recycleTerminals.filter(terminal => terminal.dgBatteryUserId === userId)

/**
 * Ids and types may arrive as text or as numbers, so both are converted before the strict
 * comparison: "2" finds type 2. A missing type becomes NaN, which equals nothing. Asking for
 * 960003 as user 100901 gives undefined, as that terminal belongs to 100903.
 */
export const findTerminal = (world: World, userId: string, dgId: unknown, supplierType: unknown) =>
  terminalsOf(world, userId).find(one => one.dgId === String(dgId) && one.supplierType === Number(supplierType))

/** A terminal as the backend lists it. */
export function terminalRow(terminal: Terminal) {
  // The names are worked out for each row and put on a copy; the stored terminal keeps only the
  // id.
  const { provinceName, cityName, districtName } = areaFields(Number(terminal.dgAreaId))
  return { ...terminal, provinceName, cityName, districtName, areaAddress: provinceName + cityName + districtName }
}
