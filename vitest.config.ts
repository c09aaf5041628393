import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vitest/config'
import { capacity } from './scripts/capacity.mjs'

// The service counts in Indian time. Tests that need another zone change it themselves.
process.env.TZ = 'Asia/Kolkata'
// Containers often set this to "production", with which Vue leaves out what some tests look at.
process.env.NODE_ENV = 'test'

export default defineConfig({
  plugins: [vue()],
  resolve: {
    alias: {
      '@': fileURLToPath(new URL('./src', import.meta.url)),
      // The build for browsers. The one for servers brings packages of its own.
      axios: fileURLToPath(new URL('./node_modules/axios/dist/esm/axios.js', import.meta.url)),
    },
  },
  // Pages of tests would else have their packages bundled as for a browser. On a fresh clone that fails, with a warning
  // that reads as if packages were missing.
  environments: { __vitest_vm__: { optimizeDeps: { noDiscovery: true } } },
  test: {
    // All tests and checks run at the same time, so a test may have to wait for its turn.
    testTimeout: 180_000,
    hookTimeout: 180_000,
    expect: { poll: { timeout: 10_000, interval: 10 } },
    retry: process.env.CI ? 1 : 0,
    // With a single worker, as Vitest chooses on two processors, all files would share one page and its modules.
    maxWorkers: Math.max(2, capacity - 1),
    // What a test logs is only worth reading if it fails.
    silent: 'passed-only',
    restoreMocks: true,
    unstubGlobals: true,
    unstubEnvs: true,
    projects: [
      {
        extends: true,
        test: {
          name: 'client',
          include: ['src/**/*.test.ts'],
          // One page environment for each worker and not for each file, since it takes longer to set up than most files
          // to run.
          pool: 'vmForks',
          server: { deps: { inline: ['axios'] } },
          environment: 'happy-dom',
          environmentOptions: {
            happyDOM: { url: 'http://localhost:3000/', settings: { handleDisabledFileLoadingAsSuccess: true } },
          },
        },
      },
      {
        extends: true,
        test: {
          name: 'local service',
          include: ['local-service/**/*.test.ts'],
          // The simulated market of the local service takes three times as long in a context of its own.
          pool: 'forks',
          isolate: false,
        },
      },
    ],
  },
})
