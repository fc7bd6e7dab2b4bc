import { vi } from "vitest";
import type { MessageActionsHost } from "@/conversation/cell/contexts";

/** A screen that allows everything and only records what it is asked. */
export function spyActionsHost() {
  return {
    abilities: { canModify: true, canMove: true, canMerge: true },
    run: vi.fn(),
    openSheet: vi.fn(),
    openOrigin: vi.fn(),
    openReplies: vi.fn(),
    openThought: vi.fn(),
    openProvenance: vi.fn(),
  } satisfies MessageActionsHost;
}
