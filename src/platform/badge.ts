import { isPhone } from './system'

/** The number on the app's icon. Phones of the brand "Xiaomi" count there themselves. */
export async function setBadgeNumber(count: number) {
  if (!isPhone) return
  const [{ Device }, { Badge }] = await Promise.all([
    import('@capacitor/device'),
    import('@capawesome/capacitor-badge'),
  ])
  if ((await Device.getInfo()).manufacturer !== 'Xiaomi') await Badge.set({ count })
}
