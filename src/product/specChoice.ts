import { computed, reactive, type Ref } from 'vue'
import type { Product } from './product'
import type { ChosenSpec } from './specs'
import type { SpecTemplate } from './templates'

/** The values that new goods are given, tapped one by one in the shop's lists; it begins with those they have. */
export function useSpecChoice({ specs }: Product, templates: Readonly<Ref<SpecTemplate[]>>) {
  /** By the name of their specification. */
  const chosen = reactive<Record<string, string[]>>(
    Object.fromEntries(specs.map(spec => [spec.specName, spec.values.map(({ specValName }) => specValName)])),
  )
  const valuesOf = (name: string) => chosen[name] ?? []
  const isChosen = (name: string, value: string) => valuesOf(name).includes(value)
  const hasAll = ({ paramName, values }: SpecTemplate) => values.every(value => isChosen(paramName, value))

  function toggle(name: string, value: string) {
    chosen[name] = isChosen(name, value)
      ? valuesOf(name).filter(other => other !== value)
      : [...valuesOf(name), value]
  }

  function toggleAll(template: SpecTemplate) {
    chosen[template.paramName] = hasAll(template) ? [] : [...template.values]
  }

  /** A list was changed, or deleted: what was chosen of it stays as far as it still has it. */
  function follow(before: string, now = '', values: string[] = []) {
    const kept = valuesOf(before).filter(value => values.includes(value))
    delete chosen[before]
    if (kept.length) chosen[now] = kept
  }

  /** In the order of the lists, whatever was tapped first. */
  const inOrder = computed<ChosenSpec[]>(() => {
    const lists = new Map(templates.value.map(({ paramName, values }) => [paramName, values]))
    const names = new Set([...lists.keys(), ...Object.keys(chosen)])
    return [...names]
      .map(specName => {
        const order = new Set([...(lists.get(specName) ?? []), ...valuesOf(specName)])
        return { specName, values: [...order].filter(value => isChosen(specName, value)) }
      })
      .filter(({ values }) => values.length)
  })

  return { specs: inOrder, isChosen, hasAll, toggle, toggleAll, follow, valuesOf }
}
