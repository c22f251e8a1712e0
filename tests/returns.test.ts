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
  const find = async <Row>(action: string, body: object) => (await main<List<Row>>(action, body)).list[0]!
  const custom = () =>
    find<{ customId: string; totalAmt: number }>('Custom/PageQuery', { searchKey: customer })
  const account = () => find<{ accountId: string; currentAmt: number }>('Account/PageQuery', { isDefault: 1 })
  const goods = (searchKey: string) => find<Goods>('Product/PageQuerySKU', { searchKey })
  const stock = async (searchKey: string) =>
    (await find<{ realCount: number }>('Stock/PageQuery', { searchKey })).realCount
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
  const [sold, unsold] = await serials(far)
  const line = { productId, skuId, productUnitId: unitId, serialIdArray: [sold!.serialId] }
  const sell = (warehouseId: string) =>
    main<string>('Sale/Save', {
      ...{ customId, accountId, warehouseId, outStatus: 1 },
      sysSaleDetailList: [{ ...line, saleCount: 1, salePrice: 1999 }],
    })
  await sell(far)
  const before = { phones: await stock(phone), ...(await money()) }

  await user.opens('应用', '销售退货')
  await user.taps('新增')
  await user.taps('选择商品')
  await user.sees('请选择客户')
  await user.looksUp('客户', customer)
  await user.chooses('退货类型', '零售')
  await user.taps('选择商品')
  await user.picks(phone)
  await user.taps('已选')
  await user.at(phone).taps('SN')
  await user.sees(sold!.serialNo)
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
  const returnIds = await main<string>('SaleReturn/Save', {
    ...{ customId, accountId, warehouseId: near, inStatus: 1 },
    sysSaleReturnDetailList: [{ ...line, returnCount: 1, returnPrice: 1999, returnAmt: 1999 }],
  })
  await user.taps('保存')
  await user.sees(`序列号${sold!.serialNo}未售出，不可退回`)
  await main('SaleReturn/WriteBack', { returnIds })
  await user.saves('保存')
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
  expect(await serials(near)).toContainEqual(sold)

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
