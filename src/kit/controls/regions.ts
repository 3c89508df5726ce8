/** A province, a city or a district, by its official code. */
export interface Region {
  value: string
  text: string
  children?: Region[]
}

/** Reads regions.txt: a line for each province, then one for each of its cities with their districts. */
function read(text: string): Region[] {
  const provinces: Region[] = []
  for (const line of text.trim().split('\n')) {
    const [code = '', name = '', ...districts] = line.split(' ')
    const region: Region = { value: code.padEnd(6, '0'), text: name, children: [] }
    if (code.length === 2) provinces.push(region)
    else {
      region.children = districts.map((one) => ({ value: code + one.slice(0, 2), text: one.slice(2) }))
      provinces[provinces.length - 1]!.children!.push(region)
    }
  }
  return provinces
}

let loaded: Region[] | undefined

/** The whole country. It is fetched when a form first needs it. */
export const loadRegions = async () => (loaded ??= read((await import('./regions.txt?raw')).default))

/** A district with what it lies in, from the province down; nothing for an unknown code. */
export function regionPath(all: Region[], code: string): Region[] {
  const province = all.find(({ value }) => value.slice(0, 2) === code.slice(0, 2))
  const city = province?.children!.find(({ value }) => value.slice(0, 4) === code.slice(0, 4))
  const district = city?.children!.find(({ value }) => value === code)
  return district ? [province!, city!, district] : []
}

/** "湖北省/武汉市/青山区" */
export const regionText = (all: Region[], code: string) =>
  regionPath(all, code)
    .map(({ text }) => text)
    .join('/')
