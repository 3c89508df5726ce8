/*
 * Gives the seeded coal-gas permits their purge sheets. The plan of targets becomes rows in
 * planned, which also marks the permit and keeps the sheet on it; this happens for a running, an
 * approved and a finished permit. The finished one then has its rows filled in by done and passed
 * to recordPurge, under a clock set back to the day of the work.
 */
import { kindNamed } from '@/areas/permits/catalogue'
import type { GasPermit, PurgeRecordRow } from '@/areas/permits/coalGas/records'
import { DETECTION, EXPLOSION, nextRow, tables, type Table } from '@/areas/permits/coalGas/sheet'
import { at, clock } from '../../core/clock'
import { picture, seedFile } from '../../core/files'
import { who } from '../../core/plant'
import { seed } from '../../core/seeds'
import { keepSheet, recordPurge } from './coalGas'
import { permits } from './store'
import { addSeededPermit, seededPermit, type State } from './seed'

/** How the clean-gas line of the second blast furnace is shut off and opened again. */
const plan: Record<Table['key'], [targetName: string, targetName2?: string][]> = {
  purgeBefore: [['2号高炉净煤气总管水封', 'DN1600 眼镜阀']],
  nitrogen: [['N-21 氮气阀', '开']],
  ventBefore: [['管道末端放散阀']],
  gasDetectBefore: [['末端放散管取样口'], ['检修人孔']],
  nitrogen2: [['N-21 氮气阀', '关']],
  gasDetectAfter: [['末端放散管取样口']],
  isolationAfter: [['2号高炉净煤气总管水封', 'DN1600 眼镜阀']],
  explosionTest: [['管道末端取样管']],
  ventAfter: [['管道末端放散阀']],
}

function planned(state: State): GasPermit {
  const permit: GasPermit = permits.need(seededPermit('gas', 'tx', state))
  // The numbering starts again at 1 in each table: the two sampling points of gasDetectBefore
  // become rows 1 and 2, the single nitrogen valve row 1.
  const rows = tables.flatMap((table) =>
    plan[table.key].map(([targetName, targetName2 = ''], nth) =>
      Object.assign(nextRow(table, []), { appendixType: table.key, seqNo: nth + 1, targetName, targetName2 }),
    ),
  )
  permit.gasClean = 1
  permit.measureFile = seedFile(
    '/group1/korvane/seed/吹扫置换方案.txt',
    'text/plain; charset=utf-8',
    '先封水封、关眼镜阀，再通氮气吹扫；取样合格后方可检修。',
  )
  keepSheet(permit, rows)
  return permit
}

/**
 * The item decides what counts as proof: a verdict for the explosion test, a reading with a
 * verdict for gas detection, a photo for the rest. It returns a copy, so the planned row is left
 * as it was.
 */
function done(row: PurgeRecordRow): PurgeRecordRow {
  if (row.itemName === EXPLOSION) return { ...row, qualifiedFlag: '连续三次合格' }
  if (row.itemName !== DETECTION) return { ...row, operatePhoto: picture(`purge-${row.appendixType}`, row.targetName!) }
  return {
    ...row,
    measureValue: row.appendixType === 'gasDetectBefore' ? 'CO 12 ppm' : 'O₂ 0.6%',
    qualifiedFlag: '合格',
  }
}

// The lookup in planned needs the permit to exist, so the finished one is added before its sheet
// is planned.
seed(() => {
  planned('running')
  planned('approved')
  addSeededPermit(kindNamed('gas'), 'tx', 'finished', 1, -9)
  const finished = planned('finished')
  clock.during(at(-9, '15:20'), () =>
    recordPurge(finished, { appendixList: finished.appendixList!.map(done) }, who('1005')),
  )
})
