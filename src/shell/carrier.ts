import { registerPlugin } from '@capacitor/core'

/** Proof from the phone's carrier that the phone has a certain number; the service exchanges it for a session. */
export interface CarrierProof {
  accessToken: string
  openId: string
}

interface CarrierNumber {
  /** Readies the carrier's network; takes a moment. */
  preLogin(): Promise<void>
  /** Shows the carrier's own view, where the user agrees to give his number. */
  authorize(): Promise<CarrierProof>
  closeView(): Promise<void>
}

/** The one-tap number service. It rejects when the user refuses, and wherever a phone or a browser has no such service. */
export const carrier = registerPlugin<CarrierNumber>('CarrierNumber')
