import { fileURLToPath } from 'node:url'
import { quasar } from '@quasar/vite-plugin'
import vue from '@vitejs/plugin-vue'
import { tsImport } from 'tsx/esm/api'
import { defineConfig } from 'vite'
import { contentPolicy } from './scripts/contentPolicy.ts'
import { iconFont } from './scripts/iconFont.ts'
import { opening } from './scripts/opening.ts'
import { chunks, compileAhead } from './scripts/chunks.ts'
import { kitStyles } from './scripts/kitStyles.ts'
import { mediaRanges } from './scripts/mediaRanges.ts'
import { quickStyles } from './scripts/quickStyles.ts'

/** Loads the local service, which only the demo needs: a build for deployment never does this. */
async function localService() {
  const { localService } = (await tsImport('./local-service/vitePlugin.ts', import.meta.url)) as {
    localService: typeof import('./local-service/vitePlugin').localService
  }
  return localService()
}

export default defineConfig(({ mode }) => ({
  plugins: [
    vue(),
    quasar({ autoImportComponentCase: 'combined' }),
    compileAhead,
    quickStyles,
    mediaRanges,
    kitStyles,
    contentPolicy(),
    iconFont(),
    opening(),
    mode === 'demo' && localService(),
  ],
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  server: { watch: { ignored: ['**/.cache/**', '**/test-results/**', '**/e2e/**', '**/*.test.ts'] } },
  build: {
    target: 'es2022',
    license: { fileName: 'licences.md' },
    reportCompressedSize: false,
    chunkSizeWarningLimit: 1200,
    rolldownOptions: { output: { codeSplitting: { groups: chunks } } },
  },
}))
