import { hexToBytes } from './bytes'

/** For tests: one LPLK padlock with made-up keys, and frames of it that were worked out with OpenSSL. */

const uuid = (short: string) => `0000${short}-0000-1000-8000-00805f9b34fb`

export const example = {
  settings: {
    lplkKey: '8f1c5a02d47be9361a90c3f57d28b64e',
    lplkAssociatedData: '4b6f7276616e652d6c6f636b2d31',
    lplkDefaultOpenCode: '00000000',
  },
  scanResult: {
    device: { deviceId: 'C4:D5:E6:F7:08:19', name: 'LPLK_C4D5E6F70819' },
    manufacturerData: { 16029: new DataView(hexToBytes('71c40102030405c4d5e6f70819').buffer) },
  },
  service: {
    uuid: uuid('ccd0'),
    characteristics: [
      { uuid: uuid('ccd1'), properties: { read: true, notify: true } },
      { uuid: uuid('ccd2'), properties: { write: true } },
    ],
  },
  openCode: '3fa2c918',
  openFrame: 'c4e17653e724b7b38c7bec3f8feb6f7bf5f623f0',
  open: 'c4e1700312edafb38c7bec3f8feb6f7bce36c4a5',
  shut: 'c4e1700f40edafb38c7bec3f8feb6f7b94a35240',
}
