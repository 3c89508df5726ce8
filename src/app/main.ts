import { createApp, watch } from 'vue'
import App from './App.vue'
import { isPublic, LOGIN } from '@/host/guard'
import { mayJump } from '@/host/page'
import { restoreInput, restoreOnStart, saveWhenHidden, setPagesAside } from '@/host/savedPages'
import { submitting } from '@/host/setAside'
import { back, firstAddress, pages, pressBack, reset, startStack, top } from '@/host/stack'
import { tip } from '@/kit/action/tip'
import { loadPage } from './loadPage'
import { dropSecondTaps } from './secondTap'
import { onPhoneBackKey } from '@/platform/backKey'
import { makeRoomForKeyboard } from '@/platform/keyboard'
import { onPushTap } from '@/platform/push'
import { ACCESS_TOKEN, openStore } from '@/platform/store'
import { hideLaunchScreen } from '@/platform/system'
import { isWatched } from '@/platform/webView'
import { isReplaced, reactions } from '@/service/http'
import { Logout, resumeSession, session, takeCode } from '@/service/session'
import { loadSettings } from '@/service/settings'
import './style.css'

let ending = false

/** Ends the session once, however many answers report that it has expired. */
async function endSession() {
  if (ending || pages[0]?.path === LOGIN) return
  if (!session.token && top.value && isPublic(top.value.path)) return
  ending = true
  tip.alert('登录已过期')
  await new Promise((resolve) => setTimeout(resolve, 1000))
  if (!isReplaced()) {
    setPagesAside()
    void Logout({ expired: true })
    await reset('login')
  }
  ending = false
  await followOtherTab()
}

/** Another user has signed in from another tab: drops all that this tab holds of the former one. */
async function followOtherTab() {
  if (ending || !isReplaced()) return
  ending = true
  await reset('login')
  resumeSession()
  await reset('index')
  ending = false
  tip.toast('登录账号已变更')
}

async function start() {
  if (isWatched) return
  takeCode()
  // the first page is on its way while the settings are read
  loadPage(firstAddress().split('?')[0]!).catch(() => undefined)
  await Promise.all([loadSettings(), openStore()])
  resumeSession()
  reactions.refused = tip.error
  reactions.expired = () => void endSession()
  reactions.replaced = () => void followOtherTab()
  // the token is written last; reacting to an earlier key would leave this tab at the sign-in page
  addEventListener('storage', ({ key }) => key === ACCESS_TOKEN && reactions.replaced())
  restoreOnStart()
  startStack()
  saveWhenHidden()
  // set up before mounting: a page that has loaded already is drawn at once
  watch(() => top.value?.instance.value, hideLaunchScreen, { once: true })
  createApp(App).mount('#app')
  watch(
    [top, () => submitting.size],
    ([page], [before]) => {
      const isRestored = page?.name === 'index' && restoreInput()
      // what has failed while its user was here comes back beside the words that say why
      if (isRestored && page !== before) tip.toast('已恢复未提交的内容')
    },
    { immediate: true },
  )

  void onPhoneBackKey(() => {
    if (pressBack()) return true
    const { name, position } = top.value!
    if (name === 'index' || (name === 'login' && !position)) return false
    void back()
    return true
  })
  void onPushTap(async () => {
    if (!(await mayJump())) return
    setPagesAside() // shown again with the start page
    await reset('myWaitProcess')
  })
  makeRoomForKeyboard()
  dropSecondTaps()
  // without a listener iOS shows no touch on a button
  document.addEventListener('touchstart', () => {}, { passive: true })
  if (!('ontouchstart' in window)) void import('@vant/touch-emulator')
}

start().catch((error: unknown) => {
  // the app did not mount, so the message goes straight into the document
  const words = document.createElement('p')
  words.className = 'broken'
  words.textContent = `应用无法启动: ${error instanceof Error ? error.message : ''}`
  document.getElementById('app')!.append(words)
  void hideLaunchScreen()
})
