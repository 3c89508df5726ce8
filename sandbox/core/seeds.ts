/** Seeds that run after all areas have loaded, because they use several: approvals under way, signatures given. */
const seeds: (() => void)[] = []

/** Registers a seed. It runs at the start and after each reset. */
export const seed = (tell: () => void) => seeds.push(tell)

export const runSeeds = () => seeds.forEach((tell) => tell())
