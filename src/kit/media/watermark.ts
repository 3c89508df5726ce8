/*
 * Stamps a translucent panel onto the lower edge of a photo. `addWatermark` measures the photo and
 * picks a scale, `drawPanel` paints the panel on a canvas of its own, and `redrawPicture` gets
 * that strip together with the scale to make the final JPEG. The geometry is worked out beforehand
 * by `layOut`, which touches no canvas and is given a function that measures text. All boxes are
 * in pixels of the scaled photo, not of the strip.
 */
import { drawableScale, measurePicture, readPicture, redrawPicture, scaled, type Size } from '@/platform/pictures'
import { me } from '@/service/session'
import { dayOf, stampOf } from '@/kit/dates'

export interface Watermark {
  /** Who took the photo; the user where nobody is named. */
  userName?: string
  systemName?: string
  subtitle?: string
  /** '1' for a photo of locking, anything else for one of unlocking. */
  lockType?: string
  logo?: string
}

interface Box {
  x: number
  y: number
  width: number
  height: number
}

/** The texts of a photo's watermark. */
export function moment(at: Date) {
  const [year, month, day] = dayOf(at).split('-')
  return {
    time: stampOf(at).slice(11, 16),
    date: `${year}年${month}月${day}日`,
    weekday: `星期${'日一二三四五六'[at.getDay()]}`,
  }
}

interface Layout extends Record<'panel' | 'badge' | 'time' | 'divider' | 'logo', Box> {
  /**
   * Pixels per unit of length: 1 on a photo 750 wide, 4 on one 3000 wide, less where long texts
   * forced a smaller layout.
   */
  u: number
  /** Sizes of the two fonts. */
  large: number
  small: number
}

interface Texts {
  userName: string
  weekday: string
  systemName: string
  subtitle: string
}

/** Where everything goes on a photo of a size. All lengths follow its width, and are smaller where a name is very long. */
export function layOut(
  photo: Size,
  texts: Texts,
  measure: (text: string, size: number) => number,
  u = photo.width / 750,
): Layout {
  const large = Math.round(28 * u)
  const small = Math.round(26 * u)
  // Reaches to the end of the longer line: the name starts 210 units in, after badge and time (90
  // + 100) and a gap of 20, the weekday 220 units in.
  const left = Math.max(210 * u + measure(texts.userName, large), 220 * u + measure(texts.weekday, small))
  // The logo (70) and a gap of 20 come before the longer of the two texts.
  const right = 90 * u + Math.max(measure(texts.systemName, large), texts.subtitle ? measure(texts.subtitle, small) : 0)
  // The second line starts 64 units down and takes one and a half font sizes; the logo needs at
  // least 70.
  const height = Math.max(64 * u + Math.ceil(1.5 * small), 70 * u)
  // 46 is the divider (6) with 20 on either side, 40 the padding at both ends of the panel.
  const width = Math.max(716 * u, left + 46 * u + right + 40 * u)
  // One pass may not be enough, as font sizes are rounded and can round up. A 14-character name on
  // a 750 photo needs 974, then about 759 at u = 0.77, and fits at the third try.
  if (width > photo.width) return layOut(photo, texts, measure, (u * photo.width) / width)
  const panel: Box = {
    x: (photo.width - width) / 2,
    y: photo.height - 20 * u - height - 40 * u,
    width,
    height: height + 40 * u,
  }
  const x = panel.x + 20 * u
  const y = panel.y + 20 * u
  const badge: Box = { x, y, width: 90 * u, height: 50 * u }
  const divider: Box = { x: x + left + 20 * u, y, width: 6 * u, height }
  const logo: Box = { x: divider.x + 26 * u, y: y + (height - 70 * u) / 2, width: 70 * u, height: 70 * u }
  return { u, large, small, panel, badge, time: { ...badge, x: x + 90 * u, width: 100 * u }, divider, logo }
}

/** Stamps a photo with who took it, when and for what. A photo that cannot be stamped is returned as it is. */
export async function addWatermark(photo: File, options: Watermark = {}): Promise<File> {
  try {
    const size = await measurePicture(photo)
    const scale = drawableScale(size)
    // The panel is laid out for the scaled size, since that is the picture it ends up on.
    const over = await drawPanel(scaled(size, scale), options)
    const stamped = await redrawPicture(photo, { scale, type: 'image/jpeg', quality: 0.92, over })
    // The content is now JPEG, so the ending follows: "a.png" becomes "a.jpg", and a name without
    // an ending gets one.
    return new File([stamped], photo.name.replace(/(\.\w+)?$/, '.jpg'), { type: stamped.type })
  } catch {
    return photo
  }
}

