// Written from the schema: `npx vitest run service/tables.test.ts -u` does it anew.

/** The columns of each table, as rows are written. */
export interface Tables {
  Account: {
    accountId: string
    companyId: string
    branchId: string
    accountCode: string
    accountName: string
    bankName: string
    initAmt: number
    /**
     * Flags are numbers because the type map knows only number and string. Comparing one with
     * `true` does not compile; test it as a number.
     */
    isDefault: number
    status: number
    isDel: number
  }
  Annex: {
    annexId: string
    companyId: string
    busiId: string
    detailId: string
    busiType: number
    annexName: string
    relativePath: string
    isMainImg: number
    sort: number
  }
  AppParam: {
    paramId: string
    companyId: string
    paramCode: string
    paramName: string
    /**
     * Text, whatever the setting means, so convert it before reckoning or testing: the string '0'
     * is truthy in JavaScript.
     */
    paramValue: string
    paramStatus: number
  }
  AuditRecord: {
    recordId: number
    docId: string
    auditUserId: string
    auditStatus: number
    auditDesc: string
    auditTime: string
  }
  Billno: {
    companyId: string
    busiType: number
    /**
     * A number keeps no leading zeros, so 0007 is held as 7 and any padding belongs to the code
     * that prints it.
     */
    lastNo: number
  }
  Branch: {
    branchId: string
    companyId: string
    branchCode: string
    branchName: string
    branchPhone: string
    branchManager: string
    branchAddress: string
    isMain: number
    isDefault: number
    status: number
    isDel: number
  }
  CheckCode: {
    subject: string
    codeHash: string
    /**
     * A number, unlike the text of `createTime` in other tables, so the two cannot be compared
     * without converting one of them.
     */
    since: number
  }
  ClassNode: {
    classId: string
    companyId: string
    tree: string
    /**
     * Null is allowed here, so code that climbs from node to parent needs a null check to end its
     * loop.
     */
    parentId: string | null
    className: string
    sort: number
    points: number | null
  }
  CloudPrinter: {
    sort: number
    deviceId: string
    companyId: string
    deviceCode: string
  }
  CloudRecord: {
    recordId: number
    collection: string
    content: string
  }
  Combo: {
    sort: number
    comboId: string
    companyId: string
    branchId: string
    busiUserId: string
    code: string
    name: string
    imageUrl: string | null
    giftStatus: number
    giftType: number
    giftRule: number
    channelType: number
    /**
     * Either date may be null without the other. In SQL a comparison with null is not true, so a
     * plain date range leaves out rows that lack one.
     */
    beginDate: string | null
    endDate: string | null
    remark: string
    isWriteBack: number
  }
  ComboGoods: {
    sort: number
    comboId: string
    /**
     * May be null, while `ComboTier.giftId` may not. An inner join of the two on giftId therefore
     * drops the goods that carry none; use a left join to keep them.
     */
    giftId: string | null
    skuId: string
    unitId: string
    count: number
    price: number
    remark: string
  }
  ComboTier: {
    sort: number
    giftId: string
    comboId: string
    name: string
    giftCount: number
    giftAmount: number
  }
  Company: {
    companyId: string
    companyName: string
    companyLogo: string | null
    companyPhone: string
    companyAddress: string
    industry: number
    productType: number
    isDemo: number
    createTime: string
    edition: number
  }
  Custom: {
    customId: string
    companyId: string
    branchId: string
    customCode: string
    customName: string
    classId: string
    phone: string
    address: string
    /**
     * Both coordinates are nullable text. Check for null before converting, since Number(null)
     * gives 0, which is a real position.
     */
    loti: string | null
    lati: string | null
    remark: string
    isDefault: number
    initAmt: number
    prepaidAmt: number
    belongUserId: string | null
    shareFlag: number
    branchShareFlag: number
    gradeId: string | null
    labelId: string | null
    accPeriodType: number | null
    /**
     * Null and 0 are different values here, so a truthiness test would merge them; compare with
     * null explicitly.
     */
    maxArrears: number | null
    repaymentDate: string | null
    status: number
    isDel: number
    createTime: string
    isWalkIn: number
  }
  CustomAddress: {
    addressId: string
    companyId: string
    customId: string
    recName: string
    recPhone: string
    recAddress: string
    remark: string
    isDefault: number
    createTime: string
  }
  CustomGrade: {
    gradeId: string
    companyId: string
    gradeName: string
    precent: number
    pfPrecent: number
    status: number
  }
  CustomVisit: {
    visitId: string
    companyId: string
    customId: string
    userId: string
    signInTime: string
    signInAddr: string | null
    /**
     * Nullable, while `signInTime` is not: a visit can be stored with its start alone, and a
     * duration needs a null check first.
     */
    signOutTime: string | null
    signOutAddr: string | null
    imageUrl: string | null
    remark: string | null
  }
  Dictionary: {
    dictId: string
    companyId: string
    dictCode: string
    itemText: string
    itemValue: string
  }
  /**
   * The older-books test inserts a row with nine columns, docId to createTime. The other columns
   * without `| null`, such as goodsAmt, must therefore have defaults in the schema, and an insert
   * may leave them out.
   */
  Doc: {
    docId: string
    companyId: string
    type: number
    code: string
    busiDate: string
    branchId: string
    busiUserId: string
    createUserId: string
    createTime: string
    partnerId: string | null
    warehouseId: string | null
    inWarehouseId: string | null
    accountId: string | null
    subType: string | null
    sourceId: string | null
    isStocked: number
    isWriteBack: number
    isDraft: number
    auditStatus: number | null
    auditUserId: string | null
    goodsAmt: number
    otherFee: number
    discountRate: number
    discountAmt: number
    dueAmt: number
    paidAmt: number
    depositAmt: number
    isInvoice: number
    sendStatus: number
    sendName: string | null
    sendLinkPhone: string | null
    sendAddress: string | null
    sendDate: string | null
    deliveryCompany: string | null
    deliveryNo: string | null
    deliveryFee: number | null
    remark: string
    voidUserId: string | null
    voidTime: string | null
    /**
     * Older books call this column sentHash; opening them through `Database` must bring it to this
     * name with its place in the table unchanged.
     */
    tryId: string | null
    sentTime: string | null
    lineAmt: number
    lineTaxAmt: number
    /**
     * Sum in the smallest unit, held times `scale`. Multiplying a stored count of 1,000,000 (100)
     * by a stored ratio of 10,000,000,000 (1,000,000) gives 10^16, above the 2^53 - 1 that a
     * JavaScript number holds exactly, so one of the two scales has to be divided out: the test
     * expects 100,000,000 times `scale`.
     */
    lineCount: number
    issuedAmt: number
    issuedTaxAmt: number
    issuedCount: number
    inCostAmt: number
    outCostAmt: number
    isRateAgreed: number
    /**
     * Called sentBy in older books. `NewRecord.formId` is a separate column with its own former
     * name, newId, so an upgrade has to rename both.
     */
    formId: string | null
    copiedId: string | null
    placeOpen: number | null
  }
  /**
   * Apart from `count`, the fields have the names and types of columns in `Doc`, so a filter on
   * those columns can be put to either table.
   */
  DocCount: {
    companyId: string
    type: number
    isWriteBack: number
    isDraft: number
    isStocked: number
    branchId: string
    busiUserId: string
    count: number
  }
  DocLine: {
    /**
     * The test inserts a line without naming this column, so the number can be left to the
     * database.
     */
    lineId: number
    docId: string
    side: number
    productId: string
    skuId: string
    unitId: string | null
    /**
     * Stored times 10,000, like `count`: a ton counted in grams is 1,000,000, written as
     * 10,000,000,000. Multiplying two stored values carries the factor twice.
     */
    ratio: number
    productName: string
    count: number
    price: number
    amt: number
    taxRate: number
    taxAmt: number
    realAmt: number
    /**
     * Nullable, unlike the amounts around it. In SQL `amt - discountAmt` is null for a line
     * without one, so wrap it in coalesce when reckoning.
     */
    discountAmt: number | null
    giftFlag: number
    bookCount: number | null
    locationId: string | null
    sourceLineId: number | null
    remark: string
    expiryId: string | null
    found: string | null
    costAmt: number
    feeShare: number
    discountShare: number
    comboId: string | null
    points: number
    countedAt: string | null
  }
  ExpiryNo: {
    expiryId: string
    companyId: string
    skuId: string
    expiryNo: string
    productDate: string | null
    overdueDate: string | null
    /**
     * May be null, while the field of the same name in `Product` may not, so values copied from
     * here to there need a fallback.
     */
    validDayNum: number | null
  }
  Invite: {
    inviteId: string
    userId: string
    companyName: string
    createTime: string
    isBuy: number
    amount: number
    drawTime: string | null
  }
  InvoiceRecord: {
    invoiceRecordId: string
    docId: string
    busiUserId: string
    invoiceAmt: number
    code: string
    invoiceDate: string
  }
  KnownPhone: {
    userId: string
    phoneHash: string
  }
  MoneyMove: {
    moveId: number
    companyId: string
    /**
     * Null for a move without a document. An inner join with `Doc` leaves such rows out, and a
     * total of `amt` taken that way falls short.
     */
    docId: string | null
    type: number
    busiDate: string
    accountId: string
    amt: number
    isWriteBack: number
  }
  NewRecord: {
    tokenHash: string
    formId: string
    recordId: string
    sent: string
  }
  PartnerMove: {
    moveId: number
    companyId: string
    docId: string | null
    type: number
    busiDate: string
    partnerId: string
    arrearsAmt: number
    paidAmt: number
    discountAmt: number
    isWriteBack: number
  }
  PickUp: {
    pickUpId: number
    /**
     * This and `storedDocId` are both required. If both refer to `Doc`, each needs an index that
     * starts with it; a single index over the pair serves only its first column, and the index
     * test would name the other.
     */
    saleDocId: string
    storedDocId: string
    lineId: number | null
    pieces: number
    amount: number
    worth: number
  }
  PointMove: {
    moveId: number
    companyId: string
    customId: string
    docId: string | null
    /**
     * This and `docId` can each be null, and the type does not rule out both being null or both
     * being set.
     */
    exchangeId: string | null
    type: number
    busiDate: string
    points: number
    remark: string
    isWriteBack: number
  }
  PrintSetting: {
    setId: string
    companyId: string
    type: number
    busiType: number
    code: string
    value: string
  }
  Product: {
    sort: number
    productId: string
    companyId: string
    productCode: string
    productName: string
    classId: string
    remark: string
    skuOpen: number
    warningSwitch: number
    isSerial: number
    isExpiry: number
    validDayNum: number
    isOpenSkuCode: number
    searchText: string
    status: number
    isDel: number
    /**
     * Last because the order follows the schema. ALTER TABLE adds a column at the end, and
     * `tablesOf` compares positions, so a new column added that way must also stand last in the
     * schema of new books.
     */
    searchCodes: string
  }
  ProductSku: {
    sort: number
    skuId: string
    productId: string
    companyId: string
    specification: string | null
    skuCode: string | null
    upStatus: number
    lowStock: number
    highStock: number
    salePrice: number
    pfPrice: number
    lowerPrice: number
    buyPrice: number
  }
  ProductSkuLocation: {
    sort: number
    skuId: string
    locationId: string
  }
  ProductSkuSpecVal: {
    skuId: string
    specId: string
    specValId: string
  }
  ProductSpec: {
    sort: number
    specId: string
    productId: string
    specName: string
  }
  ProductSpecVal: {
    sort: number
    specValId: string
    specId: string
    specValName: string
  }
  ProductUnit: {
    productId: string
    unitId: string
    companyId: string
    isMain: number
    ratio: number
    /**
     * Text, so leading zeros survive; turning it into a number would lose them.
     */
    barCode: string | null
    salePrice: number
    pfPrice: number
    lowerPrice: number
    buyPrice: number
  }
  Role: {
    roleId: string
    companyId: string
    roleName: string
    roleDesc: string
  }
  RoleMenu: {
    roleId: string
    menuCode: string
    menuValue: string
  }
  SerialFlow: {
    flowId: number
    serialId: string
    docId: string | null
    lineId: number | null
    type: number
    busiDate: string
    status: number
    warehouseId: string
    isWriteBack: number
  }
  SerialNo: {
    serialId: string
    companyId: string
    skuId: string
    serialNo: string
    status: number
    warehouseId: string
  }
  Session: {
    tokenHash: string
    userId: string
    expireTime: number
    ended: string | null
    /**
     * Called doneHash in older books, which also have a doneTime column. The upgrade has to drop
     * that one, or the comparison with new books fails.
     */
    tryId: string | null
    doneReply: string | null
  }
  ShopOrder: {
    docId: string
    shopperId: string
    payType: number
    /**
     * Text, whereas `orderStatus` is a number, so the two statuses cannot share constants or be
     * compared with `===`.
     */
    payOrderStatus: string
    orderStatus: number
  }
  Shopper: {
    shopperId: string
    companyId: string
    storeId: string
    nickName: string | null
    phone: string | null
    headImage: string | null
    createTime: string
  }
  ShopperCustom: {
    bindId: number
    shopperId: string
    customId: string
  }
  ShortLink: {
    codeHash: string
    companyId: string
    userId: string
    recordId: string
    dateStart: string
    dateEnd: string
    createTime: string
  }
  /**
   * Has no companyId of its own; to limit costs to one company, join `ProductSku` on skuId, which
   * has both columns.
   */
  SkuCost: {
    skuId: string
    costPrice: number
    worth: number
  }
  Stock: {
    skuId: string
    warehouseId: string
    /**
     * Required here but nullable in `StockMove`. In SQL null equals nothing, so joining the two on
     * expiryId with `=` misses moves that have none.
     */
    expiryId: string
    companyId: string
    realCount: number
    inCount: number
    winCount: number
    woutCount: number
  }
  StockMove: {
    moveId: number
    companyId: string
    docId: string | null
    lineId: number | null
    type: number
    busiDate: string
    skuId: string
    warehouseId: string
    expiryId: string | null
    count: number
    isWaiting: number
    isWriteBack: number
    /**
     * Null is not the same as 0, and `sum` in SQL skips it. `costAmt` beside it is filled in every
     * row.
     */
    inAmt: number | null
    costAmt: number
    afterCount: number
    afterAmt: number
    afterPrice: number
    movedAt: string
    backAt: string | null
  }
  StorageType: {
    sort: number
    typeId: string
    companyId: string
    typeName: string
    storageType: number
    isDel: number
  }
  StoreInfo: {
    storeId: string
    companyId: string
    branchId: string
    storeName: string
    storePhone: string
    storeAddress: string
    storeImage: string
    shareImage: string
    storeInfo: string
    storeStatus: number
    isDel: number
    createTime: string
  }
  StoredValue: {
    docId: string
    projectName: string
    amount: number
    discountType: number
  }
  Supplier: {
    supplierId: string
    companyId: string
    branchId: string
    supplierCode: string
    supplierName: string
    classId: string
    phone: string
    address: string
    remark: string
    initAmt: number
    prepaidAmt: number
    status: number
    isDel: number
    createTime: string
  }
  SysSpec: {
    sort: number
    specTemplateId: string
    companyId: string
    paramName: string
    paramValue: string
  }
  TemplateOff: {
    userId: string
    kind: string
  }
  Unit: {
    sort: number
    unitId: string
    companyId: string
    unitName: string
    isDecimal: number
    status: number
    isDel: number
  }
  User: {
    userId: string
    companyId: string
    branchId: string
    userName: string
    loginName: string | null
    /**
     * Both this and `loginName` may be null, so a sign-in has to handle a user without them before
     * it compares any hash.
     */
    passwordHash: string | null
    userPhone: string
    userType: number
    isAdmin: number
    branchAdmin: number
    pricePerm: string
    isLock: number
    isDel: number
    registerType: number
    isModifyPwd: number
    remark: string
    createTime: string
    inviteCode: string
  }
  UserAudit: {
    userId: string
    auditUserId: string
  }
  UserRole: {
    userId: string
    roleId: string
  }
  UserWarehouse: {
    userId: string
    warehouseId: string
    sort: number
  }
  Warehouse: {
    warehouseId: string
    companyId: string
    branchId: string
    warehouseCode: string
    warehouseName: string
    address: string
    remark: string
    isDefault: number
    isLock: number
    status: number
    isDel: number
  }
  WarehouseArea: {
    areaId: string
    companyId: string
    warehouseId: string
    areaCode: string
    isDel: number
  }
  WarehouseLocation: {
    locationId: string
    companyId: string
    areaId: string
    locationCode: string
    isDel: number
  }
  WriteOff: {
    writeOffId: number
    /**
     * Payer and bill are two required ids of the same type, so the compiler does not notice when
     * they are swapped.
     */
    payerDocId: string
    billDocId: string
    amt: number
    busiUserId: string
    hxDate: string
  }
  WrongTry: {
    subject: string
    count: number
    /**
     * A number, not the text used for times such as `Doc.createTime`, so compare it with a number
     * in the same unit.
     */
    until: number
  }
}
