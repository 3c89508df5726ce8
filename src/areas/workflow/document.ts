import { isBackEnd } from '@/service/http'
import { settings } from '@/service/settings'
import type { NodeInfo, TaskFormContext } from './records'

export interface TaskDocument {
  /** An outside page, or '' where a form of ours shows the document. */
  frame: string
  /** The path whose last part names the form. */
  form: string
  context: TaskFormContext
}

interface TaskParams {
  taskId: string
  instanceId: string
  token: string
}

/** The parameters behind a path's first "?", not decoded. */
function urlParams(path: string): Record<string, string> | undefined {
  if (path.indexOf('?') < 1) return undefined
  const pairs = path
    .split('?')[1]!
    .split('&')
    .filter((part) => part.includes('='))
    .map((part) => [part.slice(0, part.indexOf('=')), part.slice(part.indexOf('=') + 1)])
  return Object.fromEntries(pairs)
}

/**
 * Turns the path that a node keeps for its form into what shows the document. "?edit" makes a form of ours editable,
 * but for online forms, which have another form for that.
 */
export function documentOf(node: NodeInfo, { taskId, instanceId, token }: TaskParams): TaskDocument {
  const mobile = node.formUrlMobile ?? ''
  const editable = !mobile.includes('online') && mobile.includes('?edit')
  const path = editable ? mobile.slice(0, mobile.indexOf('?')) : mobile || (node.formUrl ?? '')
  const extendUrlParams = urlParams(path)
  const address = path.replaceAll('{{DOMAIN_URL}}', () => settings.apiUrl).replaceAll('{{TASKID}}', () => taskId)
  // whoever starts a process says where its document lies, and would get the sessions of all who approve it
  const filled = isBackEnd(address) ? address.replaceAll('{{TOKEN}}', () => token) : address
  return {
    frame: /^https?:\/\//.test(filled) ? filled : '',
    form: extendUrlParams ? path.slice(0, path.indexOf('?')) : path,
    context: {
      dataId: node.dataId,
      taskId,
      taskDefKey: node.taskDefKey,
      procInsId: instanceId,
      tableName: node.tableName ?? '',
      permissionList: node.permissionList ?? [],
      vars: node.records ?? {},
      disabled: !editable,
      ...(extendUrlParams && { extendUrlParams }),
    },
  }
}
