import { CapacitorBarcodeScanner, CapacitorBarcodeScannerTypeHint } from '@capacitor/barcode-scanner'

const CANCELLED = 'OS-PLUG-BARC-0006'

/** The phone's own scanner. Returns undefined if the user cancelled. */
export async function scanCode(): Promise<string | undefined> {
  try {
    const { ScanResult } = await CapacitorBarcodeScanner.scanBarcode({ hint: CapacitorBarcodeScannerTypeHint.ALL })
    return ScanResult || undefined
  } catch (error) {
    if ((error as { code?: string }).code === CANCELLED) return undefined
    throw error
  }
}
