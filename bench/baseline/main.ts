// The least that a shop page can be with our libraries. The app's times are given as multiples of this page's.
import 'vant/lib/index.css'
import { createPinia } from 'pinia'
import { createApp, h } from 'vue'
import { createRouter, createWebHashHistory, RouterView } from 'vue-router'

const router = createRouter({
  history: createWebHashHistory(),
  routes: [
    { path: '/', component: () => import('./home.vue') },
    { path: '/search', component: () => import('./search.vue') },
  ],
})

createApp(() => h(RouterView))
  .use(createPinia())
  .use(router)
  .mount('#app')
