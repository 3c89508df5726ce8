/*
 * Plays seeded random games between a mounted form, its user, a colleague and an in-memory back
 * end, and expects the stored record and the form to end up with what was entered last. Requests
 * wait in the server's queue until a step or answerAll settles them, so their order and loss are
 * up to the play. Each step is followed by drawn, which lets promises and watchers run before the
 * next.
 */
import { expect, test, vi } from 'vitest'
import { createApp } from 'vue'
import { useLoaded } from '@/kit/record/useLoaded'
import { asWrite, HttpFailure } from '@/service/http'
import { useForm, type Form } from './useForm'

/**
 * Mock factories are hoisted above the file's constants, so the list they fill has to be hoisted
 * as well.
 */
const told = vi.hoisted(() => [] as string[])
vi.mock('@/kit/action/tip', () => {
  const tell = async (text: string) => void told.push(text)
  const busy = (_: string, work: unknown) => work
  return { tip: { success: tell, toast: tell, error: tell, tell, hide() {}, busy, confirm: async () => true } }
})
// With the page open, a clash goes through tellFault, which without a spot on the screen falls
// back to the mocked toast and so lands in told.
vi.mock('@/host/page', () => ({ usePage: () => ({ key: 'permit', isOpen: true }) }))

interface Permit {
  /** The user changes the first two, a colleague the third. */
  measure: string
  place: string
  state: string
}

const choices = { measure: ['on', 'off'], place: ['', '高炉', '转炉'] }

/** Numbers from 0 to 1 that are the same each time. */
function randomFrom(seed: number) {
  let state = seed * 7919
  return () => {
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state)
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)
    // The result stays below 1, so multiplying it by a length and rounding down gives a valid
    // index.
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32
  }
}

async function drawn() {
  for (let nth = 0; nth < 3; nth++) await new Promise(setImmediate)
}

/** A back end that refuses a save now and then, and a connection on which answers come late, overtake each other or get lost. */
function createServer(random: () => number, hasColleague: boolean) {
  const server = {
    record: { measure: 'on', place: '', state: '0' } as Permit,
    answers: [] as ((comes: boolean) => void)[],
    /** Carries out a write whose sender has given it up. */
    finish: () => {},
  }
  const request = (result?: Permit, arrives = true, success = true) =>
    new Promise<any>((resolve, reject) => {
      const answer = { success, code: 200, message: '', result }
      server.answers.push((comes) => (comes && arrives ? resolve(answer) : reject(new HttpFailure())))
    })
  return Object.assign(server, {
    read: () => request({ ...server.record }),
    save({ ...sent }: Permit) {
      // A write still on its way lands before the next one, so it cannot overwrite newer input.
      server.finish()
      const store = () => {
        server.record = sent
        server.finish = () => {}
      }
      const fate = random()
      if (fate < 0.8) store()
      // it would undo what a colleague has saved since, and no client can prevent that
      else if (fate < 0.9 && !hasColleague) server.finish = store
      // Below 0.8 the save is stored and answered with success; from there to 0.95 its answer is
      // lost, though without a colleague one below 0.9 may still be stored later; above 0.95 a
      // refusal arrives.
      return asWrite(request(undefined, fate < 0.8 || fate > 0.95, fate < 0.8))
    },
    async answerAll() {
      while (server.answers.length) {
        for (const answer of server.answers.splice(0)) answer(true)
        await drawn()
      }
    },
  })
}

/** Lets a user, the connection and a colleague do anything in any order. Returns what the user would complain about. */
async function play(seed: number, resendWarning?: false) {
  sessionStorage.clear()
  told.length = 0
  const random = randomFrom(seed)
  const oneOf = <T>(all: T[]) => all[Math.floor(random() * all.length)]!
  const hasColleague = seed % 2 > 0
  const server = createServer(random, hasColleague)

  let form!: Form<Permit>
  function open() {
    const setup = () => {
      form = useForm<Permit>({
        start: () => ({ measure: '', place: '', state: '' }),
        from: useLoaded<Permit>(server.read),
        fill: (stored) => stored,
        send: server.save,
        draft: server.save,
        doneText: '保存成功',
        resendWarning,
      })
      return () => null
    }
    const app = createApp({ setup })
    app.mount(document.createElement('div'))
    return app
  }
  let app = open()
  await server.answerAll()

  const wanted = { ...server.record }
  // A random place in the queue lets answers overtake each other; about one in five is lost.
  const answer = () => server.answers.splice(Math.floor(random() * server.answers.length), 1)[0]?.(random() < 0.8)
  function type() {
    const field = oneOf(['measure', 'place'] as const)
    form.data[field] = wanted[field] = oneOf(choices[field])
  }
  function colleague() {
    if (hasColleague && !form.busy) server.record = { ...server.record, state: (wanted.state += '+') }
  }
  async function reload() {
    server.answers = []
    // Whatever unmounting removes from the storage is put back afterwards, since a page that is
    // reloaded gets no chance to tidy up.
    const kept = { ...sessionStorage }
    app.unmount()
    Object.assign(sessionStorage, kept)
    app = open()
    await server.answerAll()
  }
  const submit = () => void form.submit()
  const keep = () => void form.keep!()
  const steps = [type, type, type, submit, submit, keep, answer, answer, answer, answer, answer, colleague]
  for (let nth = 0; nth < 40; nth++) {
    // The finish function is looked up anew at each step, because a save may have replaced it.
    await (random() < 0.04 ? reload : oneOf([...steps, server.finish]))()
    await drawn()
  }

  server.finish()
  await server.answerAll()
  let isSaved = false
  for (let nth = 0; nth < 9 && !isSaved; nth++) {
    // Awaiting the submit right here would hang, as it needs the answers that answerAll gives.
    const submitting = form.submit()
    await drawn()
    await server.answerAll()
    isSaved = await submitting
  }
  const shown = { ...form.data }
  app.unmount()
  // The colleague changes the state alone, which the user never types in, so a message about
  // others is a false one.
  return { isSaved, stored: server.record, shown, blamed: told.filter((text) => text.includes('他人')), wanted }
}

test.each([
  ['is looked up', undefined],
  ['may go twice', false],
] as const)(
  'whatever gets lost, late or overtaken, a save that %s stores what its user entered last, and blames nobody',
  async (_, resendWarning) => {
    for (let seed = 1; seed <= 300; seed++) {
      const { wanted, ...found } = await play(seed, resendWarning)
      expect(found, `play ${seed}`).toEqual({ isSaved: true, stored: wanted, shown: wanted, blamed: [] })
    }
  },
  60_000,
)
