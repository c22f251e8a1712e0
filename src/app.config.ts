import { IconApps, IconBox, IconChartBar, IconHome, IconUser } from '@tabler/icons-vue'

export { version } from '../package.json'

export const entryPage = '/pages/login/index'
/** Where signing in leads, always by `reLaunch`: the tabs of whoever was here before him are gone. */
export const homeTab = '/pages/home/home/index'

export const tabBar = [
  { route: 'pages/home/home/index', text: '首页', icon: IconHome },
  { route: 'pages/home/invoice/invoice', text: '应用', icon: IconApps },
  { route: 'pages/home/product/product', text: '商品', icon: IconBox },
  { route: 'pages/home/report/report', text: '报表', icon: IconChartBar },
  { route: 'pages/home/my/my', text: '我的', icon: IconUser },
]

/** Milliseconds after which a call, an upload or a download is given up. */
export const networkTimeout = 60_000

/** Settings of the build. Left empty, the app talks to the service that it came from. */
const {
  VITE_SERVICE_ADDRESS = '',
  VITE_PICTURE_HOST = '',
  VITE_ACTIVITY_PICTURES = `${VITE_SERVICE_ADDRESS}/files/`,
  VITE_HARDWARE_PICTURES = `${VITE_SERVICE_ADDRESS}/hardware/`,
  VITE_PICTURE_ACCESS_KEY = '',
  VITE_SERVICE_PHONE = '',
  VITE_SERVICE_MESSENGER = '',
  VITE_APP_STORE = '',
  VITE_WEB_EDITION = '',
} = import.meta.env
export const build = {
  serviceAddress: VITE_SERVICE_ADDRESS,
  pictureHost: VITE_PICTURE_HOST || `${VITE_SERVICE_ADDRESS}/files`,
  /** Stands before the name of an activity's picture. */
  activityPictures: VITE_ACTIVITY_PICTURES,
  /** The same for printers and scanners. */
  hardwarePictures: VITE_HARDWARE_PICTURES,
  /** For a picture host of another kind; the service's own takes the session. */
  pictureAccessKey: VITE_PICTURE_ACCESS_KEY,
  servicePhone: VITE_SERVICE_PHONE,
  serviceMessenger: VITE_SERVICE_MESSENGER,
  /** The app's page in the store for phones that take no packages. */
  appStore: VITE_APP_STORE,
  /** The edition for large screens, as its users type it. */
  webEdition: VITE_WEB_EDITION,
}
