/*
 * Mounts App with Vant's styles, adding neither a router nor a store.
 */
import { createApp } from 'vue'
import 'vant/lib/index.css'
import App from './App.vue'

createApp(App).mount('#app')
