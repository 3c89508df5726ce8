import { existsSync } from 'node:fs'
import type { Plugin } from 'vite'

/**
 * Vant's components come with their own style, each with its own part; the icon font (28 kB) stays out, and the few
 * icons that its components draw are in src/kit/vant.css, with our colours.
 */
export const vantStyles = (): Plugin => ({
  name: 'vant-styles',
  transform(code, id) {
    const [file = ''] = id.split('?')
    if (!/\/vant\/es\/[\w-]+\/index\.mjs$/.test(file)) return
    const own = !file.includes('/icon/') && existsSync(file.replace(/index\.mjs$/, 'index.css'))
    return { code: `import '@/kit/vant.css';\n${own ? "import './index.css';\n" : ''}${code}`, map: null }
  },
})
