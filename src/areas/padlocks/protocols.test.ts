// @vitest-environment node
import { createCipheriv, randomBytes } from 'node:crypto'
import { describe, expect, test } from 'vitest'
import { foundDevice, type Characteristic, type FoundDevice } from '@/platform/bluetooth'
import { decryptBlock, encryptBlock, seal, unseal } from './aes'
import { ab2hex, hexToBytes, toBlock } from './bytes'
import * as lplk from './lplk'
import * as sg from './sg'
import { example } from './lplk.fixture'

const device = (values: Partial<FoundDevice>): FoundDevice => ({
  deviceId: 'id',
  advertisement: new Uint8Array(),
  ...values,
})
/**
 * Properties that are not named are absent, which counts as false wherever they are tested.
 */
const characteristic = (uuid: string, ...can: string[]) =>
  ({ uuid, properties: Object.fromEntries(can.map((name) => [name, true])) }) as unknown as Characteristic

// The lengths lie below, on and just above the block size of 16, and 40 ends in a half-filled
// third block.
test.each([1, 5, 16, 17, 40])('CCM seals %i bytes as OpenSSL does, and any changed bit fails to open', (length) => {
  const [key, nonce, associatedData, plain] = [16, 12, 14, length].map((size) => randomBytes(size)) as Buffer[]
  const cipher = createCipheriv('aes-128-ccm', key!, nonce!, { authTagLength: 4 })
  // CCM authenticates the length of the message, so Node has to know it before it takes the
  // associated data.
  cipher.setAAD(associatedData!, { plaintextLength: length })
  // The tag follows the ciphertext, which is the layout of `seal` as well.
  const expected = Buffer.concat([cipher.update(plain!), cipher.final(), cipher.getAuthTag()])
  const ccm = { key: key!, nonce: nonce!, associatedData: associatedData! }
  const sealed = seal(ccm, plain!)
  expect(ab2hex(sealed)).toBe(expected.toString('hex'))
  expect(ab2hex(unseal(ccm, sealed)!)).toBe(plain!.toString('hex'))
  // Flips the lowest bit of one byte at a time, going through the ciphertext and the four bytes of
  // the tag.
  for (const at of sealed.keys())
    expect(
      unseal(
        ccm,
        sealed.map((byte, i) => byte ^ Number(i === at)),
      ),
    ).toBeUndefined()
})

describe('LPLK', () => {
  const found = foundDevice(example.scanResult)
  const cipher = lplk.cipherOf(example.settings, found.advertisement)

  test('the company bytes are put back, and the nonce, the MAC and the open frame follow', () => {
    // The company id 16029 is 0x3e9d and goes in front with its low byte first, as 9d3e. With the
    // 13 bytes of data that makes 15.
    expect(ab2hex(found.advertisement)).toBe('9d3e71c40102030405c4d5e6f70819')
    expect(lplk.getParsedMac(found)).toBe('C4:D5:E6:F7:08:19')
    // The MAC takes bytes 9 to 14, so 14 bytes are one too few and give no MAC rather than a
    // shortened one.
    expect(lplk.getParsedMac({ ...found, advertisement: found.advertisement.subarray(0, 14) })).toBe('')
    expect(ab2hex(cipher.nonce)).toBe('68c16d96c3592d9f9d14ad4f')
    expect(ab2hex(lplk.openFrame(cipher, example.openCode))).toBe(example.openFrame)
  })

  // State and battery are the fourth and fifth byte of the plain text. A reply that ends after the
  // state has a battery of 0, while one that ends before it is no reading at all.
  test.each([
    ['open', example.open, { isOpen: true, lockStatus: '6f', lockPower: 87 }],
    ['shut', example.shut, { isOpen: false, lockStatus: '63', lockPower: 5 }],
    ['without a battery', 'c4e170036fc8bbaf', { isOpen: true, lockStatus: '6f', lockPower: 0 }],
    ['without a state', ab2hex(seal(cipher, Uint8Array.of(1, 0x6e, 2))), undefined],
    ['with a wrong tag', example.shut.replace(/0$/, '1'), undefined],
    ['empty', '', undefined],
  ])('a reply, %s', (_, value, reading) => {
    expect(lplk.readReply(cipher, hexToBytes(value))).toEqual(reading)
  })

  // An empty target matches any device, but one made of spaces is still a target, and no name
  // equals it once trimmed. Names are compared whole, so LPLK_012 is not LPLK_01.
  test.each([
    [' lplk_01 ', { name: 'LPLK_01' }, true],
    ['LPLK_01', { name: 'LPLK', localName: 'lplk_01' }, true],
    ['LPLK_01', { name: 'LPLK_012' }, false],
    [' ', { name: 'LPLK_01' }, false],
    ['', { name: 'LPLK_01' }, true],
  ])('the target "%s" and %o match: %s', (target, names, matches) => {
    expect(lplk.matchesTarget(device(names), target)).toBe(matches)
  })

  test.each([
    [found, '锁A'],
    [device({ name: 'LPLK_B' }), '锁B'],
    [device({ name: 'LPLK_X' }), '默认策略'],
  ])('the first test padlock that names a device counts (%#)', (one, name) => {
    // The fixture's padlock fits both entries, with and without colons, and the first wins. The
    // empty key must match nothing, or 锁A would also claim the devices that lack an id, name or
    // MAC of some kind.
    const testLocks = [
      { name: '锁A', match: ['', 'c4d5e6f70819'] },
      { name: '锁B', match: ['C4:D5:E6:F7:08:19', 'lplk_b'] },
    ]
    expect(lplk.resolveLockConfig(one, testLocks).name).toBe(name)
  })

  test('other characteristics stand in for the usual ones, but no other service', () => {
    // None has a usual uuid, so each role falls to the first characteristic that is able to fill
    // it.
    const characteristics = [
      characteristic('a', 'read'),
      characteristic('b', 'writeWithoutResponse'),
      characteristic('c', 'indicate'),
    ]
    const { uuid } = example.service
    expect(lplk.profileOf([{ uuid, characteristics }])).toMatchObject({
      readId: 'a',
      writeId: 'b',
      withResponse: false,
      notifyId: 'c',
    })
    // Without 'a' nothing can be read, and a padlock whose state cannot be read has no profile.
    expect(lplk.profileOf([{ uuid, characteristics: characteristics.slice(1) }])).toBeUndefined()
    expect(lplk.profileOf([{ uuid: 'other', characteristics }])).toBeUndefined()
  })
})

