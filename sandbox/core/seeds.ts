/** Seeds that run after all areas have loaded, because they use several: approvals under way, signatures given. */
const seeds: (() => void)[] = []

/** Registers a seed. It runs at the start and after each reset. */
export const seed = (run: () => void) => seeds.push(run)

export const runSeeds = () => seeds.forEach((run) => run())
