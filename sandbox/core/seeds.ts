/** What only happens once all areas are there: runs that are under way, people who have signed. */
const seeds: (() => void)[] = []

/** Tells a part of the plant's story, at the start and after each reset. */
export const seed = (tell: () => void) => seeds.push(tell)

export const runSeeds = () => seeds.forEach((tell) => tell())
