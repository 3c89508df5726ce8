/**
 * Converts between bytes and hex text for the padlock protocols, and shapes either for display or
 * for a block cipher.
 */
export const ab2hex = (bytes: Iterable<number>) =>
  Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('')

export const isHex = (text: unknown, byteCount: number): text is string =>
  typeof text === 'string' && text.length === byteCount * 2 && /^[\da-f]*$/i.test(text)

/**
 * An odd last digit is dropped: 'abc' gives the single byte ab.
 */
export const hexToBytes = (hex: string) => Uint8Array.from(hex.match(/../g) ?? [], (pair) => parseInt(pair, 16))

/**
 * The lookahead spares the last pair its colon: 'c4d5' becomes 'C4:D5'.
 */
export const formatMac = (hex = '') => hex.replace(/..(?!$)/g, '$&:').toUpperCase()

/** One block of 16 bytes that begins with these and ends in zeros. */
export function toBlock(bytes: ArrayLike<number>): Uint8Array {
  const block = new Uint8Array(16)
  // Throws for more than 16 bytes instead of cutting them off.
  block.set(bytes)
  return block
}
