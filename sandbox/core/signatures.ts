import { seedFile } from './files'
import { who } from './plant'
import { records } from './records'

/** The signature that each person keeps: some have drawn none yet. */
const kept = records<{ id: string; path: string }>({
  seed: () => ['1001', '1003', '1004', '1006'].map((one) => ({ id: who(one).id, path: written(one) })),
})

/** A name in running hand, for people who have signed before. */
export function written(username: string): string {
  const { realname } = who(username)
  return seedFile(
    `/group1/korvane/seed/signature-${username}.svg`,
    'image/svg+xml',
    `<svg xmlns="http://www.w3.org/2000/svg" width="600" height="300"><text x="300" y="190" fill="#333" font-size="130" font-style="italic" font-family="STXingkai,KaiTi,cursive" text-anchor="middle" transform="rotate(-5 300 150)">${realname}</text></svg>`,
  )
}

export const signatureOf = (userId: string): string | undefined => kept.get(userId)?.path

export function keepSignature(userId: string, path: string) {
  const own = kept.get(userId)
  if (own) own.path = path
  else kept.rows.push({ id: userId, path })
}
