import { computed, reactive, ref, shallowRef } from 'vue'
import { post } from '@/common/request/request'
import { toast } from '@/shell/feedback'

/** A class of goods, partners or money as the service sends it. */
interface Class {
  classId: string
  /** Told at least where classes of several levels come together. */
  parentId?: string
  className: string
  /** 1 = nothing below it. */
  isLeaf: number | string
  points?: number | null
}

export interface ClassNode {
  classId: string
  className: string
  /** What goods of the class earn for every yuan. */
  points?: number | null
  parent?: ClassNode
  isLeaf: boolean
  isOpen: boolean
  /** Absent until they have been asked for. */
  children?: ClassNode[]
}

/** The way from the top of the tree down to a class, itself included. */
export const pathTo = (node?: ClassNode): ClassNode[] => (node ? [...pathTo(node.parent), node] : [])

const noClasses = '查询分类失败！'

/** One class tree of the company, loaded level by level as its classes are opened. */
export function useClassTree(urls: { RootQuery: string; SubNodeQuery: string; financeType?: string }) {
  const { RootQuery, SubNodeQuery, financeType } = urls
  const root = shallowRef<ClassNode>()
  const hasFailed = ref(false)
  const searchKey = ref('')

  const nodes = new Map<string, ClassNode>()

  /** A class that is read anew stays the same one: somebody may have chosen it. What lies below it is asked for again. */
  function nodeFrom({ isLeaf, ...row }: Class, parent?: ClassNode): ClassNode {
    const node = nodes.get(row.classId) ?? reactive({} as ClassNode)
    nodes.set(row.classId, node)
    const state = { isLeaf: Number(isLeaf) === 1, isOpen: false, children: undefined }
    return Object.assign(node, row, { parent, ...state })
  }

  let begun: Promise<void>
  /** Begins with the top class and what lies right below it. */
  const start = () => (begun = begin())

  async function begin(): Promise<void> {
    hasFailed.value = false
    const reply = await post<Class>(RootQuery, { financeType })
    hasFailed.value = !reply.invStaus
    if (!reply.invStaus) return toast(reply.invMessage || noClasses)
    root.value = nodeFrom(reply.returnData)
    await load(root.value)
  }

  /**
   * Asks for the classes right below one, or for all that lie anywhere below it, also when they were asked for before, and
   * shows them. False when they could not be had.
   */
  async function load(node: ClassNode, isDeep = false): Promise<boolean> {
    const { classId: targetNodeClassId } = node
    const depth = isDeep ? { isDeep: 1 } : {}
    const reply = await post<Class[]>(SubNodeQuery, { targetNodeClassId, financeType, ...depth })
    if (reply.invStaus) place(node, reply.returnData)
    else toast(reply.invMessage || noClasses)
    return reply.invStaus
  }

  /** Puts classes below theirs: those of `node`, and all below them that came along. */
  function place(node: ClassNode, found: Class[]): void {
    node.children = found
      .filter(({ parentId = node.classId }) => parentId === node.classId)
      .map(row => nodeFrom(row, node))
    node.isLeaf = !node.children.length
    node.isOpen = !node.isLeaf
    for (const child of node.children)
      if (found.some(({ parentId }) => parentId === child.classId)) place(child, found)
  }

  async function open(node: ClassNode): Promise<void> {
    if (node.children) node.isOpen = true
    else await load(node)
  }

  /** Opening a class folds the others of its level. */
  async function toggle(node: ClassNode): Promise<void> {
    if (node.isOpen) {
      node.isOpen = false
      return
    }
    for (const other of node.parent?.children ?? []) other.isOpen = false
    await open(node)
  }

  const isKnown = (node: ClassNode): boolean => node.isLeaf || !!node.children?.every(isKnown)

  /** Opens every class, also for who asks before the first ones have come. */
  async function openAll(): Promise<void> {
    await begun
    if (root.value) await unfold(root.value)
  }

  /** Opens a class and all below it; those that nobody asked for yet come in one answer. */
  async function unfold(node: ClassNode): Promise<void> {
    if (node.isLeaf || !(isKnown(node) || (await load(node, true)))) return
    node.isOpen = true
    await Promise.all(node.children!.map(unfold))
  }

  /** Folds everything below the top class. */
  function foldAll(node = root.value): void {
    for (const child of node?.children ?? []) {
      child.isOpen = false
      foldAll(child)
    }
  }

  const isFound = (node: ClassNode): boolean =>
    node.className.includes(searchKey.value.trim()) || !!node.children?.some(isFound)

  /** A class with what is shown below it; a search shows what it finds in folded classes too. */
  function branch(node: ClassNode, depth = 0): { node: ClassNode; depth: number }[] {
    if (searchKey.value && !isFound(node)) return []
    const below = node.isOpen || searchKey.value ? (node.children ?? []) : []
    return [{ node, depth }, ...below.flatMap(child => branch(child, depth + 1))]
  }

  /** The classes on the screen from top to bottom. */
  const rows = computed(() => (root.value ? branch(root.value) : []))

  void start()
  return reactive({ root, rows, hasFailed, searchKey, start, load, toggle, openAll, foldAll })
}
