import type { Plugin } from 'vite'

/**
 * The libraries stand in the page as a script of their own, so that they arrive beside the first one. Vite preloads them
 * instead, and a preload that has failed is never asked for again by WebKit: no reload would start the app.
 */
export const firstScripts = (): Plugin => ({
  name: 'voltara:first-scripts',
  transformIndexHtml: {
    order: 'post',
    handler: html =>
      html.replace(
        /<link rel="modulepreload" crossorigin href="(.+?)">/g,
        '<script type="module" crossorigin src="$1"></script>',
      ),
  },
})
