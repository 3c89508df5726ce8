/*
 * Fills the permit store with example permits of several firms in different states of approval.
 * The seed callback at the end decides which kind, company, state, job and day go together, and
 * addSeededPermit carries it out: it moves the clock, has write build the permit from jobsOf and
 * the kind's field names, gives it a fixed id, stores its measures under that id and takes its
 * approval run as far as the state asks. seededPermit builds the same id again from kind, company
 * and state, which is how the permits of one repair are found and linked at the end.
 */
import { kinds, type Company, type PermitKind, type PermitKindName } from '@/areas/permits/catalogue'
import { isSpecial, permitProcess } from '@/areas/permits/companies'
import { firmMeasures, specialMeasures } from '@/areas/permits/measureLists'
import { measuresToSave, serialsOf } from '@/areas/permits/measures'
import type { Permit } from '@/areas/permits/records'
import { at, clock } from '../../core/clock'
import { depart, departTexts } from '../../core/departs'
import { picture, seedFile } from '../../core/files'
import { advance, openTasks, startRun } from '../../core/flows'
import { idOf } from '../../core/ids'
import { who } from '../../core/plant'
import { seed } from '../../core/seeds'
import { permitFlows } from './flows'
import { addPermit, voidPermit } from './answers'
import { keepMeasures, permits, nextNumber } from './store'

/** The fields that all seeded permits of a kind have in common, and the jobs that they are for. */
const jobsOf: Record<PermitKindName, [common: Partial<Permit>, ...jobs: [place: string, content: string][]]> = {
  fire: [
    {
      workLevel: '1',
      fireWay: '1,3',
      personCertificate: '何志强 T420106198510071007',
      guardianName: '赵海涛',
      riskIdent: '火灾,灼烫,中毒和窒息',
    },
    ['热风炉平台', '2号助燃风机轴承座切割、焊接'],
    ['煤气除尘间', '放散管支架补焊'],
    ['氧气球罐区', '爬梯护笼焊接加固'],
    ['转炉炉前平台', '护栏立柱更换'],
  ],
  limit: [
    {
      workLevel: '1',
      mediumName: '高炉煤气',
      guardianName: '赵海涛',
      workerInName: '何志强,马俊',
      riskIdent: '中毒和窒息,机械伤害',
    },
    ['2号助燃风机风箱', '进入风箱检查叶轮、清除积灰'],
    ['3号布袋除尘箱体', '更换破损滤袋'],
    ['循环水池', '池底清淤'],
    ['1号空分冷箱', '珠光砂检查'],
  ],
  high: [
    {
      dangerHighLevel: '0',
      workHeight: '4.5米',
      observerInName: '赵海涛',
      workerInName: '何志强',
      workBlameName: '周建国',
      riskIdent: '高处坠落,物体打击',
    },
    ['热风炉平台', '更换照明灯具'],
    ['煤气除尘间', '屋面彩钢板修补'],
    ['氧气球罐区', '罐顶安全阀拆装'],
    ['1号变电所', '外墙桥架敷设'],
  ],
  lift: [
    {
      workLevel: '0',
      slingName: '25吨汽车吊、钢丝绳',
      weight: '3.2',
      liftWorkerInName: '何志强',
      guardianName: '赵海涛',
      commandUserName: '周建国',
      riskIdent: '起重伤害,物体打击',
    },
    ['热风炉平台', '2号助燃风机转子吊出'],
    ['1号变电所', '变压器就位'],
    ['氧气球罐区', '汽化器吊装'],
    ['转炉炉前平台', '氧枪备件吊运'],
  ],
  gas: [
    {
      workLevel: '2',
      guardian: '周建国',
      worker: '1005,1007',
      workerName: '赵海涛,何志强',
      belongDepart: '能源动力厂',
      riskIdent: '中毒和窒息,其他爆炸',
    },
    ['', '2号高炉净煤气管道停气吹扫、送气置换'],
    ['', '热风炉煤气切断阀更换'],
    ['', '煤气排水器清理'],
  ],
  electric: [
    {
      workLevel: '0',
      inAndPower: '2号检修电源箱 30kW',
      workVol: '380V',
      equipAndPower: '电焊机 22kW',
      electricUser: '何志强',
      guardianName: '赵海涛',
      guardPerson: '赵海涛',
      guardian: '周建国',
      workerIn: '吴敏',
      workerInCertNo: 'T420106198510041004',
      analyzeRes: '触电,火灾',
    },
    ['热风炉平台', '风机检修电焊机接电'],
    ['煤气除尘间', '检修照明接电'],
    ['氧气球罐区', '试压泵接电'],
    ['转炉炉前平台', '轴流风机接电'],
  ],
  dig: [
    {
      workLevel: '0',
      workDetail: '长12米、宽0.8米、深1.1米，人工开挖',
      guardPerson: '赵海涛',
      guardian: '周建国',
      result: '坍塌,触电',
    },
    ['1号变电所北侧', '电缆沟开挖'],
    ['2号高炉东路', '消防水管漏点开挖'],
    ['氧气球罐区', '接地网改造'],
    ['原料场', '排水沟修复'],
  ],
  blind: [
    {
      workLevel: '0',
      workType: '0',
      medium: '高炉煤气',
      temperature: '35℃',
      press: '12kPa',
      material: 'Q235B',
      model: 'DN800',
      diskNo: 'MB-017',
      workerIn: '何志强',
      guardPerson: '赵海涛',
      guardian: '周建国',
      result: '中毒和窒息,火灾',
    },
    ['', '2号热风炉煤气支管'],
    ['', '除尘器出口煤气管'],
    ['', '氮气总管'],
    ['', '焦炉煤气点火管'],
  ],
  block: [
    {
      workLevel: '0',
      involveDeparts: '炼铁厂、保卫部',
      workDetail: '封闭东半幅约60米，车辆由北路绕行',
      guardPerson: '赵海涛',
      guardian: '周建国',
      result: '车辆伤害',
    },
    ['', '2号高炉东路吊车占道'],
    ['', '厂区主干道路面修补'],
    ['', '球罐区门前管廊检修'],
    ['', '原料场道口铁轨更换'],
  ],
}

