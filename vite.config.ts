import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vite'
import { chunks } from './vite.chunks.ts'
import { vantStyles } from './vite.plugins.ts'
import about from './package.json' with { type: 'json' }

export default defineConfig({
  // any web server can serve the built app from any path
  base: './',
  plugins: [vue(), vantStyles(), { ...chunks(), apply: 'build' }],
  resolve: { alias: { '@': fileURLToPath(new URL('src', import.meta.url)) } },
  define: { __VERSION__: JSON.stringify(about.version), __VUE_OPTIONS_API__: false },
  // `npm start` can be reached from the network: the padlocks' real keys join the files that it never hands out
  server: {
    fs: {
      deny: ['settings.phone.json', '.env*', '*.{crt,pem,key,p12,pfx,cer,der,jks,keystore}', '.npmrc', '**/.git/**'],
    },
  },
  optimizeDeps: {
    // all packages are ready before the first page: one found later would reload the page under the user's fingers
    entries: ['src/**/*.{ts,vue}', '!**/*.test.ts'],
    // its parts are taken one by one, each with its style
    exclude: ['vant'],
  },
  build: {
    // the web views of phones that plants still hand out
    target: ['chrome87', 'safari14'],
    assetsInlineLimit: 0,
    // the second one stands between the app and the form designer
    rolldownOptions: { input: ['index.html', 'hybrid/html/iframe_index.html'] },
  },
})
