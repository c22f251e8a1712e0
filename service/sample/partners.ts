/*
 * Builds two class trees and fills them with customers and suppliers whose details are worked out
 * from a running number. Grades and labels are saved first and read back, because customers refer
 * to their ids. Then plant walks a tree, creating its classes level by level, and calls back with
 * each name and the id of its class, where the partner is saved. Nothing is random: the remainders
 * of the running number decide who gets a debt, a grade, a label or extra addresses, so the mix
 * stays even.
 */
import type { Act } from './act.ts'

/** Classes, and under the lowest ones the partners in them. */
type Tree = { [className: string]: Tree | string[] }

const customs: Tree = {
  餐饮: {
    面馆小吃: {
      早餐店: ['陈记包子铺', '阿婆豆浆油条', '晨曦早点（菜场店）', '刘姐煎饼'],
      面馆: ['老王牛肉面', '西关兰州拉面', '渝味小面馆', '姑苏汤面'],
    },
    饭店: ['福满楼大酒店', '江畔人家', '湘里湘亲土菜馆', '小城故事私房菜', '聚贤阁饭店'],
    奶茶饮品: ['柠檬树饮品', '茶言茶语（大学城店）', '一点鲜果汁吧'],
  },
  零售: {
    便利店: {
      社区店: ['好街坊便利店', '惠民生活超市', '小马哥便利', '百姓烟酒店', '春风里便利店', '阿芳杂货'],
      校园店: ['学友文具便利', '青青校园超市', '第三中学小卖部'],
      加油站店: ['城东加油站便利店', '高速服务区便利店（北区）'],
    },
    超市: ['万家福购物广场', '鲜多多生鲜超市', '新天地平价超市', '联丰超市（人民路店）', '大家欢生活超市'],
    母婴店: ['贝贝乐母婴', '小太阳孕婴生活馆'],
  },
  批发: {
    本市批发: ['鑫源副食品批发部', '华东日用百货批发', '永盛烟酒批发', '恒发粮油经营部'],
    外地批发: {
      苏南: ['昆山诚信商贸有限公司', '太仓港口食品贸易行', '常熟万利日化批发'],
      浙北: ['嘉善惠通百货', '湖州南太湖商贸有限公司'],
    },
  },
  单位团购: {
    企业: [
      '江湾精密机械制造有限公司',
      '宏图物流园区食堂',
      '东方印刷厂工会',
      '博远信息技术（江湾）有限公司行政采购部',
    ],
    学校医院: ['实验小学食堂', '江湾镇社区卫生服务中心', '阳光幼儿园'],
    物业: ['绿荫物业管理处', '滨江花园业委会'],
  },
  线上客户: { 微信群: ['团长李梅', '团长周小燕', '江湾妈妈群'], 直播: ['小鱼直播间', '阿强带货'] },
}

const suppliers: Tree = {
  食品: {
    粮油调味: ['金穗粮油集团江湾分公司', '老酱坊调味食品厂', '海之盐业'],
    饮料乳品: ['清泉饮料有限公司', '牧歌乳业华东经销处'],
    休闲食品: { 糕点: ['麦香园食品厂'], 坚果炒货: ['山里红炒货'] },
  },
  日用品: {
    纸品: ['柔云纸业有限公司', '竹韵纸品厂'],
    洗护: ['净美日化有限公司', '晶莹洗涤用品厂'],
    厨房用品: ['匠心五金制品厂', '青瓷坊餐具'],
  },
  文具玩具: ['启明文具批发', '童趣玩具贸易行'],
}

const streets = ['人民路', '江湾大道', '学府路', '滨河西路', '建设北路', '新华街', '菜场弄', '工业园二路']
const contacts = ['王建国', '李秀英', '张伟', '刘洋', '陈静', '杨帆', '赵敏', '黄志强', '周婷', '吴桂兰']

/**
 * Wraps around, so any whole index from 0 works: with eight streets, index 9 gives the second. A
 * fraction or an empty list would give undefined.
 */
const pick = <T>(list: T[], index: number) => list[index % list.length]!

/** Makes the classes below the root of a tree, and hands over every name with its class. */
function plant(act: Act, controller: string, tree: Tree, add: (name: string, classId: string) => void): void {
  // All classes of one level are added first and then read back in one query, since their ids are
  // needed for the names and for the level below.
  const grow = (parentId: string, branch: Tree) => {
    for (const className of Object.keys(branch))
      act(`${controller}/AddNode`, { targetNodeClassId: parentId, className })
    const nodes = act<{ classId: string; className: string }[]>(`${controller}/SubNodeQuery`, {
      targetNodeClassId: parentId,
    })
    for (const { classId, className } of nodes) {
      // Looked up by the name that came back, so the parent must not already hold classes that are
      // missing from the branch: there would be nothing to descend into.
      const below = branch[className]!
      if (Array.isArray(below)) for (const name of below) add(name, classId)
      else grow(classId, below)
    }
  }
  grow(act<{ classId: string }>(`${controller}/RootQuery`).classId, tree)
}

