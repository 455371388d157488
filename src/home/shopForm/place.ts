interface AreaNames {
  provinceName?: string
  cityName?: string
  districtName?: string
}

/** "湖北省-武汉市-江岸区". */
export const areaText = ({ provinceName, cityName, districtName }: AreaNames) =>
  [provinceName, cityName, districtName].filter(Boolean).join('-')
