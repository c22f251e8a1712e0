/*
 * Turns a compact text sheet into the list of goods that goodsChapter saves. Each shelf gives its
 * class path, drawing and shelf life to all its lines; readSheet splits a line into columns, lets
 * variants expand the braces into separate goods with scaled prices, and builds units and
 * specifications. Nothing is cached: every call parses the text again and makes new random
 * specification ids, so results of two calls must not be mixed.
 */
import { randomUUID } from 'node:crypto'

/**
 * The price sheet of the sample company, a shelf at a time. A line names one or several goods ("{原味,番茄味}" stands for
 * one of each), their units with the number of pieces, retail and purchase price of one piece, and the specifications
 * of goods that come in several. Where the variants are sizes, the prices are those of the first.
 */
interface Shelf {
  /** Class and subclass. */
  path: [string, string]
  /** What its goods are drawn as. */
  shape: string
  /** Days that a batch keeps. */
  days?: number
  /**
   * Goods with this flag get a usual stock of 8 in goodsChapter, and one serial number is made for
   * each piece of opening stock.
   */
  serial?: boolean
  /**
   * One product line per row, columns parted by "|": names, units, the two prices and, if needed,
   * specifications. Outer white space is trimmed, but a blank row in the middle would make
   * readSheet throw, because an empty unit does not match its pattern.
   */
  goods: string
}

/**
 * Order matters: goodsChapter walks the list in reverse and uses the position as seed for stock
 * levels, serial numbers and default colours, so a new row shifts these for the goods above it.
 * Names and paths matter too, since other chapters find goods and classes by them. Two shelves may
 * share a path when their goods differ in something else, as the two for 手机配件 do in serial.
 */
