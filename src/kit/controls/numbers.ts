/**
 * What is typed, as far as it is a number or on its way to one: a minus in front, one point. Chinese keyboards write
 * digits and points in full width, and paste brings anything.
 */
export function toNumber(typed: string): string {
  const signs = typed
    .replace(/[０-９．－]/g, (sign) => String.fromCharCode(sign.charCodeAt(0) - 0xfee0))
    .replace(/。/g, '.')
    .replace(/[^\d.-]/g, '')
  const [before, ...after] = signs.replace(/-/g, '').split('.')
  return (signs.startsWith('-') ? '-' : '') + before + (after.length ? `.${after.join('')}` : '')
}

/** Without a point or a minus that no digit has followed. */
export const finished = (typed: string) => typed.replace(/[.-]+$/, '')