/** The last three are approved work that has gone on, on the site. */
export type State = 'written' | 'running' | 'approved' | 'void' | 'working' | 'stopped' | 'finished'
/**
 * The seed loop deals these out to 'kb', 'rw' and 'pj' by an index modulo 3. The length has to
 * match that 3: a fourth state would not be reached, and with two the index could point past the
 * end.
 */
const states: State[] = ['running', 'approved', 'written']

/** The id of a seeded permit. Special work has one in each state; of the other firms, 'approved' may be missing. */
export const seededPermit = (name: PermitKindName, company: Company, state: State) =>
  idOf(`permit ${name} ${company} ${state}`)

/**
 * The account that applies in each company. Its department becomes the applying unit on the
 * permit, so 'tx' and 'kb', which share an account, show the same unit.
 */
const applicants: Record<Company, string> = { tx: '1002', kb: '1002', pj: '1011', rw: '1012', zd: '1003' }

/** What the gas firm measures for itself. */
const measured: Partial<Record<PermitKindName, () => Partial<Permit>>> = {
  // These are functions so that at() runs when a permit is written, inside the moved clock, and
  // not once when the module loads.
  fire: () => ({ analyzeTime: at(0, '08:50'), mainGas: '氢气', gasConcentration: '0.05%', analyzer: '吴敏' }),
  limit: () => ({
    refToxicGasName: '一氧化碳 ≤24 ppm',
    refCombustibleGas: '氢气 ≤0.5%',
    refOxygenContent: '19.5-21%',
    realToxicGasName: '一氧化碳 2 ppm',
    realCombustibleGas: '氢气 0%',
    realOxygenContent: '20.8%',
    sampleTime: at(0, '08:40'),
    analyzeLocation: '人孔内1米',
    analyzer: '吴敏',
  }),
}

/**
 * Builds a permit from the texts of its kind and adds it. It has to run inside clock.during,
 * because the number carries the day at which the clock then stands.
 */
function write(kind: PermitKind, company: Company, job: number) {
  const [common, ...jobs] = jobsOf[kind.name]
  // The job number wraps round: 'gas' has three jobs, so job 3 becomes 3 % 3 = 0 and repeats its
  // first one, while a kind with four jobs gets its last.
  const [place, content] = jobs[job % jobs.length]!
  // Kinds keep unit, place, content, start and end under different names; fields tells which, and
  // the computed keys below write to them.
  const { fields, name } = kind
  const user = who(applicants[company])
  const unit = departTexts(user.orgCode)
  // Later entries win over earlier ones, so common has to come first: a fire permit of a firm
  // other than 'tx' starts with fireWay '1,3' and ends with the words '电焊、气割'. A condition that
  // doesn't hold spreads false or undefined, which adds no keys. workDepart is a department id for
  // 'gas' and a name for the other kinds.
  const body = {
    ...common,
    company,
    applyDate: at(0, '07:30'),
    applyDepart: unit,
    [fields.unit]: unit,
    ...(fields.place && { [fields.place]: place }),
    [fields.content]: content,
    [fields.start]: at(0, '09:00'),
    [fields.end]: at(2, '17:00'),
    workDepart: name === 'gas' ? depart('检修公司').id : '检修公司',
    workUnit: '检修公司',
    workDepartHead: '1002',
    workDepartHeadName: '周建国',
    belongClassPerson: '1003',
    belongClassPersonName: '陈立新',
    skipProcess: 0,
    ...(company === 'tx' && name !== 'gas' && { measureVerifier: '1005', measureVerifierName: '赵海涛' }),
    ...(company !== 'tx' &&
      name === 'fire' && {
        fireWay: '电焊、气割',
        analysisTime1: at(0, '08:40'),
        gasName1: '一氧化碳',
        analysisResult1: '6 ppm',
        analysisPerson1: '吴敏',
      }),
    ...(company === 'pj' && measured[name]?.()),
    ...(['blind', 'dig', 'block'].includes(name) && { file: picture(`sketch-${name}`, '位置简图') }),
    ...(company === 'kb' && {
      measureFile: seedFile(
        '/group1/korvane/seed/作业方案.txt',
        'text/plain; charset=utf-8',
        '作业前清场，专人监护，完工后复查。',
      ),
    }),
  }
  return addPermit(kind, { licenseNo: nextNumber(kind), ...body }, user)
}