/** Some 60 customers and 15 suppliers, with everything that a shop notes down about them. */
export function partners(act: Act): void {
  for (const [gradeName, precent, pfPrecent] of [
    ['金卡会员', 90, 95],
    ['银卡会员', 95, 98],
  ])
    act('CustomGrade/Save', { gradeName, precent, pfPrecent, status: 0 })
  for (const label of ['重点客户', '每周拜访', '新客户'])
    act('Dictionary/Save', { dictCode: 'Custom_Lable', itemText: label, itemValue: label })
  // Read after the saves above, so that the new entries are in the lists.
  const grades = act<{ gradeId: string }[]>('CustomGrade/List')
  const labels = act<{ dictId: string }[]>('Dictionary/List', { dictCode: 'Custom_Lable' })

  const { list: people } = act<{ list: { userId: string; userType: number }[] }>('User/PageQuery')
  // Undefined when there is no user of type 2; customers then get no seller.
  const seller = people.find(({ userType }) => userType === 2)?.userId

  // Runs on through both trees: the 57 customers take 1 to 57 and the suppliers 58 to 72, so the
  // two groups do not share a phone number.
  let count = 0
  const contact = (index: number) => ({
    phone: `13${500_000_000 + ((index * 7_654_321) % 400_000_000)}`,
    address: `江湾镇${pick(streets, index)}${((index * 37) % 180) + 1}号`,
  })

  plant(act, 'CustomClass', customs, (customName, classId) => {
    // Counts from 1, so no partner has number 0, which would satisfy all the remainder tests at
    // once.
    const index = ++count
    // Number 1 gets 13507654321 and 江湾大道38号. The sum stays between 500,000,000 and 899,999,999,
    // which keeps the phone at eleven digits, and the step shares no factor with the modulus, so
    // numbers do not repeat here.
    const { phone, address } = contact(index)
    // A remainder of 0 picks the value after the colon. Number 4 opens with 100 + 4 * 12.5 = 150
    // owed and a repayment date; number 8 opens with 200 and a limit of 5000. Payment terms fall
    // on multiples of 4, so those customers have an opening debt too. Grade and label are picked
    // with index / 5 and index / 3, which are whole numbers just where the test lets them through.
    const customId = act<string>('Custom/Save', {
      customName,
      classId,
      phone: index % 9 ? phone : '',
      address,
      loti: (121.46 + ((index * 31) % 100) / 2000).toFixed(5),
      lati: (31.28 + ((index * 17) % 100) / 2000).toFixed(5),
      remark: index % 11 ? '' : '下午三点后送货，到店前先打电话',
      initAmt: index % 4 ? 0 : 100 + index * 12.5,
      prepaidAmt: index % 13 ? 0 : 500,
      gradeId: index % 5 ? null : pick(grades, index / 5).gradeId,
      labelId: index % 3 ? null : pick(labels, index / 3).dictId,
      // A third of them are the seller's own, some more are shared with her; the rest the main account keeps to itself.
      belongUserId: index % 3 === 1 ? seller : '',
      branchShareFlag: index % 5 ? 0 : 1,
      ...(index % 8 === 0 && { accPeriodType: 0, maxArrears: 5000 }),
      ...(index % 8 === 4 && { accPeriodType: 1, repaymentDate: '2023-01-25' }),
    })
    const addresses = index % 6 ? 1 : 3
    // Place 0 is the customer's own address and the default one. The further two borrow the
    // addresses of the next numbers, and phones from 50 and 100 further on.
    for (let place = 0; place < addresses; place++)
      act('CustomAddress/Save', {
        customId,
        recName: pick(contacts, index + place),
        recPhone: contact(index + place * 50).phone,
        recAddress: place ? contact(index + place).address : address,
        isDefault: place ? 0 : 1,
        remark: place ? '仓库后门卸货' : '',
      })
    // Numbers 25 and 50 are changed to status 1, after their addresses have been saved.
    if (index % 25 === 0) act('Custom/Update', { customId, status: 1 })
  })

  plant(act, 'SupplierClass', suppliers, (supplierName, classId) => {
    const index = ++count
    // Number 60 opens with 800 + 600 = 1400; numbers that 3 does not divide open with 0.
    act('Supplier/Save', {
      supplierName,
      classId,
      ...contact(index),
      initAmt: index % 3 ? 0 : 800 + index * 10,
    })
  })
}
