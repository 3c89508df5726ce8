/*
 * Lets the user tick points from the catalogue of the record's machine and sends them as the
 * record's choice. The catalogue follows the equipment code of the loaded situation, while the
 * choosing itself opens and closes with the points that situation already holds. A submit passes
 * the ticked points together with those on the record, so that the guarded move can refuse if the
 * latter have changed.
 */
import { computed, ref, watch } from 'vue'
import { tip } from '@/kit/action/tip'
import { useAct } from '@/kit/action/useAct'
import { useTicks } from '@/kit/list/ticks'
import { useLoaded, type Loaded } from '@/kit/record/useLoaded'
import { http } from '@/service/http'
import { guarded } from '../guarded'
import type { EnergyPoint } from '../records'
import { asAnswer, readWhole } from '@/service/paging'
import { type Situation } from '../situation'
import { kinds, type KindName } from '../states'
import { choiceMove, mayChoose } from './moves'

/** Choosing which of a machine's points a record locks. */
export function useChoice(situation: Loaded<Situation>, kind: KindName) {
  const equipmentCode = computed(() => situation.data?.record.equipmentCode)

  async function readCatalogue() {
    // without a code the back end would answer the points of every machine
    if (!equipmentCode.value) return []
    return readWhole((paging) => http.get(kinds[kind].catalogue, { equipmentCode: equipmentCode.value, ...paging }))
  }

  const catalogue = useLoaded(() => asAnswer(readCatalogue()))
  watch(equipmentCode, () => {
    catalogue.ready = false
    void catalogue.reload()
  })

  // Points without an energyId are keyed by the object itself, or they would all share one key.
  const ticks = useTicks<EnergyPoint>((point) => point.energyId ?? point)
  const isRedone = ref(false)
  const isAllowed = computed(() => !!situation.data && !situation.stale && mayChoose(kind, situation.data))
  // With 0 points on the record the choice is open at once; with 3 it opens only after redo.
  const isOpen = computed(() => isAllowed.value && (isRedone.value || !situation.data!.points.length))

  type Choice = Record<'chosen' | 'seen', EnergyPoint[]>
  const act = useAct<Choice>({
    ...guarded(situation, ({ chosen, seen }: Choice) => choiceMove(kind, chosen, seen)),
    doneText: '',
    // Reloading comes first: closed earlier, a redone choice would show the old points until the
    // new ones arrive.
    next: () => situation.reload().then(close),
    refusals: {
      other({ message }) {
        tip.toast(message || '操作失败')
        // somebody else may have chosen meanwhile: that choice has to be seen before it is replaced
        isRedone.value = false
      },
    },
  })

  function close() {
    isRedone.value = false
    ticks.set([])
  }

  function send({ points }: Situation) {
    // Ticks that match nothing in the present catalogue drop out here.
    const chosen = (catalogue.data ?? []).filter(ticks.has)
    return chosen.length ? act.run({ chosen, seen: points }) : tip.toast('请按照【安全挂牌信息】选择能量点列表')
  }

  return {
    catalogue,
    ticks,
    isAllowed,
    isOpen,
    buttonText: computed(() => `选择完毕，点击去上锁${ticks.chosen.length ? `（${ticks.chosen.length}）` : ''}`),
    redo: () => (isRedone.value = true),
    send,
  }
}
