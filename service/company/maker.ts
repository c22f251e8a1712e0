import { signedIn, type Actions } from '../action.ts'

/** What the app's maker publishes to every company; it comes with the service. */
const industries = [
  '烟酒食品',
  '日化用品',
  '家电数码',
  '建筑建材',
  '服装纺织',
  '汽修汽配',
  '玩具礼品',
  '母婴用品',
  '其他行业',
].map((dictValue, position) => ({ dictCode: String(position + 1), dictValue }))

const notices = [
  {
    noticeTitle: '欢迎使用Karvo云进销存',
    noticeContent: '四步上手：先录商品，再进货，然后销售，最后查报表。首页的“新手向导”会带您走一遍。',
    startTime: '2026-05-01T00:00:00',
    endTime: '2036-05-01T00:00:00',
    createTime: '2026-05-01T00:00:00',
    upStatus: 1,
  },
]

/** Printers and scanners that work with the app; their pictures come with the app. */
const hardware = [
  ['label-printer', '标签打印机', 268, 320, '打印价格标签和条码，纸宽可达60mm，蓝牙连接'],
  ['receipt-printer', '小票打印机', 198, 240, '打印销售小票，58mm热敏纸，免墨，蓝牙连接'],
  ['scanner', '无线扫码枪', 129, 159, '扫码开单、入库、盘点，支持一维码和二维码'],
].map(([key, name, price, oriPrice, desc]) => ({
  hardwareId: key,
  name: `样品·${name}`,
  price,
  oriPrice,
  desc,
  saleNum: 0,
  imageArray: `${key}.svg`,
  productImageArray: `${key}-steps.svg`,
}))

/** These lists are short: they fit on the first page. */
const firstPage = (list: object[]) =>
  signedIn(({ body }) => ({ list: body.whole('page', 1) > 1 ? [] : list, total: list.length }))

export const maker: Actions = {
  'manage/Dictionary/List': signedIn(({ body }) => (body.text('dictUniq') === 'industry' ? industries : [])),
  'manage/Notice/PageQuery': firstPage(notices),
  'manage/Activity/PageQuery': firstPage([]),
  'manage/Hardware/PageQuery': firstPage(hardware),
  // The app offers every release that differs from itself, so there is one here only when there is one to install.
  'manage/MobileUpgrade/PageQuery': firstPage([]),
}
