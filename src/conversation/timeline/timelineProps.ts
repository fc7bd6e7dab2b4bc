import type { RefObject } from "react";
import type { MessageCursor } from "@/repositories/client";
import type { TimelineSelection } from "../operations/selection/timelineSelection";

/** How the screen moves the list. */
export interface TimelineFollowHandle {
  isFollowingLatest(): boolean;
  /**
   * Where a message that was just written appears. Usually it's the end; but rows from a time when the clock was
   * ahead stand after it. Their upper edge may be in view with room for it, at the edge of the view, or elsewhere.
   */
  placeOf(message: MessageCursor): "end" | "in-view" | "at-edge" | "elsewhere";
  /** Whether nothing is left above that a finger could scroll back to. */
  isAtTop(): boolean;
  /** Jumps to the end and follows it. False when the newest rows aren't loaded. */
  followLatest(): boolean;
  /** Glides to the end and follows it. False when the newest rows aren't loaded. */
  glideToLatest(): boolean;
  /** Keeps the end, or the row that was being read, in place on every frame until the returned function is called. */
  beginReturn(): () => void;
  /** Scrolls a loaded row to the centre and highlights it. False when that can't be done now. */
  revealInPlace(messageId: string): boolean;
}

/** What the list of rows gets from the screen. */
export interface RowListOptions {
  /** False while another view covers the timeline. */
  active?: boolean;
  /** The height hidden under the header. */
  topContentInset?: number;
  /** The height hidden under the composer's dock. */
  bottomContentInset?: number;
  selection?: TimelineSelection;
  /** Read out when a target has been brought into view. */
  arrivalAnnouncement?: string;
  followHandleRef?: RefObject<TimelineFollowHandle | null>;
  onFollowingChange?(following: boolean): void;
  onListLoad?(durationMs: number): void;
  onPresentationReady?(): void;
}

export interface ConversationTimelineProps extends RowListOptions {
  conversationId: string;
  targetMessageId?: string;
  /** A new number loads anew, also for the same target. */
  navigationRequest?: number;
  onTargetElsewhere?(conversationId: string, messageId: string): void;
}
