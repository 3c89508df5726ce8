import { ecb } from '@noble/ciphers/aes.js'
import { toBlock } from './bytes'

export const encryptBlock = (key: Uint8Array, block: Uint8Array) => ecb(key, { disablePadding: true }).encrypt(block)
export const decryptBlock = (key: Uint8Array, block: Uint8Array) => ecb(key, { disablePadding: true }).decrypt(block)

/** AES-CCM (NIST SP 800-38C) with a tag of 4 bytes. */
export interface Ccm {
  key: Uint8Array
  nonce: Uint8Array
  /** Shorter than 65280 bytes. */
  associatedData: Uint8Array
}

const TAG = 4

const xor = (bytes: Uint8Array, mask: Uint8Array) => bytes.map((byte, at) => byte ^ mask[at]!)

function blocksOf(bytes: Uint8Array): Uint8Array[] {
  return Array.from({ length: Math.ceil(bytes.length / 16) }, (_, at) => bytes.subarray(at * 16, at * 16 + 16))
}

/** Flags, the nonce, and a number in the bytes that the nonce leaves. */
function nonceBlock(flags: number, nonce: Uint8Array, number: number): Uint8Array {
  const block = toBlock([flags | (14 - nonce.length), ...nonce])
  for (let at = 15, rest = number; rest > 0; at--, rest >>>= 8) block[at] = rest
  return block
}

const keyStream = ({ key, nonce }: Ccm, counter: number) => encryptBlock(key, nonceBlock(0, nonce, counter))

/** Encrypts and decrypts alike. */
const crypt = (ccm: Ccm, bytes: Uint8Array) =>
  Uint8Array.from(blocksOf(bytes).flatMap((block, at) => Array.from(xor(block, keyStream(ccm, at + 1)))))

function tagOf(ccm: Ccm, plain: Uint8Array): Uint8Array {
  const { length } = ccm.associatedData
  const header = Uint8Array.from(length ? [length >> 8, length, ...ccm.associatedData] : [])
  const flags = (length ? 0x40 : 0) | (((TAG - 2) / 2) << 3)
  let mac = toBlock([])
  for (const block of [nonceBlock(flags, ccm.nonce, plain.length), ...blocksOf(header), ...blocksOf(plain)])
    mac = encryptBlock(ccm.key, xor(mac, toBlock(block)))
  return xor(mac.subarray(0, TAG), keyStream(ccm, 0))
}

export const seal = (ccm: Ccm, plain: Uint8Array) => Uint8Array.from([...crypt(ccm, plain), ...tagOf(ccm, plain)])

/** Returns nothing for a value that was not sealed with this key, nonce and associated data. */
export function unseal(ccm: Ccm, sealed: Uint8Array): Uint8Array | undefined {
  if (sealed.length < TAG) return undefined
  const plain = crypt(ccm, sealed.subarray(0, -TAG))
  return xor(tagOf(ccm, plain), sealed.subarray(-TAG)).some(Boolean) ? undefined : plain
}
