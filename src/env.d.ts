/// <reference types="vite/client" />
import type * as Vant from 'vant'

interface ImportMetaEnv {
  readonly VITE_SERVICE_ADDRESS?: string
  readonly VITE_PICTURE_HOST?: string
  readonly VITE_ACTIVITY_PICTURES?: string
  readonly VITE_HARDWARE_PICTURES?: string
  readonly VITE_PICTURE_ACCESS_KEY?: string
  readonly VITE_SERVICE_PHONE?: string
  readonly VITE_SERVICE_MESSENGER?: string
  readonly VITE_APP_STORE?: string
  readonly VITE_WEB_EDITION?: string
}

/** Vant's controls stand in every template by their tags; the build imports those that a page uses. */
type VantTags = { [Name in keyof typeof Vant as `Van${Name}`]: (typeof Vant)[Name] }

declare module 'vue' {
  interface GlobalComponents extends VantTags {} // eslint-disable-line @typescript-eslint/no-empty-object-type
}
