import { isConversationAvatarColor } from "@/domain";
import type { ConversationAvatar } from "./records";

/** The photo when its asset is live (it then has a storage key), else a valid colour, else none. */
export function readAvatar(
  assetId: string | null,
  storageKey: string | null,
  color: string | null,
): ConversationAvatar | null {
  if (assetId && storageKey) return { kind: "image", assetId, storageKey };
  return color && isConversationAvatarColor(color) ? { kind: "color", color } : null;
}
