/**
 * Every page of the app: a folder, and under it each page with its window title.
 * `null` means that the page has no title of its own; an empty one is drawn as an empty bar.
 *
 * A mark tells of a page that the code opens nowhere. "No way in" means that no menu, message or code is known to lead
 * there either, nor to what it alone opens. It still works, by its address, which a banner of the backends may name any
 * day. The campaigns in activity/ have no marks: banners and pop-ups of the role home, sent by the backends, open them.
 */
export const pageTable = {
  'pages/login': {
    index: 'Velmora',
    regtext: '注册',
    login: '登录',
    subvue: '提交成功',
    pickUser: '选择用户',
  },
  'components/oldBatLi': {
    batText: null,
    batLi: null,
  },
  'pages/zdsList': {
    index: '终端商',
    zdsList: '终端商列表',
  },
  'components/myShowToast': {
    myShowToast: '',
  },
  'jsIndex/pages/zdsList': {
    zdsSH: '终端商审核',
  },
  'jsIndex/pages': {
    krpd: 'Velmora会员',
    jfcj: '积分幸运大抽奖',
    jfgg: '积分清零公告', // no way in
    jfsc: '积分商城',
    psd: '',
    cj: '幸运抽抽抽',
    pointReward: '积分商城',
    logistics: '物流记录',
  },
  'jsIndex/pages/home': {
    index: '积分商城',
    'integral-mfs': '活动详情',
    'vitality-product-list': '活力商品列表',
    goodsDetail: '商品详情',
    orderConfirm: '确认订单',
  },
  'jsIndex/pages/integral': {
    index: '我的积分',
    list: '',
    confirm: '确认订单',
    detail: '订单详情',
    paySucc: '支付结果',
    payFail: '支付结果',
    deliveryList: '收货地址列表',
    deliveryEdit: '收货地址信息',
  },
  'recycle/pages': {
    recycle: '回收中心', // no way in
    recycleP: '回收价格',
  },
  'recycle/pages/index': {
    index: '废铅回收商城',
  },
  'recycle/pages/JZZYDhsed': {
    hsedList: '回收额度',
    confirmOrder: '收旧电',
    orderList: '付款单',
    chooseList: '选择授权终端/服务商',
    setLimit: '设置授权额度',
  },
  'recycle/pages/ReportOrder': {
    ReportOrderList: '报备单列表',
    ReportDetail: '报备明细',
    DetailList: '每日任务',
    TaskDetail: '任务详情',
    ReportRelease: '发布报备吨位',
    reportOrderMore: '报备单详情',
    gysInfo: '供应商信息', // no way in
    ReportOrder: '报备单详情',
    transferDetail: '流转单详情',
    moreTransferDetail: '报备单详情',
    addReportOrder: '申请报备',
    addReportOrderYDYY: '新增一单一议',
    publishPrice: '电池价格发布',
    addMoreReport: '添加供应商信息',
    reportTaskList: '报备任务列表',
    reportTaskListDetail: '报备单明细',
  },
  'recycle/pages/tabBar/recycleOrder': {
    recycleOrder: '回收订单',
    recycleOrderJxs: '回收订单',
    orderDetail: '订单详情页',
    submitOrder: '提交订单页面',
    sharePhoto: '提交订单页面',
    selectEndUser: '选择回收终端',
    battertyInfo: '新增回收旧电信息',
    addEndUser: '新增回收终端',
    submitSuccess: '订单提交成功',
    bankInfo: '选择银行',
    selPayWay: '选择支付方式',
  },
  'recycle/pages/batchRecovery': {
    submitSuccess: '入库成功',
    chooseRecyclers: '选择回收渠道',
    addDealerBatterySupplier: '新增回收渠道',
    recycleBatch: '收旧电',
  },
  'recycle/pages/batchDelivery': {
    submitSuccess: '提交成功',
    chooseRecyclers: '选择回收渠道',
    addDealerBatterySupplier: '新增回收渠道', // no way in
    addOutOrderBatch: '卖旧电',
  },
  'recycle/pages/batchDeliveryFWS': {
    submitSuccess: '提交成功',
    chooseRecyclers: '选择回收渠道',
    recycleCZ: '收旧电',
    chooseFactory: '选择授权转运点及工厂',
    'chooseFactory-two': '选择授权转运点及工厂',
    qrCode: '收旧电',
    paymentSuccess: '支付成功', // no way in: a sample
    addDealerBatterySupplier: '新增回收渠道', // no way in
    addOutOrderBatch: '收旧电',
    index: '领取', // by the QR code of a purchase
  },
  'recycle/pages/login': {
    login: '登录',
    selectUser: '登录',
    forgetPw: '重置密码',
    password: '重置密码',
  },
  'recycle/pages/test': {
    httpRequest: '登录', // for developers
  },
  'recycle/pages/myCenter': {
    myCenter: '我的',
    mynews: '消息',
    changeText: '企业信息', // no way in
    storageCenter: '收储中心',
    changePw: '修改登录密码',
    changePhone: '身份验证',
    cPnetx: '绑定新手机号',
    recyclingPlant: '附近回收工厂',
    ransportDriver: '运输司机',
    addDriver: '添加运输司机',
  },
  'recycle/pages/register': {
    register: '注册',
    regUser: '注册',
    regtext: '注册信息',
    regxieyi: '注册',
    subvue: '注册信息',
  },
  'recycle/pages/oldBatLibrary': {
    sc_oldBatLibrary: '全部旧电',
    oldBatLibrary: '全部旧电', // no way in
    oldBatList: '旧电明细',
    sc_oldBatList: '旧电明细',
    selBatList: '已选旧电列表',
    addTp: '新建托盘码',
    tpList: '托盘码信息',
    batDetails: '旧电详情',
    addSucc: '新建托盘码',
  },
  'recycle/pages/newTransAcc': {
    newTransAcc: '选择卖出旧电', // no way in: a sample
    batDetLi: '电池明细',
    nTransAccIndex: '新建订单',
    selRecPlant: '选择回收工厂', // no way in
    selRanDriver: '选择运输司机', // no way in
    submit: '提交成功',
    pickBatType: '选择电池类型',
    addBatlist: '选择回收渠道旧电信息',
    submitJzzyd: '',
  },
  'recycle/pages/transAcc': {
    transAcc: '转运单',
    transAccDet: '转运单详情',
    confirmStorage: '确认入库',
    subTransAcc: '确认接收转运单',
    ScanCodeStorage: '扫码入库',
  },
  'recycle/pages/tabBar/batteryRecycle': {
    batteryRecycle: '收旧电',
    batteryRecycleFactory: '收旧电',
  },
  'recycle/pages/tabBar/batterySale': {
    batterySale: '卖旧电',
    batterySaleSCZX: '废铅报备',
  },
  'recycle/pages/tabBar/batteryGys': {
    batteryAddGys: '新增供应商',
    batteryGysList: '供应商',
    batteryGysDetail: '供应商详情',
  },
  'recycle/pages/batterySale': {
    batteryDetail: '旧电明细详情',
    listDetails: '旧电清单', // no way in
    unitDetail: '回收单位详情页',
    addBatterySaleList: '选择卖出的旧电',
    selectSaleList: '选择卖出的旧电',
    addSaleList: '新建销售订单',
    viewAllSaleList: '卖旧订单',
    submitSuccess: '提交成功',
    saleOrderDetail: '订单详情',
    selctUnit: '选择购买单位',
    gork: '确认入库',
  },
  'recycle/pages/batterRecycle': {
    comsumerRegister: '旧电入库',
    scanRegister: '旧电入库', // no way in
    scanCfInStore: '确认入库', // no way in: a sample
    otherSInStoreSucc: '确认接收',
    viewAllList: '收旧订单',
    inStoreSucc: '旧电入库',
    selectAH: '选择安时数',
    selectBrand: '选择品牌',
    selectModel: '选择型号',
    selectType: '选择电池类型',
    otherInStoreDetail: '入库订单详情', // no way in: a sample
    otherConfirmInStore: '确认入库并结算', // no way in
    modifyRule: '修改计价规则',
    modifyRuleTWJL: '设置价格',
    queryOutOrderGoods: '确认入库',
  },
  'recycle/pages/relationHSWD': {
    relationHSWD: '已关联回收网点',
    addRan: '添加关联回收网点',
    hsgcDet: '回收网点详情',
  },
  'recycle/pages/oldBatLibraryNew': {
    oldBatLibraryNew: '旧电库',
    warehousingRecord: '出入库记录',
    typeRecord: '',
  },
  'recycle/pages/JZZYDSale': {
    chooseRecyclers: '选择',
    mjdIndex: '创建订单',
    addBatlist: '', // no way in
    orderDet: '订单详情',
    dzqList: '电子券管理',
  },
  'recycle/pages/YWJLpage': {
    hddata: '活动数据统计', // no way in
    userlist: '服务商列表', // no way in
    fwslist: '选择回收服务商',
    orderList: '订单列表',
  },
  'sfa/pages/goodsList': {
    goodsDetail2: '商品详情',
    goodsList: '商品',
    goodsDet: '商品详情', // by links that its readers share
  },
  'sfa/pages/telephoneOrder': {
    telephoneOrder: '新建订单',
    pickCust: '选择采购客户',
    pickgoods: '选择商品',
    orderSubmit: '',
  },
  'sfa/pages/customerVisit': {
    cVisitList: '拜访记录',
    customerVisit: '客户拜访', // no way in
    clientVisit: '客户拜访',
    cVisitListNew: '客户拜访',
  },
  'sfa/pages/web': {
    webPage: '',
  },
  'sfa/pages/customerList': {
    customerList: '客户列表',
    customerDet: '客户详情',
    customerListFj: '附近客户',
    customerAdd: '新增/编辑客户',
    supplierList: '选择供货商',
    editAdd: '编辑收货地址',
    customerFiveli: '新增用户',
  },
  'sfa/pages/login': {
    register: '注册', // no way in
    pickCompany: '选择所属公司',
    kong: '',
  },
  'sfa/pages/tabBar': {
    workStation: 'Karsto销售拜访',
  },
  'sfa/pages/report': {
    report: '报表', // no way in
  },
  'sfa/pages/myCenter': {
    myCenter: null,
    zdsList2: '终端商列表',
    'rzd-agreement': '认证店协议',
    changeMobile: '修改手机号码', // no way in
    personInfo: '上级供货商', // no way in
    addList: '我的地址',
    staffList: '员工列表',
    fwsStar: '服务商星级',
    dgdGather: '电工店及认证店数据统计',
    rzdDetail: '认证店明细数据',
    rzdYWJL: '认证店明细数据',
    ldDetail: '锂电特约终端明细数据',
  },
  'sfa/pages/orderTrack': {
    orderTrackList: '订单跟踪',
    orderDetail: '订单详情',
    cgxd: '采购下单',
  },
  'sfa/pages/placeOrder': {
    home: '首页', // no way in
    pickService: '选择服务商', // no way in
    placeOrder: '选择商品',
    orderDetail: '确认订单',
    'orderDetail-send': '送货扫码',
    'orderDetail-code': '创建配送订单',
    activity: '促销活动', // no way in
    HdImg: '活动',
    searchGoods: '搜索商品',
    placeOrderV7: 'V7采购',
    getVinCode: '获取Vin码',
    placeOrderHd: '促销活动',
    placeOrderHdFWS: '以旧换新', // by banners
    'placeOrderHdFWS-detail': '活动详情页',
  },
  'sfa/pages/afterSales': {
    afterSales: '申请售后',
    afterSalesList: '售后列表',
    afterSalesDet: '售后详情',
    pickCode: '选择售后条码',
    Submit: '提交成功',
  },
  'sfa/pages/uniqueCode': {
    index: '扫码入库', // no way in
    'uniqueCode-list': '扫码入库',
    enterLibrary: '入库成功',
  },
  'sfa/pages/batteryHolder': {
    index: '新电池库',
    transferRecord: '电池流转记录',
  },
  'sfa/pages/orderYWJL': {
    orderCG: '采购订单列表',
    orderSH: '采购售后单',
  },
  'sfa/pages/note': {
    index: '消息',
    note: '',
    noteH5: '',
  },
  'sfa/pages/note/systemNote': {
    index: '系统消息',
    deatil: '详情',
  },
  'sfa/pages/note/zdWeek': {
    day: '终端补货日报',
    week: '终端动销周报',
  },
  'sfa/pages/youdian': {
    examine: '优店考核',
    'zd-detail': '终端明细数据',
    statistics: '优店数据统计',
  },
  'sfa/pages/youdian/yd': {
    'yd-admin': '优店管理',
    'yd-list': '优店列表',
    'yd-list-ywjl': '优店列表',
    jd: '优店备档申请',
    jdSh: '审核', // no way in: a sample
    selectYsList: '选择验收优店',
    'select-chain': '选择连锁终端优店',
    'chain-list': '连锁终端',
    ys: '优店详情',
    record: '审核记录',
    statistics: '数据统计',
    qmjh: '青苗计划',
    zzjh: '茁壮计划',
    statistics2: '数据统计',
    statistics3: '数据统计',
    'statistics-detail': '终端明细',
    'statistics-detail2': '终端明细',
    bd: '月度榜单',
  },
  'partner/pages/index': {
    index: 'Velmora',
    reguser2: 'Velmora会员',
    reguser3: 'Velmora会员',
    reguser1: 'Velmora会员',
  },
  'partner/pages/epIndex': {
    epIndex: 'Velmora会员',
    jxsFx: '二维码邀请',
  },
  'partner/pages/jsIndex': {
    jsFx: '二维码邀请', // no way in
    goodsDetail: '',
    shoppingCar: '', // no way in
    confirmDraw: '',
  },
  'partner/pages/fxsList': {
    fxsList: '分销商',
    fxsDet: '详情',
  },
  'partner/pages/psH5': {
    psd: '',
  },
  'partner/pages/lbIndex': {
    lborder: '',
    hylb: '会员礼包',
    qylb: '签约礼包',
  },
  'partner/pages/punchClock': {
    index: '考勤打卡',
    uploading: '人脸设置',
    cardRecord: '打卡记录',
    errorRecord: '考勤异常说明',
    ywjlList: '考勤记录',
  },
  'partner/pages/jdbt': {
    index: '京东白条',
    installment: null,
    orderList: '订单列表',
    detail: '订单详情',
    guide: null,
    paymentSuccess: '支付成功',
    course: '白条操作引导', // no way in
    swiper: '京东白条', // no way in
    authList: '授权白条终端商',
  },
  'partner/pages/youdian': {
    examine: '优店考核', // no way in
    statistics: '优店数据统计', // no way in
  },
  'partner/pages/youdian/yd': {
    'yd-admin': '优店管理',
    'yd-list': '优店列表',
    'yd-list-ywjl': '优店列表',
    jd: '优店备档申请',
    jdSh: '审核', // no way in: a sample
    selectYsList: '选择验收优店',
    'select-chain': '选择连锁终端优店', // no way in
    'chain-list': '连锁终端', // no way in
    ys: '优店详情',
    record: '审核记录',
    statistics: '数据统计', // no way in
    statistics2: '数据统计', // no way in
    statistics3: '数据统计', // no way in
    'statistics-detail': '终端明细', // no way in
    'statistics-detail2': '终端明细', // no way in
    bd: '月度榜单', // no way in
    billList: '优店对账单',
    billingDetails: '优店对账单',
    addBill: '优店对账单',
  },
  'partner/pages/youdian/ydTicket': {
    index: '优店券活动设置',
    add: '新增优店券活动',
    detail: '查看活动明细',
    list: '查看发券明细',
    edit: '编辑优店券活动',
  },
  'partner/pages/diamondShop': {
    list: '钻石店管理',
    selectZDS: '选择钻石终端',
    add: '填写钻石终端申请',
  },
  'cloud/pages/zdsList': {
    zdsDet: '客户详情',
  },
  'cloud/pages/rescueList': {
    rescueStart: '救援中',
    rescueIng: '救援中',
    rescueList: '救援单', // no way in
    rescueDet: '订单详情',
  },
  'cloud/pages/deliver': {
    deliveryItem: 'Velmora',
    myHome: '我的',
    agreement: '签署协议', // no way in
    agreementFWS: '签署协议',
  },
  'cloud/pages/DistributionList': {
    DistributionList: '配送单',
    selectZDS: '下级服务商',
    staffList: '网点员工',
    Distrlidet: '订单详情',
    deliveryin: '配送中',
    instain: '安装中',
  },
  'cloud/pages/psH5': {
    psd: '',
    adaptiveCorrect: '车型适配纠错', // by a web page
    index: 'Karsto钱包',
    returnSettlement: '还货结算',
    returnDeliver: '还货配送单',
    rewardPunish: '奖罚明细',
    rewardDetail: '奖罚明细详情',
    'detailed-list': '财务对账单',
    openExcel: '结算单',
    distributionSettlement: '配送结算',
    'rzd-admin': '认证店管理',
    offsetBill: '冲账账单',
  },
  'cloud/pages/QualityISheet': {
    QISlist: '单据列表', // no way in
    QISdet: '质检单详情',
    QISin: '质检中',
  },
  'cloud/pages/personalList': {
    storeStaffList: '下属服务商列表',
    storeStaff: '门店员工',
    searchList: '门店员工', // no way in
    jxsDetail: '基本信息',
  },
  'cloud/pages/joint-guarantee': {
    createOrder: '全国联保提报',
    list: '全国联保检测',
    detection: '全国联保检测',
    orderDetail: '全国联保单详情',
  },
  'cloud/pages/assess': {
    index: '考核账单',
    detail: '考核明细',
    rule: '考核规则',
    secondaryMerchant: '查看二批商考核明细',
  },
  'cloud/pages/afterSale': {
    index: '售后服务', // no way in
    detail: '售后服务',
    search: '售后服务',
  },
  'cloud/pages/wallet': {
    index: '全部结算单',
    monthList: '全部月度账单',
    monthDetail: '月结账单详情',
    orderList: '全部结算单',
    orderChildList: '全部结算单',
    orderDetail: '结算单详情',
    searchOrder: '搜索',
    orderRefund: '结算单详情',
  },
  'home/pages': {
    newHome: null,
    cstz: '城市挑战任务', // no way in
    zbkhd: '质保卡生成方法', // no way in
    warranty_info: '电子全国联保卡详情',
    warranty_empty: '温馨提示',
    rule: '积分规则', // no way in
    warranty_index: '生成质保卡',
    warranty_add: '填写电子全国联保卡',
    cjgg: '积分礼品收寄公告',
    vlmht: 'Velmora服务商合作协议', // by a pop-up
    upimg: '上传照片', // no way in
    webView: '',
    batteryInfo: '电池追溯',
    specification: '电子说明书',
    'add-zds': '添加可配送终端商',
    'zds-detail': '可配送终端商详情',
    qrCode: '生成电子全国联保卡',
    'set-superior-FWS': '设置上级服务商',
    distribution: '配送跟踪',
    afterSaleOrder: '售后单',
    addfws: '注册',
  },
  'citypk/pages': {
    index: 'Karsto集团网单时效PK', // by banners
    pkUnitHome: '积分轰趴馆',
    answer: '积分轰趴馆',
    personRank: '个人排名',
    yrPage: 'Karsto集团网单时效PK赛', // by banners
  },
  'zbkhd/pages': {
    indexZDS: '旧电回收送现金补贴', // no way in
    indexFWS: '活动概况', // no way in
    listFWS: '补贴明细',
    indexYWJL: '活动概况', // no way in
    listYWJL: '质保卡核销明细', // no way in
  },
  'qualityBattery/pages': {
    batteryRepairs: '次电报修',
    batteryEntrying: '次电录入',
    myOrder: '我的订单',
    orderDetail: '申请单详情',
    batteryDetail: '电池详情',
    publishComments: '发表评价',
  },
  'zbk/pages/activity': {
    index: ' 质保卡送现金', // no way in
  },
  'zbk/pages/statistics': {
    index: '终端商质保卡',
    indexYWJL: '业务经理质保卡',
    'zbk-list': '质保卡列表',
    'ranking-list-FWS': '服务商排行榜',
    'ranking-list-ZDS': '终端商排行榜',
    webView: '质保卡详情',
  },
  'afterSale/pages/afterSaleList': {
    index: '配套订单',
    orderDetailsZZJ: '订单明细(周转件)',
    orderDetailsXXH: '订单明细(小循环)',
    newEnteringZZJ: '新件录入(周转件)',
    newEnteringXXH: '新件录入(小循环)',
    oldEnteringZZJ: '旧件录入(周转件)',
    oldEnteringXXH: '旧件录入(小循环)',
    artificial: '手工录入',
  },
  'afterSale/pages/claim': {
    index: '索赔旧件单',
    spjjxq: '索赔旧件详情',
    spjjywjl: '索赔旧件',
    sqjjywjl2: '索赔旧件详情',
  },
  'batteryPicture/pages/zdsPicture': {
    index: '晒照送头灯', // no way in
    activity: '晒照',
    writeAuth: '全国联保认证资料填写',
    'writeAuth-LD': '锂电特约终端资料填写',
  },
  'customerVisit/pages': {
    list: '拜访列表',
    detail: '客户详情',
    visitingStatistics: '拜访统计',
  },
  'customerVisit/pages/FWS': {
    list: '服务商列表',
    addVisited: '新增拜访',
    bigCustomer: '新增拜访',
    bigCustomerDetail: '拜访详情',
    addZDS: '新增拜访客户',
    zDetail: '拜访详情',
  },
  'customerVisit/pages/ZDS': {
    list: '终端商列表',
  },
  'customerVisit/pages/inventory': {
    inventoryList: '库存采集',
    addInventory: '库存采集',
    addsery: '库存采集',
  },
  'customerVisit/pages/YWY/visited': {
    detail: '拜访详情',
    add: '新增拜访',
  },
  'customerVisit/pages/YWY/marketable': {
    'marketable-list': '会销活动列表',
    'select-list': '选择举办会销客户',
    'add-record': '新增会销记录',
  },
  'customerVisit/pages/select': {
    index: '选择拜访客户',
    select: '选择上级经销商',
    nearbyCustomers: '附近客户',
  },
  'customerVisit/pages/weekly': {
    weeklyList: '周报',
    addWeekly: '新增周报',
    weeklyDetail: '周报详情',
    selectArea: '选择地区',
  },
  'certificationShop/pages/rzdAfterSale': {
    list: '认证店售后培训',
    detail: '认证店售后培训',
  },
  'activity/marineBattery': {
    index: '促销活动',
    conversion: '船用电工铺货活动奖励',
    statistics: '船用电工铺货活动奖励',
  },
  'activity/monthlyRanking': {
    rzd: '认证店月度评优',
    fws: '服务商月度评优',
    warning: '认证店销量预警',
  },
  'activity/parkingAirConditioner': {
    indexZDS: '活动详情',
    indexFWS: '活动详情',
    detail: '可享受奖励电池条码',
    index: '驻车空调活动',
  },
  'activity/ZAV': {
    index2: 'ZAV专项活动详情',
    index: 'ZAV专项活动详情',
    sign: 'ZAV专项活动报名',
    'FWS-YWJL': 'ZAV优选终端活动',
    detail: 'ZAV优选终端活动',
    'FWS-ZDS': 'ZAV专项活动详情',
    krb: '乘用车电池Karsto币奖励',
    lottery: 'Karsto币抽奖',
  },
  'activity/engine-orvel': {
    index: '营运车专营活动',
    detail: '活动详情页',
  },
  'activity/r318': {
    index: 'Dravikr318电池活动',
  },
  'activity/newEnergy': {
    index: '新能源辅助辅助',
  },
  'activity/lottery': {
    index: '积分幸运大抽奖',
  },
  'activity/20231214': {
    index: '认证店质保卡奖励',
  },
  'activity/20231220': {
    index: '赢豪华大奖',
  },
  'activity/karstoShop': {
    index: 'Karsto优店招募',
  },
  'activity/netBill': {
    index: '电商业务服务商招募',
  },
  'activity/karstoTicket': {
    index: 'Karsto券',
    detail: 'Karsto券明细',
    share: '领取Karsto券',
    activity: '活动详情',
    sellBatteries: '活动详情',
  },
  'activity/kj20240423': {
    index: '赢千元好礼',
  },
  'activity/shalong': {
    index: '品牌一条街',
    selectStreet: '品牌一条街',
    zdsAgreement: '电子协议',
    fwsAgreement: '电子协议',
    'step2-1': '设置目标终端',
    'step2-2': '设置目标终端类型',
    'step2-3': '沙龙活动',
    'step3-1': '目标终端',
    'step4-1': '视频上传',
    mbZds: '目标终端',
    ywjl: '品牌一条街',
    fwsDetail: '沙龙活动',
    statistics: '数据统计',
    storeDetail: '签约门店明细',
  },
  'activity/20240624': {
    index: '浙江乘用车质保卡活动',
  },
  'activity/advertising': {
    zds: '城市挑战任务',
    fws: '城市挑战任务',
  },
  'activity/DY': {
    krqList: '抖音团购券核销',
    verification: '抖音团购订单',
    success: '团购码核销成功',
    detail: '团购订单详情页',
  },
  'activity/oldForNew': {
    fws: 'Karsto以旧换新奖励活动',
    zds: 'Karsto以旧换新奖励活动',
  },
  'activity/redskinsClass': {
    list: 'Karsto红人课堂',
    detail: 'Karsto红人课堂',
  },
  'activity/fightHard': {
    index: '',
  },
} satisfies Record<string, Record<string, string | null>>

type Table = typeof pageTable

/** The route of a registered page: "/cloud/pages/deliver/deliveryItem". */
export type PagePath = { [Folder in keyof Table]: `/${Folder}/${keyof Table[Folder] & (string | number)}` }[keyof Table]
