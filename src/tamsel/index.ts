import { $api } from './api'
import { $helper } from './helper'
import { $platform } from './platform'
import { $router } from './router'
import { $url } from './router/url'
import { $store } from './stores'

/**
 * The whole framework behind one name, for code that finds its way at run time. Everything else imports what it needs
 * directly, so that a page loads only that.
 */
export const tamsel = { $store, $router, $url, $api, $platform, $helper }
