import { fileURLToPath } from 'node:url'
import { defineConfig } from 'vite'

/** Builds the local back end for the journeys, which run it beside the built app. */
export default defineConfig({
  resolve: { alias: { '@': fileURLToPath(new URL('src', import.meta.url)) } },
  publicDir: false,
  build: { ssr: 'sandbox/index.ts', outDir: 'dist-sandbox', target: 'node20' },
})
