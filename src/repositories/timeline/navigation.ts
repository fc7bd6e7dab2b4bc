/*
 * Resolves a message id to where it can be opened, or to the reason why it can't. The light
 * resolver reads availability alone; the full one reads the placement too, applies the same
 * availability test and then follows containers to the timeline item that carries the message.
 */
import type { RepositoryContext } from "../context";
import {
  AVAILABILITY_COLUMNS,
  AVAILABILITY_SOURCE,
  type Availability,
  type AvailabilityRow,
  toAvailability,
} from "./availability";
import { readPlacement, resolveTimelineAnchor } from "./placement";
import type { ConversationTarget, MessageTarget, UnavailableTarget, UnavailableTargetReason } from "./types";

const AVAILABILITY_SQL = `SELECT ${AVAILABILITY_COLUMNS} FROM ${AVAILABILITY_SOURCE} WHERE m.id = ?`;

function unavailable(messageId: string, reason: UnavailableTargetReason): UnavailableTarget {
  return { status: "unavailable", messageId, reason };
}

function toTarget(messageId: string, availability: Availability): MessageTarget {
  // The message's own deletion is tested first, so a deleted message in a deleted conversation
  // gives "deleted".
  if (availability.deleted) return unavailable(messageId, "deleted");
  if (availability.conversationDeleted) return unavailable(messageId, "conversation_deleted");
  const { conversationId, conversationArchived, collapsedInto } = availability;
  return { status: "available", messageId, conversationId, conversationArchived, collapsedInto };
}

export type ConversationNavigationRepository = ReturnType<typeof createConversationNavigationRepository>;

/**
 * The methods use the captured `driver` and not `this`, so they also work when taken off the
 * object.
 */
export function createConversationNavigationRepository({ driver }: RepositoryContext) {
  return {
    /** Whether a message can be shown and in which conversation, in one statement. */
    async resolveMessageTarget(messageId: string): Promise<MessageTarget> {
      const row = await driver.getFirstAsync<AvailabilityRow>(AVAILABILITY_SQL, [messageId]);
      return row ? toTarget(messageId, toAvailability(row)) : unavailable(messageId, "not_found");
    },

    /** The same, and how to show it: in the timeline, in a focus or inside a combined message. */
    async resolveConversationTarget(messageId: string): Promise<ConversationTarget> {
      const found = await readPlacement(driver, messageId);
      if (found.status === "missing") return unavailable(messageId, "not_found");
      const target = toTarget(messageId, found);
      // A placement is found for deleted messages too, so they must leave here, before the anchor
      // is looked up.
      if (target.status === "unavailable") return target;
      // This can take one more read for each container on the way, and it can give null for an
      // available message.
      const timelineAnchorMessageId = await resolveTimelineAnchor(driver, found, messageId);
      return { ...target, placement: found.placement, flow: found.flow, timelineAnchorMessageId };
    },
  };
}
