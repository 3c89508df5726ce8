import { isPhone } from '@/platform/system'
import { isHex } from './bytes'

/** What `settings.phone.json` holds. It is put into the phone apps only, since anybody can read a web server's files. */
export interface PhoneSettings {
  /** 32 hex digits. */
  lplkKey: string
  /** 8 hex digits. */
  lplkDefaultOpenCode: string
  /** 28 hex digits. */
  lplkAssociatedData: string
  /** The padlocks of the test page; `match` lists a padlock's name or MAC. */
  lplkTestLocks?: { name: string; match: string[]; openCode?: string }[]
  /** 32 hex digits. */
  sgKey: string
  /** Six digits. */
  sgOpenPassword: string
}

const isValid: { [K in keyof PhoneSettings]-?: (value: PhoneSettings[K]) => boolean } = {
  lplkKey: (value) => isHex(value, 16),
  lplkDefaultOpenCode: (value) => isHex(value, 4),
  lplkAssociatedData: (value) => isHex(value, 14),
  lplkTestLocks: (rows) =>
    !rows ||
    (Array.isArray(rows) &&
      rows.every((row) => Array.isArray(row?.match) && (!row.openCode || isHex(row.openCode, 4)))),
  sgKey: (value) => isHex(value, 16),
  sgOpenPassword: (value) => typeof value === 'string' && /^\d{6}$/.test(value),
}

export class MissingSettings extends Error {}

/** Reads the settings that a screen needs. What it throws names the missing ones, never a value. */
export async function loadPhoneSettings<K extends keyof PhoneSettings>(
  ...needed: K[]
): Promise<Pick<PhoneSettings, K>> {
  const read: PhoneSettings | undefined = await fetch('settings.phone.json', { cache: 'no-store' })
    .then((answer) => (answer.ok ? answer.json() : undefined))
    .catch(() => undefined)
  if (!read && !isPhone) throw new MissingSettings('蓝牙锁只能在手机 App 中使用')
  const missing = needed.filter((key) => !read || !(isValid[key] as (value: unknown) => boolean)(read[key]))
  if (missing.length) throw new MissingSettings(`蓝牙锁参数未配置，请联系管理员（${missing.join('、')}）`)
  return read!
}
