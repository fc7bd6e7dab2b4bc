import { createContext, type ReactNode, type RefObject, useContext } from "react";
import { measureInFrame } from "@/platform/measure";
import type { Rect } from "@/platform/window";

export interface CalloutSpec {
  /** From `measureAnchor`. */
  anchor: Rect;
  title: string;
  message?: string;
  /** A narrower card with a one-line title and no message. */
  compact?: boolean;
  actions: readonly { id: string; title: string; destructive?: boolean }[];
  onSelect: (id: string) => void;
  /** Called once when this callout goes, however it goes, and after `onSelect`. */
  onClose?: () => void;
}

export interface CalloutControls {
  /** Replaces the callout that is shown. */
  show(callout: CalloutSpec): void;
  hide(): void;
}

export const CalloutContext = createContext<CalloutControls | null>(null);

/** The nearest host; null without one, or inside `NoCallout`. */
export function useCallout(): CalloutControls | null {
  return useContext(CalloutContext);
}

export function NoCallout({ children }: { children: ReactNode }) {
  return <CalloutContext value={null}>{children}</CalloutContext>;
}

/** The element's rectangle in the frame; null when it isn't mounted or laid out. Never rejects. */
export async function measureAnchor(ref: RefObject<Element | null>): Promise<Rect | null> {
  return measureInFrame(ref.current);
}
