/** What the car-model service's page leaves in the phone's storage before it opens the error report. */
export const fitmentSample = {
  paraObj: {
    pp: '宝马',
    cj: '华晨宝马汽车有限公司',
    cx: '5系 2018款 530Li 领先型 M运动套装',
    pl: '2.0T',
    sku: 'KS-AGM95-L5-SET',
    gsGoodsName: 'Karsto启停蓄电池 AGM95 适配奔驰E级/宝马5系/奥迪A6L',
    gsName: 'AGM95-L5 12V95Ah',
    goodsimg: '9114',
  },
}

/** The report's page with the pictures of the car and the battery. */
export const fitmentPage = '/cloud/pages/psH5/adaptiveCorrect?imgurl=9103&goodsimg=9114'
