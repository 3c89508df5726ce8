import { recognise } from '@/kit/media/photos'
import { tip } from '@/kit/action/tip'

declare module '@/service/api' {
  interface Api {
    'POST /customSys/user/firstIdentify': Write<{ type: '1' }, { message: string; imageUrl?: string } | null>
  }
}

/** Lets people whom the server does not know by face show it once. Answers whether it knows them now. */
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
