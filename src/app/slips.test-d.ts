// Slips that the compiler has to refuse. The type check reads this file; nothing runs it.
import { events } from '@/host/events'
import { open } from '@/host/stack'
import type PageFrame from '@/kit/page/PageFrame.vue'

// @ts-expect-error no such route
void open('ladderDetial')
// @ts-expect-error no such address
void open('/pages/index/indx')
// @ts-expect-error no such route
export const frame: InstanceType<typeof PageFrame>['$props'] = { backTo: 'indx' }
// @ts-expect-error no such event
events.emit('restrat')
