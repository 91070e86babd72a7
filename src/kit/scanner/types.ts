/** The `reason` is "cancel" when the user backed out. */
export type ScanAnswer = { ok: true; text: string } | { ok: false; reason: string }

/** `window.VoltaraScanner`: the host's own scanning screen. */
export interface HostScanner {
  scan(
    options: { kinds: ('qrCode' | 'barCode')[]; onlyFromCamera: boolean },
    answer: (result: ScanAnswer) => void,
  ): void
}
