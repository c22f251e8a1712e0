import { createApp, type Component } from 'vue'

/** Draws a component over all pages; answers with the function that takes it away again. */
export function drawOver(component: Component, props?: Record<string, unknown>): () => void {
  const ground = document.body.appendChild(document.createElement('div'))
  const app = createApp(component, props)
  app.mount(ground)
  return () => {
    app.unmount()
    ground.remove()
  }
}
