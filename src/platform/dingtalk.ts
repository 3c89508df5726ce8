/** What the DingTalk client offers to the pages inside it, as far as this app uses it. */
interface DingTalk {
  ready(run: () => void): void
  runtime: {
    permission: {
      requestAuthCode(options: { corpId: string; onSuccess(answer: { code: string }): void; onFail(): void }): void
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
