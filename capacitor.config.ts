/*
 * Tells Capacitor the app's id, its name and its web folder.
 */
import type { CapacitorConfig } from '@capacitor/cli'

export default {
  appId: 'com.karvo.cloud',
  appName: 'Karvo云进销存',
  webDir: 'dist',
} satisfies CapacitorConfig
