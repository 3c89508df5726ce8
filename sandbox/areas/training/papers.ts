import { idOf } from '../../core/ids'

/** A question, its right answer, and a wrong one. */
type Question = [text: string, right: string, wrong: string]

const paper = (examName: string, questions: Question[]) => ({ id: idOf(`paper ${examName}`), examName, questions })

/** The exam papers of the e-learning site. */
export const papers = [
  paper('危险作业安全考试', [
    ['动火作业前必须先做什么？', '办理作业票并检测气体', '直接开始作业'],
    ['有限空间作业时监护人应在哪里？', '始终守在入口处', '可以暂时离开'],
    ['高处作业的安全带应怎样系挂？', '高挂低用', '低挂高用'],
  ]),
  paper('入厂安全考试', [
    ['在厂区内应走哪里？', '人行通道', '最近的路'],
    ['进入煤气区域须携带什么？', '煤气报警仪', '打火机'],
    ['听到煤气报警应向哪里撤离？', '上风方向', '下风方向'],
  ]),
  paper('翻车机操作考试', [
    ['翻车前应确认什么？', '车内和周围无人', '车号是否连续'],
    ['检修翻车机前应做什么？', '停电并上锁挂牌', '口头通知即可'],
  ]),
]
