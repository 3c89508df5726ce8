/*
 * Draws promise letters as SVG pictures and stores them as files. Loading the module puts the
 * empty letters under fixed paths; signLetter draws the same text again with a signature and a day
 * and stores it under a new path, so the empty letter stays as it is.
 */
import { readFile, seedFile } from './files'
import { newId } from './ids'

/** What the plant's promise letters say. */
const letters = {
  '1': {
    title: '安全承诺书',
    lines: [
      '我已接受安全教育，清楚本岗位的风险和防范措施。',
      '在工作中我郑重承诺：',
      '一、严格遵守安全生产法律法规和公司规章制度；',
      '二、不违章指挥、不违章作业、不违反劳动纪律；',
      '三、正确穿戴劳动防护用品，作业前确认安全；',
      '四、发现隐患立即报告并采取措施；',
      '五、不伤害自己，不伤害他人，不被他人伤害，',
      '　　保护他人不受伤害。',
    ],
  },
  '2': {
    title: '零违章承诺书',
    lines: [
      '我已学习公司违章管理规定，自愿做出零违章承诺：',
      '一、上岗前不饮酒，不带情绪上岗；',
      '二、未办理作业票，不进行危险作业；',
      '三、未断电上锁挂牌，不检修设备；',
      '四、未检测气体，不进入有限空间；',
      '五、高处作业必系安全带；',
      '六、发现他人违章，及时制止。',
      '如有违反，愿意接受公司处理。',
    ],
  },
  '3': {
    title: '外委相关方人员临时进厂安全承诺书',
    lines: [
      '我因工作需要临时进入厂区，已被告知厂区的危险',
      '和有害因素，并郑重承诺：',
      '一、服从现场管理，在指定区域和路线内活动；',
      '二、正确穿戴安全帽等劳动防护用品；',
      '三、不触碰设备、阀门和电气开关；',
      '四、不吸烟，不携带火种进入禁火区；',
      '五、遇到紧急情况，听从指挥撤离。',
    ],
  },
}

export type Letter = keyof typeof letters

/**
 * The foot goes in as ready SVG, and below is the text after the date label. Lines start at 230
 * and lie 58 apart, so an eighth one stands at 230 + 7 * 58 = 636, well above the signature label
 * at 900.
 */
function draw(letter: Letter, foot = '', below = ''): string {
  const { title, lines } = letters[letter]
  const text = lines.map((line, at) => `<text x="70" y="${230 + at * 58}">${line}</text>`).join('')
  return `<svg xmlns="http://www.w3.org/2000/svg" width="900" height="1240" fill="#222" font-family="sans-serif" font-size="30"><path fill="#fff" d="M0 0h900v1240H0z"/><path d="M40 40h820v1160H40z" fill="none" stroke="#0650bd" stroke-width="4"/><text x="450" y="140" font-size="${title.length > 10 ? 38 : 50}" font-weight="700" text-anchor="middle">${title}</text>${text}<text x="70" y="900">承诺人：</text>${foot}<text x="70" y="1140">日期：${below}</text></svg>`
}

/** The empty letters lie where every client looks for them. */
seedFile('/group1/korvane/temp/20260107095819206.JPG', 'image/svg+xml', draw('1'))
// The type given here tells what the bytes are: SVG, whatever the path ends in.
seedFile('/group1/korvane/png/20240723161756.png', 'image/svg+xml', draw('2'))
seedFile('/group1/korvane/temp/外委人员临时进厂承诺书模板.jpg', 'image/svg+xml', draw('3'))

/** Puts a stored signature under a letter and returns the letter's path. */
export function signLetter(letter: Letter, signature: string, day: string): string {
  const file = readFile(signature)
  const address = file ? `data:${file.type};base64,${Buffer.from(file.bytes).toString('base64')}` : ''
  // drawn on a phone held sideways, a signature lies on its side
  const turned = file?.type === 'image/png'
  // Both places cover the same box, 200 to 760 across and 850 to 1090 down: rotating by -90 takes
  // a point (x, y) to (y, -x), so x from -1090 to -850 becomes the height.
  const place = turned
    ? 'x="-1090" y="200" width="240" height="560" transform="rotate(-90)"'
    : 'x="200" y="850" width="560" height="240"'
  const image = `<image href="${address}" ${place}/>`
  return seedFile(`/group1/korvane/letters/${newId()}.svg`, 'image/svg+xml', draw(letter, image, day))
}
