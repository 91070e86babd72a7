import type { PageWindowStyle } from '@/kit/pages'
import { pageManifest, type RouteMeta } from './page-manifest'

export interface RouteRecord {
  path: string
  aliasPath?: string
  meta?: RouteMeta
}

const APP_WINDOW = { title: 'Voltara', backgroundColor: '#1D1E37', navigationStyle: 'custom' } as const

const pages = Object.entries(pageManifest)

/** By path, with the leading "/" and without a query. */
export const routeTable = new Map<string, RouteRecord>(
  pages.map(([path, { aliasPath, meta }]) => [path, { path, aliasPath, meta }]),
)

export const manifestPageList = pages.map(([path, { meta, style }]): { path: string; style: PageWindowStyle } => ({
  path,
  style: { ...APP_WINDOW, title: meta?.title ?? APP_WINDOW.title, ...style },
}))
