// Slips that the compiler has to refuse. The type check reads this file; nothing runs it.
import { events } from '@/host/events'
import { open } from '@/host/stack'
import type PageFrame from '@/kit/page/PageFrame.vue'
import { http } from '@/service/http'

// @ts-expect-error no such route
void open('ladderDetial')
// @ts-expect-error no such address
void open('/pages/index/indx')
// @ts-expect-error no such route
export const frame: InstanceType<typeof PageFrame>['$props'] = { backTo: 'indx' }
// @ts-expect-error no such event
events.emit('restrat')
// @ts-expect-error no such field
void http.post('/dw/gasAnalysisRecord/getGasAnalysisDetail', { mianId: '1' })
// @ts-expect-error no such field beside the file
void http.upload('/dc/safeMeeting/signIn', new File([], ''), { fields: { businessKey: '1', signAddress: '' } })

declare module '@/service/api' {
  interface Api {
    'POST /test/bodiless': null
  }
}
// @ts-expect-error its line declares no body
void http.post('/test/bodiless')
