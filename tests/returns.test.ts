/*
 * Follows goods that customers bring back, as a plain return and as an exchange, and checks stock,
 * debt and cash after each step. shopkeeper() opens the app as the owner and offers small queries
 * to the same service, all for one customer and the default account. Both tests keep the figures
 * from the start, act on the screen, and end by making the document void, which must restore those
 * figures. Direct calls to the service play the other people who sell or take back the same phone
 * meanwhile.
 */
import { expect, test } from 'vitest'
import { ask } from './app'
import { aUser } from './user'

interface List<Row> {
  list: Row[]
}
interface Goods {
  productId: string
  skuId: string
  unitId: string
}
interface Serial {
  serialId: string
  serialNo: string
}

const phone = '远山智能手机 128GB'
const customer = '江湾妈妈群'

/** The owner, and every figure that a return or an exchange with this customer touches. */
async function shopkeeper() {
  const user = await aUser()
  const main = await ask(user.service)
  // Hands out the first hit only, so a search key has to be narrow enough to put the wanted row
  // first.
  const find = async <Row>(action: string, body: object) => (await main<List<Row>>(action, body)).list[0]!
  const custom = () =>
    find<{ customId: string; totalAmt: number }>('Custom/PageQuery', { searchKey: customer })
  const account = () => find<{ accountId: string; currentAmt: number }>('Account/PageQuery', { isDefault: 1 })
  const goods = (searchKey: string) => find<Goods>('Product/PageQuerySKU', { searchKey })
  const stock = async (searchKey: string) =>
    (await find<{ realCount: number }>('Stock/PageQuery', { searchKey })).realCount
  // Both are fetched afresh at each call; customId and accountId are read once, since they stay
  // the same.
  const money = async () => ({ owes: (await custom()).totalAmt, cash: (await account()).currentAmt })
  const { customId } = await custom()
  const { accountId } = await account()
  return { user, main, goods, stock, money, customId, accountId }
}

