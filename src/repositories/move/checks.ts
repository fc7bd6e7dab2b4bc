/*
 * Guards for a move that throw on refusal and otherwise answer nothing. One judges the destination
 * by its state, the other looks through the whole group for an open edit.
 */
import type { SqlDriver } from "@/database";
import { MoveDestinationUnavailableError, MoveEditInProgressError } from "@/domain";
import { readConversationState } from "../selection/conversationStates";
import { editingMember } from "./group";

export async function assertDestination(driver: SqlDriver, conversationId: string): Promise<void> {
  const destination = await readConversationState(driver, conversationId);
  if (!destination) throw new MoveDestinationUnavailableError(conversationId, "not_found");
  // Deleted is tested before archived, so a conversation that is both is reported as deleted.
  if (destination.deleted) throw new MoveDestinationUnavailableError(conversationId, "deleted");
  if (destination.archived) throw new MoveDestinationUnavailableError(conversationId, "archived");
}

export async function assertNoneUnderEdit(driver: SqlDriver, group: readonly string[]): Promise<void> {
  const editing = await editingMember(driver, group);
  if (editing) throw new MoveEditInProgressError(editing);
}
