/*
 * Plays the inside of two kinds of padlock, one talking in AES-CCM and the other in AES-ECB with a
 * session token. `boot` chooses the kind by name and returns functions that share the secrets of
 * one run, while whether it is open, its battery and its log of frames stay in the `Padlock` row.
 * A frame goes through `write`, which decrypts it, logs it, and changes the row and answers only
 * if it was accepted. An SG padlock has to be asked for a token before it takes another command.
 */
import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto'
import type { PhoneSettings } from '@/areas/padlocks/settings'
import { macOf, openCodeOf, testPadlockNames, type Padlock } from './store'

/** What runs inside the padlocks. It shares no code with the client, so that each proves the other. */

export const phoneSettings: PhoneSettings = {
  lplkKey: '6d3b90e2a7c54f1808bd52e97a31c6f4',
  lplkDefaultOpenCode: openCodeOf(testPadlockNames[1]!),
  lplkAssociatedData: Buffer.from('sandbox-lock-1').toString('hex'),
  lplkTestLocks: testPadlockNames.map((name, at) => ({
    name: `锁${'ABCD'[at]}`,
    match: [name, macOf(name), name.slice(-12)],
    openCode: openCodeOf(name),
  })),
  sgKey: 'c81f4e6a02d7b3955e70a4cd19f8263b',
  sgOpenPassword: '482913',
}

/** One padlock from being switched on until it goes off. */
export interface Firmware {
  /** The manufacturer's field of its advertisement, as it goes over the air. */
  advertisement: Buffer
  service: string
  writeId: string
  notifyId: string
  /** What a read of `notifyId` brings, where it can be read. */
  read?(): Buffer
  /** Takes a frame, and returns what it notifies in answer. */
  write(frame: Buffer): Buffer | undefined
  /** What it notifies when it is shut by hand. */
  onShut(): Buffer
  /**
   * Only the SG padlock has something to forget here, its token.
   */
  onDisconnect?(): void
}

/**
 * Widens a 16-bit Bluetooth id to the full form: "ccd0" becomes
 * "0000ccd0-0000-1000-8000-00805f9b34fb".
 */
const uuid = (short: string) => `0000${short}-0000-1000-8000-00805f9b34fb`
const hex = (text: string) => Buffer.from(text, 'hex')
/**
 * The fixed total of 16 fills a short frame with zeros and cuts a longer one, so the result is
 * exactly one AES block.
 */
const block = (...parts: (Buffer | number[])[]) =>
  Buffer.concat(
    parts.map((part) => Buffer.from(part)),
    16,
  )
/**
 * The reversed key has the right length but does not fit the phone's. `reverse` changes its buffer
 * in place, and `hex` makes a new one at each call.
 */
const keyOf = (padlock: Padlock, key: string) => (padlock.defect === 'wrongKey' ? hex(key).reverse() : hex(key))
/**
 * Without padding the input has to be whole blocks, which `block` provides, and `update` alone
 * returns all of the output.
 */
const encrypt = (key: Buffer, plain: Buffer) =>
  createCipheriv('aes-128-ecb', key, null).setAutoPadding(false).update(plain)

