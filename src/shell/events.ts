type Listener = (payload: Record<string, unknown>) => void

const listeners = new Map<string, Listener>()

/**
 * Hears an event once. Pages listen anew at every showing, so the latest listener takes the place of the one before.
 */
export const listenOnce = (name: string, listener: Listener) => void listeners.set(name, listener)

/** Tells whoever listens, on whatever page. */
export function announce(name: string, payload: Record<string, unknown> = {}): void {
  const listener = listeners.get(name)
  listeners.delete(name)
  listener?.(payload)
}