describe('SG', () => {
  const key = hexToBytes('52e7a9041bc6f83d70d52e9a64c1b8f3')
  const token = hexToBytes('a1b2c3d4')
  const block = (hex: string) => toBlock(hexToBytes(hex))

  test.each([
    ['token', 'a155a9f85bab88822e217f1079b08cff'],
    ['open', 'f2a121e9d1451dc2e25ec194e7ca492c'],
    ['close', 'dbb249a77b5c1f5d2503d632335aa694'],
    ['state', '4972aa049500d6e7f58a7ac26356f6de'],
    ['battery', '00c826a5ffe37e8ff68f8181bcd31de9'],
    ['time', 'f6d39497d958070e95a9e7dd376613a7'],
  ] as const)('the %s command', (command, sent) => {
    // The commands share one token, password and time, and the frame is compared after encryption,
    // as it would be sent.
    expect(ab2hex(encryptBlock(key, sg.commandFrame(command, token, '305718', new Date(1798243200_999))))).toBe(sent)
  })

  test('a token reply is read, and no reply shows the token or the password', () => {
    const plain = decryptBlock(key, hexToBytes('2aa77cf7af22c3679efb09e92ba01ba0'))
    const outcome = sg.readReply(plain, '')
    expect(outcome).toMatchObject({ token, battery: 88, lockStatus: '关闭' })
    expect(outcome.logs).toContain('电量: 88%, 电压: 3700mV')
    // Half of the token in the output is enough to fail, in either case of letters.
    expect(sg.withoutSecrets(plain, undefined, '305718') + outcome.logs).not.toMatch(/a1b2|c3d4/i)
    // After 0502 come the six digits of the password as ASCII, 33 to 38, and the four bytes of the
    // token: ten bytes, hence 20 asterisks. The zeros that fill the block stay readable.
    expect(sg.withoutSecrets(block('0502333035373138a1b2c3d4'), token, '305718')).toBe(`0502${'*'.repeat(20)}00000000`)
  })

  // The same bytes can mean different things: 050d020005 confirms a close that is pending, but
  // with nothing pending it leaves the state open and has it asked for again. An unknown reply
  // such as 0909 settles nothing, even while a command waits.
  test.each([
    ['05020100', 'open', '开启', '开锁成功', false],
    ['05020101', 'open', '关闭', '开锁失败', false],
    ['05020100', '', '开启', undefined, false],
    ['050d020001', 'close', '关闭', '关锁成功', false],
    ['050d020005', 'close', '关闭', '关锁成功', false],
    ['050d020105', 'close', undefined, '关锁失败', false],
    ['050d020000', '', '开启', undefined, false],
    ['050d020005', '', undefined, undefined, true],
    ['05080100', '', '关闭', undefined, false],
    ['05080101', '', '开启', undefined, false],
    ['05080107', '', undefined, undefined, true],
    ['050f020001', '', '开启', undefined, false],
    ['0909', 'open', undefined, undefined, false],
  ] as const)('%s while "%s" is pending: %s, says %s, asks again: %s', (hex, pending, ...expected) => {
    // A reply that says nothing about asking again counts as false, so that the rows can state it
    // plainly.
    const { lockStatus, toast, asksState = false } = sg.readReply(block(hex), pending)
    expect([lockStatus, toast, asksState]).toEqual(expected)
  })
})
