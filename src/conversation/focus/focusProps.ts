import type { ReactNode } from "react";

export interface FocusViewProps {
  conversationId: string;
  /** Shown in the header once the lead has scrolled away. */
  preview?: ReactNode;
  /** The message to open at and light up. */
  highlightId: string | null;
  /** The message to open at otherwise. */
  anchorId: string | null;
  /** Keep its identity, or every cell is redrawn. */
  onHighlightEnd: (messageId: string) => void;
  onBack: () => void;
  onClose: () => void;
  /** What the view is about no longer exists here. */
  onGone: () => void;
}
