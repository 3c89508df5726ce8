import { cbc } from '@noble/ciphers/aes.js'
import { settings } from './settings'

/** Passwords travel in this form: AES-128 in CBC mode, PKCS#7 padding, Base64. The same text always gives the same. */
export function encrypt(text: string): string {
  const bytes = new TextEncoder()
  const secret = cbc(bytes.encode(settings.encryptKey), bytes.encode(settings.encryptIv)).encrypt(bytes.encode(text))
  return btoa(String.fromCharCode(...secret))
}