test('a sold phone comes back by its number, whichever warehouse sold it, waits for its way in, and is sold again', async () => {
  const { user, main, goods, stock, money, customId, accountId } = await shopkeeper()
  const { productId, skuId, unitId } = await goods(phone)
  const warehouses = (await main<List<{ warehouseId: string; warehouseName: string }>>('Warehouse/PageQuery'))
    .list
  const [near, far] = ['江湾一号仓', '门店后仓'].map(
    name => warehouses.find(({ warehouseName }) => warehouseName === name)!.warehouseId,
  ) as [string, string]
  const serials = (warehouseId: string) =>
    main<Serial[]>('SerialNo/SeriList', { status: 1, skuId, warehouseId })
  // Two phones from the same warehouse: one gets sold, and the other must not be offered for
  // return later.
  const [sold, unsold] = await serials(far)
  const line = { productId, skuId, productUnitId: unitId, serialIdArray: [sold!.serialId] }
  // Sells the same phone each time, by its serial number. It works only from the warehouse where
  // the phone is at that moment: first far, then near after the return.
  const sell = (warehouseId: string) =>
    main<string>('Sale/Save', {
      customId,
      accountId,
      warehouseId,
      outStatus: 1,
      sysSaleDetailList: [{ ...line, saleCount: 1, salePrice: 1999 }],
    })
  await sell(far)
  // Taken after the sale, so the void at the end leads back to a phone that is sold, and not to
  // one in stock.
  const before = { phones: await stock(phone), ...(await money()) }

  await user.opens('应用', '销售退货')
  await user.taps('新增')
  await user.taps('选择商品')
  // The customer comes first, because the choice of numbers depends on what was sold to him.
  await user.sees('请选择客户')
  await user.looksUp('客户', customer)
  await user.chooses('退货类型', '零售')
  await user.taps('选择商品')
  await user.picks(phone)
  await user.taps('已选')
  await user.at(phone).taps(/^[选录]?SN/)
  await user.sees(sold!.serialNo)
  // Checked after the sold number has appeared, when the list is loaded; earlier, the absence
  // would prove nothing.
  await user.noLongerSees(unsold!.serialNo)
  await user.taps(sold!.serialNo)
  await user.taps('选好了')
  await user.taps('结算')
  expect(await user.counts('应退')).toBe(1999)

  // A slip of the finger, then somebody else who takes the same phone back.
  await user.types('实退', 10000)
  await user.taps('保存')
  await user.answers('实退金额大于应退金额', '修改')
  await user.types('实退', 1000)
  // Made while the form is still open. The phone counts as returned from now on, so saving the
  // form must fail until this return is taken back.
  const returnIds = await main<string>('SaleReturn/Save', {
    customId,
    accountId,
    warehouseId: near,
    inStatus: 1,
    sysSaleReturnDetailList: [{ ...line, returnCount: 1, returnPrice: 1999, returnAmt: 1999 }],
  })
  await user.taps('保存')
  await user.sees(`序列号${sold!.serialNo}未售出，不可退回`)
  await main('SaleReturn/WriteBack', { returnIds })
  await user.saves('保存')
  // Of 1999 due to him he gets 1000 in cash, and the other 999 come off his debt. The phone itself
  // is not counted before it is stocked in.
  expect({ phones: await stock(phone), ...(await money()) }).toEqual({
    phones: before.phones,
    owes: before.owes - 999,
    cash: before.cash - 1000,
  })

  await user.at(customer).sees('待入库', '999.00')
  await user.taps(customer)
  await user.taps('入库')
  await user.sees('已入库', `SN：${sold!.serialNo}`)
  expect(await stock(phone)).toBe(before.phones + 1)
  // It was sold from 门店后仓 and now lies in 江湾一号仓, with the same serialId as before.
  expect(await serials(near)).toContainEqual(sold)

  // A later sale of the same phone blocks the void of the return until it is taken back itself.
  const saleIds = await sell(near)
  const makeVoid = async () => {
    await user.taps('作废')
    await user.confirms('作废')
  }
  await makeVoid()
  await user.sees(`作废失败！序列号${sold!.serialNo}已有后续单据，不可作废`)
  await main('Sale/WriteBack', { saleIds })
  await makeVoid()
  await user.sees('已作废')
  expect({ phones: await stock(phone), ...(await money()) }).toEqual(before)
})