const shelves: Shelf[] = [
  {
    path: ['饮料冲调', '饮用水'],
    shape: 'bottle',
    days: 540,
    goods: `
      清岚饮用天然水 {350ml,550ml} | 瓶 箱24 | 2 0.9
      清岚饮用天然水 {1.5L,4.5L} | 瓶 箱6 | 5 2.6
      溪口矿泉水 {380ml,500ml} | 瓶 箱24 | 3 1.4
      青柚无糖气泡水 480ml {白桃味,青柠味,荔枝味} | 瓶 箱15 | 4.5 2.55`,
  },
  {
    path: ['饮料冲调', '茶饮果汁'],
    shape: 'carton',
    days: 270,
    goods: `
      山间冷泡茶 500ml {乌龙,茉莉,绿茶} | 瓶 箱15 | 4 2.4
      果园日记100%果汁 1L {橙汁,苹果汁,葡萄汁,桃汁} | 盒 箱12 | 13.8 8.6
      果园日记果汁饮料 250ml {橙汁,苹果汁} | 盒 箱24 | 3.5 1.9
      午后柠檬红茶 {500ml,1L} | 瓶 箱12 | 4.5 2.6
      老城酸梅汤 {360ml,1.25L} | 瓶 箱12 | 6 3.5`,
  },
  {
    path: ['饮料冲调', '牛奶乳饮'],
    shape: 'carton',
    days: 180,
    goods: `
      晨牧高原牧场全脂纯牛奶 250ml | 盒 箱24 | 3.5 2.1
      晨牧高原牧场低脂纯牛奶 250ml | 盒 箱24 | 3.8 2.3
      晨牧高原牧场风味酸奶 205g {原味,草莓味,蓝莓味} | 盒 箱12 | 5.5 3.6
      小满早餐奶 250ml {麦香味,核桃味} | 盒 箱24 | 3.2 1.95
      小满儿童成长牛奶 190ml | 盒 箱16 | 4 2.7`,
  },
  {
    path: ['饮料冲调', '咖啡冲饮'],
    shape: 'jar',
    days: 540,
    goods: `
      街角速溶咖啡 {原味,拿铁,摩卡} 30条 | 盒 箱12 | 46 29
      街角冷萃咖啡液 {10颗,24颗} | 盒 箱12 | 58 37
      禾谷燕麦片 {即食,原味,水果} 800g | 袋 箱12 | 22.8 14.2
      禾谷黑芝麻糊 {600g,1kg} | 袋 箱12 | 26.5 16
      蜂语百花蜂蜜 500g | 瓶 箱12 | 39.9 24`,
  },
  {
    path: ['粮油米面', '米面杂粮'],
    shape: 'bag',
    days: 365,
    goods: `
      稻田湾长粒香米 {5kg,10kg} | 袋 | 42 31
      稻田湾五常风味稻米 5kg | 袋 | 68 50
      麦浪中筋小麦粉 {2.5kg,5kg} | 袋 | 24 17.5
      禾谷小米 {1kg,2.5kg} | 袋 箱10 | 15.8 10.2
      禾谷{红豆,绿豆,黑豆,薏米} 500g | 袋 箱20 | 9.9 6
      手工挂面 {细圆,宽面,荞麦} 1kg | 把 箱12 | 8.5 5.4`,
  },
  {
    path: ['粮油米面', '食用油'],
    shape: 'bottle',
    days: 540,
    goods: `
      金田压榨花生油 {1.8L,5L} | 桶 箱4 | 89 68
      金田菜籽油 {1.8L,5L} | 桶 箱4 | 66 49
      金田葵花籽油 5L | 桶 箱4 | 79 60
      山崖亚麻籽油 500ml | 瓶 箱12 | 45 28`,
  },
  {
    path: ['粮油米面', '调味酱料'],
    shape: 'sauce',
    days: 720,
    goods: `
      老窖坊酱油 500ml {生抽,老抽,味极鲜} | 瓶 箱12 | 9.8 6.2
      老窖坊{陈醋,米醋,香醋} 500ml | 瓶 箱12 | 7.5 4.4
      老窖坊料酒 500ml | 瓶 箱12 | 6.5 3.8
      灶台边{香辣酱,豆瓣酱,蒜蓉酱} 230g | 瓶 箱24 | 12.5 7.8
      海盐 400g | 袋 箱50 | 3 1.6
      鸡精 200g | 袋 箱40 | 8.9 5.5
      白砂糖 {500g,1kg} | 袋 箱20 | 6.8 4.6`,
  },
  {
    path: ['休闲食品', '膨化饼干'],
    shape: 'pouch',
    days: 270,
    goods: `
      山城薯片 70g {原味,番茄味,黄瓜味,烧烤味} | 袋 箱22 | 7.5 4.6
      米粒脆雪饼 {84g,258g} | 袋 箱20 | 9.9 6.1
      小麦圈苏打饼干 {咸味,葱香,奶盐} 400g | 盒 箱12 | 12.9 8
      巧可夹心饼干 {巧克力味,草莓味,香草味} 150g | 盒 箱24 | 6.9 4.2
      手撕面包 {原味,椰香} 380g | 袋 箱8 | 16.8 11`,
  },
  {
    path: ['休闲食品', '糖果坚果'],
    shape: 'pouch',
    days: 300,
    goods: `
      {夏威夷果,巴旦木,腰果,碧根果} 200g | 袋 箱20 | 32.8 21
      每日坚果 750g | 袋 箱10 | 68 46
      云朵棉花糖 100g | 袋 箱24 | 8.5 5
      巧可黑巧克力 {72%,85%} 100g | 盒 箱12 | 25 15.6
      陈皮话梅 150g | 罐 箱24 | 13.5 8.2
      麦芽棒棒糖 {12支,50支} | 袋 箱20 | 12 7`,
  },
  {
    path: ['休闲食品', '方便速食'],
    shape: 'cup',
    days: 180,
    goods: `
      面馆时光桶面 {红烧牛肉,老坛酸菜,香菇鸡肉,番茄鸡蛋} | 桶 箱12 | 5.5 3.6
      面馆时光五连包 {红烧牛肉,老坛酸菜} | 袋 箱6 | 14.9 10
      自热小火锅 {麻辣,番茄} 400g | 盒 箱12 | 22.8 14.5
      即食鸡胸肉 100g {原味,黑椒} | 袋 箱40 | 8.8 5.6
      榨菜丝 80g | 袋 箱100 | 2 1.1`,
  },
  {
    path: ['酒水', '白酒啤酒'],
    shape: 'bottle',
    goods: `
      江湾老窖 {42度,52度} 500ml | 瓶 箱6 | 128 86
      江湾小烧 125ml | 瓶 箱24 | 18 11
      麦岸啤酒 330ml | 罐 箱24 | 5 3.1
      麦岸白啤 {500ml,1L} | 罐 箱12 | 9.9 6.4`,
  },
  {
    path: ['酒水', '葡萄酒黄酒'],
    shape: 'wine',
    goods: `
      南坡干红葡萄酒 750ml | 瓶 箱6 | 98 56
      南坡起泡酒 750ml {白,桃红} | 瓶 箱6 | 79 45
      水乡花雕黄酒 {三年陈,五年陈} 500ml | 瓶 箱12 | 36 22`,
  },
  {
    path: ['日化用品', '洗护清洁'],
    shape: 'pump',
    days: 1095,
    goods: `
      净屿洗洁精 {500g,1.5kg} | 瓶 箱12 | 12.9 7.6
      净屿洗衣液 {1kg,2kg,3kg} | 瓶 箱6 | 29.9 18.5
      净屿洗衣液补充装 500g | 袋 箱20 | 8.9 5.2
      净屿{洁厕液,油污净,玻璃水} 500g | 瓶 箱20 | 11.8 6.6
      花间洗发水 400ml {柔顺,去屑,控油} | 瓶 箱12 | 39.9 23.5
      花间沐浴露 {500ml,1L} | 瓶 箱12 | 32.8 19
      花间洗手液 {300ml,500ml} | 瓶 箱12 | 13.8 8`,
  },
  {
    path: ['日化用品', '口腔护理'],
    shape: 'tube',
    days: 1095,
    goods: `
      白桦牙膏 120g {薄荷,绿茶,海盐} | 支 盒6 箱72 | 12.8 7.2
      白桦儿童牙膏 60g | 支 盒6 箱72 | 15.8 9.3
      白桦软毛牙刷 | 支 盒12 箱144 | 6.9 3.1
      白桦漱口水 500ml | 瓶 箱12 | 26.8 15.5`,
  },
  {
    path: ['日化用品', '纸品家清'],
    shape: 'bag',
    goods: `
      柔棉抽纸 {100抽,130抽} | 包 提6 箱24 | 4.5 2.7
      柔棉卷纸 140g | 卷 提10 箱60 | 2.9 1.75
      柔棉湿巾 80片 | 包 箱24 | 9.9 5.6
      厨房用纸 2卷装 | 提 箱12 | 12.8 7.9
      垃圾袋 {45×50cm,60×80cm} | 卷 箱50 | 8.9 4.5
      保鲜膜 30cm×20m | 盒 箱36 | 11.8 6.4`,
  },
  {
    path: ['家居百货', '厨具餐具'],
    shape: 'pot',
    goods: `
      不粘炒锅 {28cm,30cm,32cm} | 口 | 139 82
      不锈钢汤锅 {20cm,24cm} | 口 | 99 58
      青花饭碗 4.5寸 | 只 盒10 | 9.9 4.8
      竹木砧板 {小号,大号} | 块 | 45 24
      不锈钢菜刀 | 把 | 68 37
      家用剪刀 | 把 盒12 | 15 7.2
      密封保鲜盒 {550ml,1L,1.8L} | 个 箱24 | 16.8 8.8`,
  },
  {
    path: ['家居百货', '收纳清洁'],
    shape: 'carton',
    goods: `
      塑料收纳箱 {20L,45L,66L} | 个 | 49 27
      衣架 10支装 | 包 箱20 | 19.9 10.5
      平板拖把 | 把 | 59 32
      拖把替换布 2片装 | 包 箱30 | 19.8 9.9
      百洁布 5片装 | 包 箱60 | 8.8 3.9
      橡胶手套 {中号,大号} | 双 箱60 | 9.9 4.6
      保温杯 500ml {白色,墨绿,藏青} | 只 箱24 | 89 47`,
  },
  {
    path: ['文具玩具', '学生文具'],
    shape: 'tube',
    goods: `
      中性笔 0.5mm {黑色,蓝色,红色} | 支 盒12 箱576 | 2 0.75
      铅笔 {HB,2B} | 支 盒12 | 1.5 0.55
      作业本 {田字格,拼音,数学,英语} | 本 包10 | 2 0.9
      A4复印纸 70g | 包 箱8 | 25 18
      文件夹 A4 | 个 盒12 | 6.5 3
      固体胶 21g | 支 盒24 | 4.5 1.8
      水彩笔 {12色,24色,36色} | 盒 | 18 9.5`,
  },
  {
    path: ['文具玩具', '玩具礼品'],
    shape: 'gift',
    goods: `
      积木拼装 {消防车,城堡,太空站} | 盒 | 79 43
      毛绒小熊 {30cm,50cm} | 只 | 59 28
      遥控越野车 | 辆 | 129 74
      拼图 {100片,300片,500片} | 盒 | 19 8
      气球 100只装 | 包 箱40 | 15 6.5
      礼品袋 {小号,中号,大号} | 个 包12 | 5 1.8`,
  },
  {
    path: ['五金电工', '照明电工'],
    shape: 'bulb',
    goods: `
      LED灯泡 {5W,9W,12W} | 只 箱50 | 12 5.8
      插线板 {3位,6位} 1.8米 | 个 箱20 | 49 27
      五号电池 | 节 卡4 盒40 | 3 1.2
      七号电池 | 节 卡4 盒40 | 3 1.2
      电工胶布 | 卷 盒10 | 4 1.5
      BV铜芯电线 {1.5平方,2.5平方,4平方} | 米 卷100 | 3.2 2.1`,
  },
  {
    path: ['五金电工', '工具耗材'],
    shape: 'tool',
    goods: `
      {十字,一字}螺丝刀 | 把 盒12 | 12 5.6
      活动扳手 {8寸,10寸} | 把 | 35 19
      羊角锤 | 把 | 39 21
      卷尺 {3米,5米} | 把 盒12 | 15 6.8
      自攻螺丝 {3×16,4×25} | 盒 箱40 | 9.5 4.2
      生料带 | 卷 盒50 | 2 0.6
      玻璃胶 300ml {透明,白色} | 支 箱24 | 16 8.4`,
  },
  {
    path: ['家电数码', '小家电'],
    shape: 'device',
    serial: true,
    goods: `
      晴川电饭煲 {3L,5L} | 台 | 299 205
      晴川电热水壶 1.7L | 台 | 99 61
      晴川空气炸锅 5L | 台 | 359 238
      晴川落地扇 | 台 | 199 132
      晴川吹风机 | 台 | 129 76
      晴川扫地机器人 | 台 | 1699 1180`,
  },
  {
    path: ['家电数码', '手机配件'],
    shape: 'phone',
    serial: true,
    goods: `
      远山智能手机 {128GB,256GB} | 台 | 1999 1650
      远山平板电脑 11寸 | 台 | 1599 1270
      远山蓝牙耳机 | 副 | 199 112
      远山智能手表 | 只 | 599 388`,
  },
  {
    path: ['家电数码', '手机配件'],
    shape: 'phone',
    goods: `
      数据线 1米 | 条 | 29 9.5 | 接口:Type-C,扁口,圆口;颜色:白色,黑色
      液态硅胶手机壳 | 个 | 39 12 | 颜色:黑色,白色,蓝色,粉色,绿色;机型:标准版,大屏版,青春版
      钢化膜 | 张 盒10 | 25 4.5
      充电器 {20W,67W} | 个 箱50 | 59 28`,
  },
  {
    path: ['母婴宠物', '母婴用品'],
    shape: 'pouch',
    days: 1095,
    goods: `
      云朵婴儿纸尿裤 {S,M,L,XL} | 包 箱4 | 89 58
      云朵拉拉裤 {L,XL,XXL} | 包 箱4 | 95 62
      云朵婴儿湿巾 {20片,80片} | 包 箱24 | 12.9 7.4
      婴儿洗衣皂 120g | 块 箱48 | 6.8 3.4
      宽口奶瓶 {160ml,240ml} | 只 | 59 31
      儿童水杯 {粉色,蓝色,黄色} | 只 | 45 22`,
  },
  {
    path: ['母婴宠物', '宠物用品'],
    shape: 'bag',
    days: 540,
    goods: `
      阿黄全价犬粮 {1.5kg,10kg} | 袋 | 69 44
      咪呜全价猫粮 {1.5kg,7.5kg} | 袋 | 79 51
      咪呜猫条 {鸡肉,三文鱼,金枪鱼} | 盒 箱24 | 18 9.6
      豆腐猫砂 6L | 袋 箱4 | 22.8 13.5
      宠物牵引绳 {小号,中号,大号} | 条 | 29 12`,
  },
  {
    path: ['冷冻生鲜', '速冻食品'],
    shape: 'pouch',
    days: 365,
    goods: `
      手工水饺 500g {猪肉白菜,韭菜鸡蛋,香菇三鲜} | 袋 箱12 | 16.8 10.8
      汤圆 400g {黑芝麻,花生} | 袋 箱16 | 12.8 7.9
      手抓饼 900g | 袋 箱10 | 15.9 9.8
      鲜肉馄饨 {300g,600g} | 袋 箱16 | 13.8 8.6
      牧野雪糕 70g {牛奶,红豆,绿豆,巧克力} | 支 箱40 | 4 2.2`,
  },
  {
    path: ['服装鞋帽', '男装女装'],
    shape: 'shirt',
    goods: `
      纯棉圆领T恤 | 件 | 59 26 | 颜色:白色,黑色,灰色,蓝色;尺码:S,M,L,XL,XXL
      连帽卫衣 | 件 | 139 68 | 颜色:黑色,灰色,绿色;尺码:M,L,XL,XXL
      防晒外套 | 件 | 169 82 | 颜色:白色,粉色,蓝色;尺码:S,M,L,XL
      法兰绒衬衫 | 件 | 129 61 | 颜色:红色,绿色;尺码:M,L,XL
      儿童家居服 | 套 | 89 42 | 颜色:黄色,粉色,蓝色;身高:100,110,120,130,140
      工作服 | 套 | 158 79 | 季节:夏装,冬装;袖长:短袖,长袖;颜色:蓝色,灰色,橙色,绿色,黑色;尺码:S,M,L,XL,XXL`,
  },
  {
    path: ['服装鞋帽', '鞋袜配饰'],
    shape: 'shoe',
    goods: `
      透气运动鞋 | 双 | 199 98 | 颜色:白色,黑色;尺码:36,37,38,39,40,41,42,43
      居家拖鞋 | 双 | 25 9.8 | 颜色:灰色,粉色,蓝色;尺码:36-37,38-39,40-41,42-43
      中筒棉袜 | 双 | 12 4.2 | 颜色:白色,黑色,灰色;尺码:均码,加大
      棒球帽 | 顶 | 39 15 | 颜色:黑色,白色,红色,蓝色`,
  },
]

