/** The certificate that each type of course earns, by the name on its button. */
const names: Record<string, string> = { 3: '翻机合格证', 10: '合格证' }

/** The certificate of a student's record; undefined if it has earned none. */
export function certificateOf({ trainingType, passStatus }: { trainingType?: unknown; passStatus?: unknown }) {
  const name = names[String(trainingType)]
  return name && passStatus == 1 ? { name, isFlipMachine: trainingType == 3 } : undefined
}
