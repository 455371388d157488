/**
 * The drawings in public/pictures, by subject; behind "=" stand other names that menus and pages have for a drawing.
 * All are SVG files but those with an extension.
 */
const drawings = `
  1 01 3 03=icon_04 4 04 6 06 fzimg fz0
  icons_01 icon_01 icons_02 icon_02 icons_03 icon_03 icons_04 icons_06 icon_06

  menu-sys=sys=icon_scan=scan-code-icon menu-cxsp=cxsp=cxsp2 menu-cgxd=car menu-dkxd menu-smrk menu-kccj
  menu-psdd=menu-xdcps=psdd=icon_send_service menu-cgdd=menu-cgddywjl=dingdan menu-xdck=menu-xdckywjl
  menu-psgzywjl menu-jsdz=daike menu-xjzds=zds

  menu-sjd=menu-fwssjd=menu-zdssjd menu-fwsmjd=menu-zdsmjd menu-fwsyjhx=menu-zdsyjhx menu-jdk menu-lookhsjg
  menu-fwssjdd=menu-zdssjdd menu-fwsmjdd=menu-zdsmjdd menu-jdddywjl menu-zyd menu-fwsfqbb=menu-fqbbywjl
  menu-hsjg=menu-hsjgjzzyd=menu-fbhsjg menu-hsed=huishouedu menu-dzqgl=dianziquan

  menu-fwscdbx=menu-zdscdbx menu-dkbx menu-cdjc menu-fwswddd=menu-zdswddd menu-fwslbdjc=menu-zdslbdjc
  menu-zbktjfws=menu-zbktjzd=menu-zbktjywjl=zhibaoka battery-audit qualityicon
  menu-shd=menu-psshd=menu-shlb=menu-shddywjl menu-ptdd menu-spjj=menu-spjjywjl

  menu-jbxx=jibenxinxi menu-yggl=yuangong menu-shdz=shouhuodizhi menu-lxywy=lianxiyewuyuan menu-lxfws
  menu-xgsjhm=xiugaishoujihao menu-krq=norvashquan menu-jdbt=jingdongbaitiao kaoqindaka
  menu-vlmhy menu-wdjf=wodejifen=price-icon menu-dhjl=duihuanjilu menu-cjdd=choujiangdingdan=jfxj
  menu-jfdhsh=jifenshouhou jssc jfmx zav-icon

  guanli renzhengdian=certification-shop youdiankaohe diamond baifang=bf shalong zhoubao hxhd bg-pt bg-sp

  addr_default=yig addr_default_none=weig search=btn_search_back=zbk-search-icon jt-right down=zbk-daosanjiao
  gbcha oguanbi back home tohome copy clock phone phonered place=dingwei person=contact supplier
  xiangji zhuyi success icon_gcoding dwblue icon_jd icon_tmall icon_sn icon_ordernumber

  default=moren avatar=about_head goods_default=default-img=dianchi
  empty=kong=kong-2=empty-icon=icon_sorry build offline submitted
  app app-512.png=fenxiang logo=homelogo logo-dark vlmfxbg.png hyjf activity-cstz-bg
  agreement-img1 agreement-img2 agreement-img3 agreement-img4 agreement-img5
  rule-fws1 rule-fws2 rule-fws3 rule-fws4 rule-fws5 rule-zds1 rule-zds2 rule-zds3 rule-zds4 rule-zds5
  tradein-orvel tradein-orvel-list tradein-orvel-running tradein-orvel-ended=tradein-zv-ended tradein-orvel-rules
  tradein-zv tradein-zv-list tradein-zv-running tradein-zv-rules
  tradein-karsto tradein-karsto-rules tradein-rules
`

const bare = (file: string) => file.replace(/\.\w+$/, '').toLowerCase()

/** Every name and the file that shows it. */
export const pictureFiles = new Map(
  drawings
    .trim()
    .split(/\s+/)
    .map(drawing => drawing.split('='))
    .flatMap(names => names.map(name => [bare(name), names[0].includes('.') ? names[0] : names[0] + '.svg'])),
)

/**
 * The address of the app's own picture for a name such as "/home/static/sys.png" or "3.png". The folder only counts
 * where it tells two pictures apart: "agreement/img1.png" is agreement-img1.svg.
 */
export function picture(name: string) {
  const [file, folder] = bare(name).split('/').reverse()
  const found = pictureFiles.get(`${folder}-${file}`) ?? pictureFiles.get(file) ?? 'default.svg'
  return `/pictures/${found}`
}
