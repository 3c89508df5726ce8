import { tip } from '@/kit/action/tip'

/** What a button without an action answers. As a form's last validation, it stops the submit that passed the others. */
export function notBuilt() {
  tip.toast('该功能暂未实现')
  return false
}