/** Specifications kept ready for new goods. */
export const presets: Record<string, string> = {
  颜色: '白色,黑色,灰色,红色,橙色,黄色,绿色,蓝色,粉色',
  尺码: 'S,M,L,XL,XXL',
  鞋码: '35,36,37,38,39,40,41,42,43,44',
  口味: '原味,番茄味,烧烤味,香辣味',
  容量: '250ml,500ml,1L',
  款式: '男款,女款,儿童款',
}

/**
 * One product as it will be saved. Variants in braces have become goods of their own by now, while
 * specifications stay together in one product with several SKUs.
 */
export interface Goods {
  name: string
  path: string[]
  shape: string
  /**
   * Zero when the shelf names no shelf life; goodsChapter then switches expiry off and sends no
   * batches.
   */
  days: number
  serial: boolean
  /**
   * The ratio is the number of pieces in the unit. The first unit in the sheet has no number and
   * so gets 1; goodsChapter multiplies the piece prices by the ratio for the larger ones.
   */
  units: { unitName: string; ratio: number }[]
  /**
   * Price of a single piece, already scaled for the variant and rounded.
   */
  sale: number
  buy: number
  /**
   * Empty for goods with a single SKU. Otherwise goodsChapter makes a SKU for every combination,
   * which grows quickly: 工作服 has 2 × 2 × 5 × 5 values and so 100 SKUs.
   */
  specs: {
    specId: string
    specName: string
    /**
     * Each value repeats the specId because goodsChapter flattens the values of all specifications
     * into one list, where nothing else would tell them apart.
     */
    values: { specId: string; specValId: string; specValName: string }[]
  }[]
}

