import { CapacitorBarcodeScanner, CapacitorBarcodeScannerTypeHint } from '@capacitor/barcode-scanner'

/** The phone's own scanner. Answers nothing where the user gave up. */
export async function scanCode(): Promise<string | undefined> {
  const { ScanResult } = await CapacitorBarcodeScanner.scanBarcode({ hint: CapacitorBarcodeScannerTypeHint.ALL })
  return ScanResult || undefined
}
