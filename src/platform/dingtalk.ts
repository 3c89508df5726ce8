/** What the DingTalk client offers to the pages inside it, as far as this app uses it. */
interface DingTalk {
  ready(run: () => void): void
  runtime: {
    permission: {
      requestAuthCode(options: { corpId: string; onSuccess(answer: { code: string }): void; onFail(): void }): void
    }
  }
  biz: {
    util: {
      scan(options: { type: 'qr'; onSuccess(answer: { text: string }): void; onFail(): void }): void
    }
  }
}

declare global {
  interface Window {
    dd?: DingTalk
  }
}

/** Asks the DingTalk client who uses it. Nothing where it doesn't tell. */
export const dingtalkCode = (corpId: string) =>
  new Promise<string | undefined>((resolve) => {
    const dd = window.dd
    if (!dd) return resolve(undefined)
    dd.ready(() =>
      dd.runtime.permission.requestAuthCode({
        corpId,
        onSuccess: ({ code }) => resolve(code),
        onFail: () => resolve(undefined),
      }),
    )
  })

/** The DingTalk client's own scanner. It doesn't tell a failure from a user who gave up. */
export const dingtalkScan = () =>
  new Promise<string | undefined>((resolve) => {
    const dd = window.dd
    if (!dd) return resolve(undefined)
    dd.ready(() =>
      dd.biz.util.scan({ type: 'qr', onSuccess: ({ text }) => resolve(text), onFail: () => resolve(undefined) }),
    )
  })
