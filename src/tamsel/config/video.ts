import { IMAGE_HOST } from './index'

/** Serves the tutorial videos. */
export const VIDEO_HOST: string = import.meta.env.VITE_VIDEO_HOST ?? IMAGE_HOST