/** Draws only the strip of the photo that the panel stands on. */
async function drawPanel(photo: Size, options: Watermark) {
  const { userName = me()?.realname ?? '', systemName = 'Korvane', subtitle = '', lockType = '1' } = options
  const { time, date, weekday } = moment(new Date())
  const canvas = document.createElement('canvas')
  const pen = canvas.getContext('2d')!
  const font = (size: number) => `${size}px sans-serif`
  // The font must be set before measuring. A width of 0 falls back to one font size per character.
  const measure = (text: string, size: number) => {
    pen.font = font(size)
    return pen.measureText(text).width || text.length * size
  }
  const at = layOut(photo, { userName, weekday, systemName, subtitle }, measure)
  const { u, large, small, badge, divider, logo } = at
  const top = Math.floor(at.panel.y)
  // Sizing a canvas resets its context, so this comes after the measuring and before the shift
  // below, which lets everything be drawn in the photo's coordinates.
  Object.assign(canvas, { width: photo.width, height: photo.height - top })
  pen.translate(0, -top)

  const fill = ({ x, y, width, height }: Box, style: string | CanvasGradient, corners: number[]) => {
    pen.fillStyle = style
    round(pen, { x, y, width, height }, corners)
    pen.fill()
  }
  const shade = (x: number, y: number) => {
    const gradient = pen.createLinearGradient(badge.x, badge.y, badge.x + x, badge.y + y)
    gradient.addColorStop(0, '#0081ff')
    gradient.addColorStop(1, '#1cbbb4')
    return gradient
  }
  const write = (
    text: string,
    size: number,
    x: number,
    y: number,
    how: { color?: string; align?: CanvasTextAlign; base?: CanvasTextBaseline } = {},
  ) => {
    // The pen keeps its settings between calls, so every one is set anew, defaults included.
    Object.assign(pen, {
      font: font(size),
      fillStyle: how.color ?? '#fff',
      textAlign: how.align ?? 'left',
      textBaseline: how.base ?? 'middle',
    })
    pen.fillText(text, x, y)
  }
  const center = ({ x, y, width, height }: Box) => [x + width / 2, y + height / 2] as const

  fill(at.panel, 'rgba(0, 0, 0, 0.4)', [10 * u, 10 * u, 10 * u, 10 * u])
  fill(badge, shade(badge.width, 0), [8 * u, 0, 0, 8 * u])
  write(lockType === '1' ? '上锁' : '解锁', large, ...center(badge), { align: 'center' })
  // Rounded on the right only, as the badge is on the left, so the two join into one shape.
  fill(at.time, '#fff', [0, 8 * u, 8 * u, 0])
  write(time, large, ...center(at.time), { color: '#000', align: 'center' })
  write(userName, large, badge.x + 210 * u + 10, center(badge)[1])

  const second = badge.y + 64 * u
  write(date, small, badge.x + 100 * u, second, { align: 'center', base: 'top' })
  write(weekday, small, badge.x + 220 * u, second, { base: 'top' })

  fill(divider, shade(0, divider.height), [4 * u, 4 * u, 4 * u, 4 * u])
  // Awaited so that the logo is on the canvas before the bitmap is taken from it.
  await drawLogo(pen, logo, 8 * u, options.logo)
  const [, middle] = center(logo)
  const text = logo.x + 90 * u
  if (subtitle) {
    const apart = (6 * u + small) / 4
    write(systemName, large, text, middle - apart, { base: 'bottom' })
    write(subtitle, small, text, middle + apart + 3 * u, { base: 'top' })
  } else write(systemName, large, text, middle)
  return { drawing: await createImageBitmap(canvas), top }
}

/** A box with a radius for each corner, from the upper left one clockwise. */
function round(pen: CanvasRenderingContext2D, { x, y, width, height }: Box, [a, b, c, d]: number[]) {
  // Starts past the first corner, because the last `arcTo` rounds that corner and ends here. Each
  // `arcTo` also draws the straight edge leading to its curve.
  pen.beginPath()
  pen.moveTo(x + a!, y)
  pen.arcTo(x + width, y, x + width, y + height, b!)
  pen.arcTo(x + width, y + height, x, y + height, c!)
  pen.arcTo(x, y + height, x, y, d!)
  pen.arcTo(x, y, x + width, y, a!)
  pen.closePath()
}

async function drawLogo(pen: CanvasRenderingContext2D, box: Box, radius: number, address = 'logo.svg') {
  // A logo that cannot be read leaves its place blank; a rejection would reach `addWatermark` and
  // cost the photo its whole watermark.
  const image = await readPicture(address).catch(() => undefined)
  if (!image) return
  // The clip lasts until `restore`; without that, the system name written next to the logo would
  // be cut off.
  pen.save()
  round(pen, box, [radius, radius, radius, radius])
  pen.clip()
  pen.drawImage(image, box.x, box.y, box.width, box.height)
  pen.restore()
}
