import { seedFile } from './files'
import { who } from './plant'
import { records } from './records'

/** The signature that each person keeps: some have drawn none yet. */
const signatures = records<{ id: string; path: string }>({
  seed: () => ['1001', '1003', '1004', '1006'].map((one) => ({ id: who(one).id, path: seedSignature(one) })),
})

/** Stores a person's name in running hand, as a signature from before the start. Returns its path. */
export function seedSignature(username: string): string {
  const { realname } = who(username)
  return seedFile(
    `/group1/korvane/seed/signature-${username}.svg`,
    'image/svg+xml',
    `<svg xmlns="http://www.w3.org/2000/svg" width="600" height="300"><text x="300" y="190" fill="#333" font-size="130" font-style="italic" font-family="STXingkai,KaiTi,cursive" text-anchor="middle" transform="rotate(-5 300 150)">${realname}</text></svg>`,
  )
}

export const signatureOf = (userId: string): string | undefined => signatures.get(userId)?.path

export function keepSignature(userId: string, path: string) {
  const own = signatures.get(userId)
  if (own) own.path = path
  else signatures.rows.push({ id: userId, path })
}
