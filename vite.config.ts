import { readFileSync } from 'node:fs'
import vue from '@vitejs/plugin-vue'
import type { Plugin } from 'vite'
import components from 'unplugin-vue-components/vite'
import { defineConfig } from 'vitest/config'

// The build finds its settings where the service does, however Windows has written them. Tests have settings of their own.
if (!process.env.VITEST) await import('./service/environment.ts')

/** `<van-cell>` in a template is Vant's `Cell`; only what a page uses reaches its chunk. */
const vant = (tag: string) => (tag.startsWith('Van') ? { name: tag.slice(3), from: 'vant' } : undefined)

/** Vant's marks are redrawn in marks.css, so its icon font, most of its styles' weight, is left out. */
const withoutIconFont: Plugin = {
  name: 'without-icon-font',
  enforce: 'pre',
  transform: (code, id) =>
    id.endsWith('vant/lib/index.css') ? code.replace(/@font-face ?\{[^}]*\}/, '') : undefined,
}

/**
 * Where `license` doesn't look: beside a package's own licence, and in workers, such as the one that reads codes. A README
 * ends with what that is made of.
 */
const notices = [
  'echarts/NOTICE',
  'pdfjs-dist/cmaps/LICENSE',
  'barcode-detector/LICENSE',
  'zxing-wasm/README.md',
]
const withNotices: Plugin = {
  name: 'with-notices',
  generateBundle() {
    const texts = notices.map(file =>
      readFileSync(`node_modules/${file}`, 'utf8').split('## Licenses').at(-1),
    )
    this.emitFile({ type: 'asset', fileName: 'notices.txt', source: texts.join('\n\n') })
  },
}

/** Pages and their stack name each other, so what is changed there is loaded with the whole app. Styles change in place. */
const loadsAnew: Plugin = {
  name: 'loads-anew',
  handleHotUpdate({ modules, server }) {
    if (modules.every(({ url }) => url.endsWith('.css'))) return
    server.ws.send({ type: 'full-reload' })
    return []
  },
}

export default defineConfig({
  plugins: [
    vue(),
    components({ dirs: [], dts: false, resolvers: [vant] }),
    withoutIconFont,
    withNotices,
    loadsAnew,
  ],
  resolve: { alias: { '@': `${import.meta.dirname}/src` } },
  test: {
    reporters: ['default', './tests/tally.ts'],
    testTimeout: 120_000,
    hookTimeout: 60_000,
    expect: { poll: { timeout: 15_000 } },
    projects: [
      {
        extends: true,
        test: {
          name: 'unit',
          include: ['{src,service,rules}/**/*.test.ts'],
          setupFiles: 'tests/timers.ts',
          environmentOptions: { happyDOM: { settings: { device: { prefersReducedMotion: 'reduce' } } } },
        },
      },
      {
        extends: true,
        test: {
          name: 'journeys',
          include: ['tests/*.test.ts'],
          globalSetup: 'tests/sample.ts',
          // Eight browsers at once may keep one waiting too long. The report names what needed its second try.
          retry: 1,
        },
      },
    ],
  },
  build: {
    target: 'es2022',
    chunkSizeWarningLimit: 1200,
    modulePreload: false,
    // Not in Vite's own folder: its name begins with a dot, and Android leaves such folders out.
    license: { fileName: 'licenses.txt' },
    // All that the sign-in page needs comes in one file.
    rolldownOptions: { output: { codeSplitting: { groups: [{ name: 'start', tags: ['$initial'] }] } } },
  },
})
