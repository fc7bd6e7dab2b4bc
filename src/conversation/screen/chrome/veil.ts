import { Storage } from "@/platform/storage/keyValue";

/** The opacities at which the backdrop colour can lie over a background photo. */
export const VEIL_STEPS = [0.35, 0.45, 0.55, 0.7, 0.9] as const;
export type Veil = (typeof VEIL_STEPS)[number];
export const DEFAULT_VEIL: Veil = 0.55;

const keyOf = (conversationId: string) => `orvelline.background.veil.${conversationId}`;

/** The stored veil; the default when none is stored, it is no step, or the store can't be read. */
export function readVeil(conversationId: string): Veil {
  try {
    const stored = Number(Storage.getItemSync(keyOf(conversationId)));
    return VEIL_STEPS.find((step) => step === stored) ?? DEFAULT_VEIL;
  } catch {
    return DEFAULT_VEIL;
  }
}

/** No event tells of a new veil: call `dropChatChrome` afterwards, or the next visit shows the old one. */
export function writeVeil(conversationId: string, veil: Veil): void {
  try {
    Storage.setItemSync(keyOf(conversationId), String(veil));
  } catch {
    // The screen goes on showing the chosen veil until it is next read.
  }
}