test('a shirt is exchanged for a larger one and a belt: he pays the difference, and is paid when it goes the other way', async () => {
  const { user, main, stock, money } = await shopkeeper()
  const { classId } = await main<{ classId: string }>('ProductClass/RootQuery')
  const { unitId } = (await main<List<{ unitId: string }>>('Unit/PageQuery')).list[0]!
  const [place] = (await main<List<{ warehouseId: string }>>('Warehouse/PageQuery')).list
  // A new product with a known price and five pieces in stock, so the sums below rest on 59 for a
  // belt.
  await main('Product/Save', {
    productName: '牛皮腰带',
    productCode: 'YD1',
    classId,
    unitList: [{ unitId, isMain: 1, ratio: 1, pfPrice: 45.5, salePrice: 59 }],
    skuList: [{ skuId: 'belt', upStatus: 1 }],
    initStockList: [{ skuId: 'belt', ...place, initStock: 5, initPrice: 20 }],
  })
  // The sales totals are spread in beside stock and money, so moved() and the void checks cover
  // them without naming each one.
  const figures = async () => ({
    m: await stock('法兰绒衬衫 红色 M'),
    xl: await stock('法兰绒衬衫 红色 XL'),
    belts: await stock('牛皮腰带'),
    ...(await money()),
    ...(await main<Record<string, number>>('ReportForSale/PageQueryForProductTotal')),
  })
  const before = await figures()
  // What has changed since the snapshot, figure by figure. Rounding to cents removes the
  // remainders of binary subtraction, which would upset the exact comparison.
  const moved = async () =>
    Object.fromEntries(
      Object.entries(await figures()).map(([name, value]) => [
        name,
        Math.round((value - before[name as keyof typeof before]) * 100) / 100,
      ]),
    )

  await user.opens('应用', '换售')
  await user.taps('新增')
  await user.looksUp('客户', customer)
  await user.chooses('销售类型', '零售')
  await user.taps('+选商品')
  await user.picks('法兰绒衬衫', { '红色;XL': 1 })
  await user.picks('牛皮腰带')
  await user.taps('已选')
  await user.taps('结算')
  // An exchange needs goods in both directions: with nothing coming back, saving is refused.
  await user.taps('保存并出库')
  await user.sees('请选择退回商品')
  await user.taps('+选退品')
  await user.picks('法兰绒衬衫', { '红色;M': 1 })
  await user.taps('选好了')
  // As a member he pays 95 % of 59 for the belt, and nothing for the other shirt.
  expect(await user.counts('应收')).toBe(56.05)
  // 50 of the 56.05 due leave a debt of 6.05, as the check after saving expects.
  await user.types('实收', 50)
  // It was the shirt of a friend: what comes back is chosen anew, and what he has paid stays.
  await user.taps(/^法兰绒衬衫\/.+:1件$/)
  await user.taps('减少')
  await user.goesBack()
  await user.taps('+选退品')
  await user.picks('法兰绒衬衫', { '红色;M': 1 })
  await user.taps('选好了')
  await user.saves('保存并出库')
  // The shirts cancel out at 122.55 each, and the belt adds 59 × 0.95 = 56.05, which makes 178.60
  // sold against 122.55 returned.
  const sold = { saleAmt: 178.6, returnAmt: 122.55, saleCount: 2, returnCount: 1 }
  expect(await moved()).toEqual({ m: 1, xl: -1, belts: -1, owes: 6.05, cash: 50, ...sold })

  // Begins and ends in the list. 已作废 is awaited before the figures are read, because they would
  // otherwise be read too early.
  const makeVoid = async () => {
    await user.taps(customer)
    await user.taps('作废')
    await user.confirms('作废')
    await user.sees('已作废')
    expect(await figures()).toEqual(before)
    await user.goesBack()
  }
  await makeVoid()

  // He changes his mind: both shirts come back, and he keeps a belt.
  await user.taps('新增')
  await user.looksUp('客户', customer)
  await user.chooses('销售类型', '零售')
  await user.taps('+选退品')
  await user.picks('法兰绒衬衫', { '红色;M': 1 })
  await user.taps('选好了')
  await user.taps('+选商品')
  await user.picks('牛皮腰带', 3)
  await user.taps('已选')
  await user.taps('结算')
  // Typed while three belts still make him the one who pays. Cutting them to one turns the balance
  // round, and this amount must not become money paid out to him.
  await user.types('实收', 48)
  await user.taps(/^牛皮腰带:3/)
  await user.taps('牛皮腰带')
  await user.types('填出售量', 1)
  await user.confirms()
  await user.taps('结算')
  // The label itself has changed from 应收 to 应退. The field beside it starts afresh, and saving
  // insists on an amount.
  expect(await user.counts('应退')).toBe(72.95)
  expect(await user.reads('实退')).toBe('')
  await user.taps('保存')
  await user.sees('请输入实退金额')
  await user.types('实退', 700)
  await user.taps('保存')
  await user.answers('实退金额大于应退金额', '修改')
  await user.types('实退', 72.95)
  await user.saves('保存')
  // Saved without moving goods: the cash has left, while shirt and belt wait. A single 出库 then
  // brings the shirt in and takes the belt out, and the money stays as it is.
  expect(await moved()).toMatchObject({ m: 0, belts: 0, owes: 0, cash: -72.95 })
  await user.taps(customer)
  await user.taps('出库')
  await user.sees('已出库')
  await user.goesBack()
  expect(await moved()).toMatchObject({ m: 1, xl: 0, belts: -1, owes: 0, cash: -72.95 })
  await makeVoid()
})
