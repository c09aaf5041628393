import { fileURLToPath } from 'node:url'
import { quasar } from '@quasar/vite-plugin'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vite'
import { localService } from './local-service/vitePlugin'

export default defineConfig(({ mode }) => ({
  plugins: [vue(), quasar({ autoImportComponentCase: 'combined' }), mode === 'demo' && localService()],
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  build: { target: 'es2022', reportCompressedSize: false, chunkSizeWarningLimit: 1200 },
}))
