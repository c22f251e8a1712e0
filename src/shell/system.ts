import { Capacitor } from '@capacitor/core'

/** What the app runs on. */
export const platform = Capacitor.getPlatform() as 'android' | 'ios' | 'web'