/**
 * Adds one permit as if it had been applied for at 07:30, the given number of days from today;
 * negative days lie in the past. Calling it twice with the same kind, company and state would give
 * two permits one id. 'working', 'stopped' and 'finished' pass the same full approval as
 * 'approved', and nothing in here takes them further.
 */
export function addSeededPermit(kind: PermitKind, company: Company, state: State, job: number, days: number) {
  clock.during(at(days, '07:30'), () => {
    const permit = write(kind, company, job)
    // The fixed id has to be in place before the measures and the run are made, as both are filed
    // under it.
    permit.id = seededPermit(kind.name, company, state)
    // Measures marked as other are left out. 'tx' passes the serials of the whole list, the
    // remaining companies, 'zd' included, those of its first three.
    const list = (isSpecial(company) ? specialMeasures : firmMeasures)[kind.name].filter(({ other }) => !other)
    keepMeasures(permit.id, measuresToSave(list, { serials: serialsOf(company === 'tx' ? list : list.slice(0, 3)) }))
    if (state === 'void') voidPermit(permit, permit.createBy!)
    // Neither a written nor a void permit gets a run; the void one goes straight from written to
    // void.
    if (state === 'written' || state === 'void') return
    const run = startRun(permitFlows[kind.name], permit.id, permit.createBy!, permitProcess(kind).start(permit))
    // The first task is the applicant's own submission, so it is advanced in the name of the
    // starter. A 'running' permit then stays with whoever comes next.
    advance(openTasks(run)[0]!, run.starter, '提交申请')
    if (state === 'running') return
    // Signs one task after another in the name of its holder until the run is no longer open. The
    // open tasks are read anew in each round, since an advance changes which ones are waiting.
    while (run.state === 'open') {
      const [task] = openTasks(run)
      advance(task!, task!.holder, '措施已落实，同意')
    }
  })
}

seed(() => {
  kinds.forEach((kind, nth) => {
    addSeededPermit(kind, 'tx', 'void', 3, -35)
    addSeededPermit(kind, 'tx', 'running', 1, -20)
    if (kind.name !== 'gas') {
      for (const [firm, company] of (['kb', 'rw', 'pj'] as const).entries()) {
        // The three firms get three different states, shifted by one with each kind. For nth 0 the
        // indexes are 2, 3 % 3 = 0 and 4 % 3 = 1, so 'kb' is written, 'rw' running and 'pj'
        // approved; for nth 1 'kb' is running. Their jobs are 1, 2 and 3, on days -28, -27 and
        // -26.
        addSeededPermit(kind, company, states[(nth + firm + 2) % 3]!, firm + 1, -28 + firm)
      }
    }
    if (kind.name === 'limit') addSeededPermit(kind, 'zd', 'approved', 2, -5)
    addSeededPermit(kind, 'tx', 'written', 2, -2)
    // Job 0 of 'fire', 'limit' and 'electric' belongs to the same repair, and the link below
    // relies on it. With another job here, unrelated permits would be tied together.
    addSeededPermit(kind, 'tx', 'approved', 0, -1)
  })
  // the repair of the fan takes several permits
  const approved = (name: PermitKindName) => permits.need(seededPermit(name, 'tx', 'approved'))
  // Has to come after the loop, since all three permits must exist by then. The fire permit gets
  // the numbers of the other two, joined by a comma without a space, 'limit' first.
  approved('fire').relevanceNumber = [approved('limit'), approved('electric')].map((one) => one.licenseNo).join()
})
