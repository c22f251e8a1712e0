import { randomUUID } from 'node:crypto'
import { signedIn, writing, type Actions, type Call } from '../action.ts'
import type { Database, Row } from '../database.ts'
import type { Right } from '../people/menus.ts'
import { types } from '../recordTypes.ts'
import { knownRecord } from '../masterRecords.ts'
import { orRefuse, Refusal, refuseIf } from '../refusal.ts'
import { among, raw, sql, type Sql } from '../sql.ts'

type Tree = 'Product' | 'Custom' | 'Supplier' | 'Income' | 'Expense'

/** A class stands for itself and all classes below it, wherever a list is narrowed by one. */
export function classWithSubclasses(db: Database, classId: string): string[] {
  const rows = db.all<{ classId: string }>(
    sql`WITH RECURSIVE below (classId) AS (
        VALUES (${classId}) UNION SELECT ClassNode.classId FROM ClassNode JOIN below ON parentId = below.classId)
      SELECT classId FROM below`,
  )
  return rows.map(row => row.classId)
}

/** The class that a body names, out of the company's trees. */
export function classOf(call: Call, trees: Tree[], classId: string): Row {
  const node = knownRecord(call, 'ClassNode', classId, '分类不存在或已删除')
  refuseIf(!trees.includes(node.tree as Tree), '分类不存在或已删除')
  return node
}

const longestName = 50
const columns = raw`classId, parentId, className, points / 1e4 AS points,
  NOT EXISTS (SELECT 1 FROM ClassNode child WHERE child.parentId = ClassNode.classId) AS isLeaf`

/**
 * What the goods of a class earn for every yuan: 0 for nothing, null for what the class above it gives. Only some may
 * change it.
 */
function pointsFrom({ body, user }: Call, former: number | null): number | null | undefined {
  if (!body.has('points')) return
  const points = body.amount('points')
  if ((points ?? 0) < 0) throw new Refusal('积分值不能为负数', '', 'points')
  refuseIf(points !== former && !user.may('points.change'), '无此操作权限')
  return points
}

/** The records of a class: those in use keep it, deleted ones move up to its parent. */
const tables: Partial<Record<Tree, 'Product' | 'Custom' | 'Supplier'>> = {
  Product: 'Product',
  Custom: 'Custom',
  Supplier: 'Supplier',
}

/** A class is changed by whoever may write down, or change, what is sorted into it, or what its goods earn. */
const editors: Record<Tree, Right[]> = {
  Product: ['product.add', 'product.change', 'points.change'],
  Custom: ['custom.add', 'custom.change'],
  Supplier: ['supplier.add', 'supplier.change'],
  Income: ['income.add'],
  Expense: ['expense.add'],
}

/** The class that a body names, to be changed. */
function changing(call: Call, trees: Tree[], classId: string): Row {
  const node = classOf(call, trees, classId)
  refuseIf(!call.user.may(...editors[node.tree as Tree]), '无此操作权限')
  return node
}

/** The five actions of a class tree. Daily income and expense share theirs: `financeType` 2 asks for the second tree. */
function classActions(controller: string, ...trees: Tree[]): Actions {
  const nodes = (call: Call, condition: Sql) =>
    call.db.all(
      sql`SELECT ${columns} FROM ClassNode WHERE companyId = ${call.user.companyId} AND ${condition}
        ORDER BY sort, className, classId`,
    )
  const targetId = ({ body }: Call) => body.required('targetNodeClassId', '请选择分类')
  const target = (call: Call) => classOf(call, trees, targetId(call))
  const changed = (call: Call) => changing(call, trees, targetId(call))

  return {
    [`${controller}/RootQuery`]: signedIn(call => {
      const tree = trees[call.body.text('financeType') === '2' ? 1 : 0]
      return nodes(call, sql`tree = ${orRefuse(tree) as string} AND parentId IS NULL`)[0]
    }),

    /** The classes right below one; with `isDeep` all that lie anywhere below it. */
    [`${controller}/SubNodeQuery`]: signedIn(call => {
      const { classId } = target(call)
      if (!call.body.flag('isDeep')) return nodes(call, sql`parentId = ${classId}`)
      return nodes(call, sql`parentId IN ${among(classWithSubclasses(call.db, classId))}`)
    }),

    [`${controller}/AddNode`]: writing.signedIn(call => {
      const { db, body } = call
      const { classId: parentId, companyId, tree } = changed(call)
      const className = body.required('className', '请输入分类名称', longestName)
      const sort = db.value(
        sql`SELECT coalesce(max(sort), 0) + 1 FROM ClassNode WHERE parentId = ${parentId}`,
      )
      const points = pointsFrom(call, null)
      const classId = randomUUID()
      db.insert('ClassNode', { classId, companyId, tree, parentId, className, points, sort })
      return classId
    }),

    [`${controller}/UpdateNode`]: writing.signedIn(call => {
      const { db, body } = call
      const { classId, points } = changing(call, trees, body.required('classId', '请选择分类'))
      const named = body.said(false, {
        className: () => body.required('className', '请输入分类名称', longestName),
      })
      db.update('ClassNode', { ...named, points: pointsFrom(call, points) }, { classId })
    }),

    [`${controller}/RemoveNode`]: writing.signedIn(call => {
      const { db } = call
      const { classId, companyId, parentId, tree } = changed(call)
      refuseIf(!parentId, '最上级分类不可删除')
      refuseIf(db.one(sql`SELECT 1 FROM ClassNode WHERE parentId = ${classId}`), '请先删除下级分类')
      const table = tables[tree as Tree]
      if (table) {
        refuseIf(
          db.one(sql`SELECT 1 FROM ${raw(table)} WHERE classId = ${classId} AND isDel = 0`),
          '分类已被使用，不可删除',
        )
        db.update(table, { classId: parentId }, { classId })
      }
      refuseIf(
        db.one(
          sql`SELECT 1 FROM Doc WHERE companyId = ${companyId} AND type IN (${types.income}, ${types.expense})
            AND subType = ${classId}`,
        ),
        '分类已被使用，不可删除',
      )
      db.run(sql`DELETE FROM ClassNode WHERE classId = ${classId}`)
    }),
  }
}

export const classTrees: Actions = {
  ...classActions('ProductClass', 'Product'),
  ...classActions('CustomClass', 'Custom'),
  ...classActions('SupplierClass', 'Supplier'),
  ...classActions('FinanceClass', 'Income', 'Expense'),
}
