import type { RecyclerChoice } from '../units/units'

export const fullAddress = ({ provinceName, cityName, districtName, record_address }: RecyclerChoice) =>
  [provinceName, cityName, districtName, record_address].join('')
