/*
 * Holds which accounts are bound to which operation desk, as operators or as electricians. The
 * staff table is flattened into one row per desk and account, and both staffOf and the routes read
 * those rows. The lock-out flow uses staffOf to decide whom a record waits for.
 */
import { on } from '../../core/answers'
import { idOf } from '../../core/ids'
import { who } from '../../core/plant'
import { records } from '../../core/records'

/** New records belong to the first. The last has nobody bound to it. */
export const operationDesks = ['2号高炉', '1号变电所', '转炉炉前', '原料场', '煤气柜区']

export const OPERATOR = '2'
export const ELECTRICIAN = '3'

const staff: [desk: string, operators: string, electricians: string][] = [
  ['2号高炉', '1021 1022', '1004 1026'],
  ['1号变电所', '1024', '1004'],
  ['转炉炉前', '1027 1030', '1029'],
  ['原料场', '1025 1028', '1032'],
]

/**
 * One account may serve several desks, as 1004 does, so the id joins desk and account. The type is
 * not part of it, so list an account only once per desk.
 */
const bind = (operationDesk: string, operatorType: string, accounts: string) =>
  accounts.split(' ').map((operator) => ({
    id: idOf(`desk ${operationDesk} ${operator}`),
    operationDesk,
    operatorType,
    operator,
    operatorName: who(operator).realname,
  }))

const bindings = records({
  seed: () =>
    staff.flatMap(([desk, operators, electricians]) =>
      bind(desk, OPERATOR, operators).concat(bind(desk, ELECTRICIAN, electricians)),
    ),
})

/** The accounts of a desk's operators or electricians. */
export const staffOf = (desk: string | null | undefined, type: string) =>
  bindings.rows.filter((one) => one.operationDesk === desk && one.operatorType === type).map(({ operator }) => operator)

on('GET /el/devicePlaqueRelation/list', (call) => bindings.page(call))

on('GET /el/devicePlaqueRelation/getOperatorPermis', (call) => {
  // The caller may be bound to several desks, and one binding of a type is enough for its
  // permission.
  const own = bindings.find(call, ({ operator }) => operator === call.user.username)
  const isBoundAs = (type: string) => own.some(({ operatorType }) => operatorType === type)
  return { electric: isBoundAs(ELECTRICIAN), mechanical: isBoundAs(OPERATOR) }
})