export const readSheet = (): Goods[] =>
  shelves.flatMap(({ path, shape, days = 0, serial = false, goods }) =>
    goods
      .trim()
      .split('\n')
      .flatMap(line => {
        // "卷尺 {3米,5米} | 把 盒12 | 15 6.8" gives three columns; the default leaves specs empty, which
        // later yields an empty list rather than one nameless specification.
        const [names = '', units = '', prices = '', specs = ''] = line.split('|').map(part => part.trim())
        const [sale = 0, buy = 0] = prices.split(' ').map(Number)
        // Everything below runs once per variant, so each one gets its own unit objects and its
        // own specification ids.
        return variants(names).map(({ name, size }) => ({
          name,
          path,
          shape,
          days,
          serial,
          units: units.split(' ').map(unit => {
            // Letters first, then optional digits: "箱24" becomes 箱 with 24, and "瓶" leaves an
            // empty string, which Number turns into 0 and the fallback into 1. A unit that starts
            // with a digit does not match, and destructuring the null throws.
            const [, unitName = '', ratio] = /^(\D+)(\d*)$/.exec(unit)!
            return { unitName, ratio: Number(ratio) || 1 }
          }),
          sale: tidy(sale * size),
          buy: tidy(buy * size),
          specs: specs ? specs.split(';').map(specFrom) : [],
        }))
      }),
  )

