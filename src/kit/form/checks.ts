/** The mobile numbers of the mainland. */
export const isMobile = (text?: string | null) => /^1[3-9]\d{9}$/.test(text ?? '')

/** The number on an identity card, by its form: place, day of birth, order and check sign. */
export const isIdentityCode = (text?: string | null) =>
  /^[1-9]\d{5}(18|19|[23]\d)\d\d(0[1-9]|1[0-2])(0[1-9]|[12]\d|3[01])\d{3}[\dXx]$/.test(text ?? '')
