export { lazyPopup } from '@/kit/pages/lazy-popup'
