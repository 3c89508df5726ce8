import { recognise } from '@/kit/media/photos'
import { tip } from '@/kit/action/tip'

declare module '@/service/api' {
  interface Api {
    'POST /customSys/user/firstIdentify': Write<{ type: '1' }, { message: string; imageUrl?: string } | null>
  }
}

/** Takes the first photo by which the server knows the user's face. Returns whether the server accepted it. */
export async function startAuthentication(): Promise<boolean> {
  const read = await recognise('/customSys/user/firstIdentify', {
    fields: { type: '1' },
    offlineText: '认证失败,请检查网络',
  })
  if (!read) return false
  const { code, result, message } = read.answer
  await tip.confirm(result?.message || message, { no: '' })
  return code === 200
}
