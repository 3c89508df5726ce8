import { pickPhotos } from '@/kit/photos'
import { tip } from '@/kit/tip'
import { shrink } from '@/kit/upload'
import { http } from '@/service/http'

declare module '@/service/api' {
  interface Api {
    'POST /customSys/user/firstIdentify': { message: string } | null
  }
}

/** Lets people whom the server does not know by face show it once. Answers whether it knows them now. */
export async function startAuthentication(): Promise<boolean> {
  const [photo] = await pickPhotos()
  if (!photo) return false
  try {
    const sending = shrink(photo).then((file) =>
      http.upload('/customSys/user/firstIdentify', file, { fields: { type: '1' } }),
    )
    const { code, result, message } = await tip.busy('正在上传中...', sending)
    await tip.confirm(result?.message || message, { no: '' })
    return code === 200
  } catch {
    tip.error('认证失败,请检查网络')
    return false
  }
}