/** The goods that a name with braces stands for, and how much dearer each is than the first. */
function variants(names: string): { name: string; size: number }[] {
  // The match is greedy and runs from the first brace to the last, so a name may hold only one
  // group.
  const choice = /\{(.+)\}/.exec(names)
  if (!choice) return [{ name: names, size: 1 }]
  const values = choice[1]!.split(',')
  // The first value sets the measure. If it has no leading number, as with HB or S, this is 0 and
  // all variants keep the same price.
  const first = amount(values[0]!)
  // Prices grow more slowly than contents. For {1.5L,4.5L} at 5 and 2.6, three times the volume
  // gives 3 ** 0.75, about 2.28, so the larger bottle sells at 11.4, rounded to 11.5, and costs
  // 5.9. A list that begins with a number needs numbers throughout, because a value without one
  // would come to a price of 0.
  return values.map(value => ({
    name: names.replace(choice[0], value),
    size: first ? (amount(value) / first) ** 0.75 : 1,
  }))
}

/** "1.5L" is 1500, "原味" nothing. */
const amount = (value: string) => (parseFloat(value) || 0) * (/\d(L|kg)$/.test(value) ? 1000 : 1)

/**
 * Below 10 to the nearest tenth, from 10 on to the nearest half. This also touches the first
 * variant and goods without variants: a listed 0.75 becomes 0.8, and 13.8 becomes 14.
 */
const tidy = (price: number) => (price < 10 ? Math.round(price * 10) / 10 : Math.round(price * 2) / 2)

/**
 * Reads "颜色:白色,黑色" as a name and its values. The separators are the plain ASCII colon and comma;
 * with a full-width colon the whole text would become the name, with one empty value.
 */
function specFrom(text: string): Goods['specs'][number] {
  const [specName = '', values = ''] = text.split(':')
  // Made once before the values, so that all of them carry the id of their specification.
  const specId = randomUUID()
  return {
    specId,
    specName,
    values: values.split(',').map(specValName => ({ specId, specValId: randomUUID(), specValName })),
  }
}
