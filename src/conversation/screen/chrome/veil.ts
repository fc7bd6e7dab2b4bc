import type { DomainEventBus } from "@/domain";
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

/** Reports the change itself, as no other write does on the page: the veil isn't in the database. */
export function writeVeil(conversationId: string, veil: Veil, events: Pick<DomainEventBus, "emit">): void {
  try {
    Storage.setItemSync(keyOf(conversationId), String(veil));
  } catch {
    // The background is drawn with the veil that it had.
  }
  events.emit({ type: "conversation.updated", conversationId });
}
