import { computed, ref, watch } from 'vue'

/** Draws a long list some rows at a time: the first new ones show at once, and the page answers while the others follow. */
export function useGradualRows<Row>(rows: () => Row[], step = 8) {
  const drawn = ref(0)

  function goOn() {
    if (drawn.value >= rows().length) return
    drawn.value += step
    requestAnimationFrame(() => setTimeout(goOn))
  }
  watch(() => rows().length, goOn, { immediate: true })

  return computed(() => rows().slice(0, drawn.value))
}
