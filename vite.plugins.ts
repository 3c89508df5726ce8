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
    // a part's style comes after those of the parts that it is made of, and so overrules them
    return { code: `import '@/kit/vant.css';\n${code}${own ? "\nimport './index.css';" : ''}`, map: null }
  },
})