function lplk(padlock: Padlock): Firmware {
  // Drawn once per boot and sent openly in the advertisement, since the phone has to derive the
  // same nonce from it.
  const random = randomBytes(4)
  const associatedData = hex(phoneSettings.lplkAssociatedData)

  function cipherArguments() {
    const key = keyOf(padlock, phoneSettings.lplkKey)
    const e = encrypt(key, block(random))
    // Twelve of the sixteen encrypted bytes, in an order that the client has to share; any change
    // here makes both directions unreadable.
    const nonce = Buffer.from([e[8], e[7], e[11], e[5], e[2], e[10], e[4], e[14], e[0], e[6], e[13], e[9]] as number[])
    return ['aes-128-ccm', key, nonce, { authTagLength: 4 }] as const
  }

  function state() {
    // CCM needs the length of the plaintext before it takes associated data.
    const cipher = createCipheriv(...cipherArguments()).setAAD(associatedData, { plaintextLength: 16 })
    const sealed = cipher.update(block([0x01, 0x6e, 0x02, padlock.isOpen ? 0x6f : 0x63, padlock.battery]))
    // 16 sealed bytes and a tag of 4 make 20, just what one notification carries at the default
    // ATT MTU of 23.
    return Buffer.concat([sealed, cipher.final(), cipher.getAuthTag()])
  }

  function unseal(frame: Buffer) {
    try {
      const decipher = createDecipheriv(...cipherArguments()).setAuthTag(frame.subarray(16))
      const plain = decipher.setAAD(associatedData, { plaintextLength: 16 }).update(frame.subarray(0, 16))
      // This throws when the tag does not match, so `plain` is returned only once it has been
      // verified.
      decipher.final()
      return plain
    } catch {
      // A frame of the wrong length and one sealed with another key end alike, as not accepted.
      return undefined
    }
  }

  return {
    advertisement: Buffer.concat([random, Buffer.from([1, 0, 0, 0, 0]), hex(padlock.name.slice(-12))]),
    service: uuid('ccd0'),
    writeId: uuid('ccd2'),
    notifyId: uuid('ccd1'),
    read: state,
    onShut: state,
    write(frame) {
      // The whole block has to match, the zeros after the four bytes of the code included.
      const accepted = !!unseal(frame)?.equals(block([0x01, 0x6e, 0x04], hex(openCodeOf(padlock.name))))
      // Logged before the refusal returns, so that refused frames can be seen too.
      padlock.frames.push({ hex: frame.toString('hex'), command: 'open', accepted })
      if (!accepted) return undefined
      padlock.isOpen = true
      return state()
    },
  }
}

function sg(padlock: Padlock): Firmware {
  // Missing until the phone asks for one; asking again replaces it.
  let token: Buffer | undefined
  const key = () => keyOf(padlock, phoneSettings.sgKey)
  const stateByte = () => (padlock.isOpen ? 0 : 1)

  /** By their first three bytes: the name of each command, and the answer to its parameter. */
  const commands: Record<string, [string, (parameter: Buffer) => number[]]> = {
    '060101': [
      'token',
      () => {
        token = randomBytes(4)
        // A battery of 96 gives 3768 mV, sent high byte first as 14 and 184.
        const millivolts = 3000 + padlock.battery * 8
        return [6, 2, 13, ...token, 1, 0, 0, 0, 0, stateByte(), millivolts >> 8, millivolts & 0xff, padlock.battery]
      },
    ],
    '050106': [
      'open',
      (password) => {
        // A wrong password still counts as an accepted frame if the token fits; the answer then
        // carries 1 and the padlock stays as it was.
        const isRight = password.toString('latin1') === phoneSettings.sgOpenPassword
        if (isRight) padlock.isOpen = true
        return [5, 2, 1, isRight ? 0 : 1]
      },
    ],
    '050c01': [
      'close',
      () => {
        padlock.isOpen = false
        return [5, 0x0d, 2, 0, stateByte()]
      },
    ],
    '050e01': ['state', () => [5, 0x0f, 2, stateByte(), padlock.isOpen ? 0 : 1]],
    '020101': ['battery', () => [2, 2, 1, padlock.battery]],
    '060304': ['time', (time) => [6, 4, Math.abs(time.readUInt32LE() - Date.now() / 1000) < 86_400 * 366 ? 0 : 1]],
  }

  return {
    advertisement: Buffer.concat([Buffer.from([1, 2]), hex(padlock.name.slice(-12))]),
    service: uuid('fee7'),
    writeId: uuid('36f5'),
    notifyId: uuid('36f6'),
    // in this report alone, 00 means shut
    onShut: () => encrypt(key(), block([5, 8, 1, 0])),
    onDisconnect: () => (token = undefined),
    write(frame) {
      const plain = createDecipheriv('aes-128-ecb', key(), null).setAutoPadding(false).update(frame)
      const [command = 'unreadable', answer] = commands[plain.toString('hex', 0, 3)] ?? []
      // The third byte is the length of the parameter, and the token follows it. For "050106" the
      // password fills bytes 3 to 8 and the token bytes 9 to 12.
      const end = 3 + (plain[2] ?? 0)
      const accepted = !!answer && (command === 'token' || !!token?.equals(plain.subarray(end, end + 4)))
      padlock.frames.push({ hex: frame.toString('hex'), command, accepted })
      // The command runs only here, so a refused frame changes nothing but the log and gets no
      // answer.
      return accepted ? encrypt(key(), block(answer(plain.subarray(3, end)))) : undefined
    },
  }
}

export const boot = (padlock: Padlock) => (padlock.name.startsWith('SG') ? sg(padlock) : lplk(padlock))
