import { createApp, watch } from 'vue'
import App from './App.vue'
import { isPublic, LOGIN } from '@/host/guard'
import { keepUnderWay, resumeUnderWay, setAside, takeUp } from '@/host/underWay'
import { back, firstAddress, pages, pressBack, reset, startStack, top } from '@/host/stack'
import { tip } from '@/kit/action/tip'
import { loadPage } from './loadPage'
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

/** However many answers say that the session has ended, it ends once. */
async function endSession() {
  if (ending || pages[0]?.path === LOGIN) return
  if (!session.token && top.value && isPublic(top.value.path)) return
  ending = true
  tip.alert('登录已过期')
  await new Promise((resolve) => setTimeout(resolve, 1000))
  if (!isReplaced()) {
    setAside()
    void Logout({ expired: true })
    await reset('login')
  }
  ending = false
  await followOtherTab()
}

/** Somebody else has signed in beside this tab: nothing of the former person stays in it. */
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
  // the token is written last: before it has come, this tab would be left at the sign-in
  addEventListener('storage', ({ key }) => key === ACCESS_TOKEN && reactions.replaced())
  resumeUnderWay()
  startStack()
  keepUnderWay()
  // before the app: a page that has come already stands with it
  watch(() => top.value?.instance.value, hideLaunchScreen, { once: true })
  createApp(App).mount('#app')
  watch(top, (page) => page?.name === 'index' && takeUp() && tip.toast('已恢复未提交的内容'), { immediate: true })

  void onPhoneBackKey(() => {
    if (pressBack()) return true
    const { name, position } = top.value!
    if (name === 'index' || (name === 'login' && !position)) return false
    void back()
    return true
  })
  void onPushTap(() => void reset('myWaitProcess'))
  makeRoomForKeyboard()
  // without a listener iOS shows no touch on a button
  document.addEventListener('touchstart', () => {}, { passive: true })
  if (!('ontouchstart' in window)) void import('@vant/touch-emulator')
}

start().catch((error: unknown) => {
  // there is no app to show it in, so it stands on the bare page
  const words = document.createElement('p')
  words.className = 'broken'
  words.textContent = `应用无法启动: ${error instanceof Error ? error.message : ''}`
  document.getElementById('app')!.append(words)
  void hideLaunchScreen()
})
