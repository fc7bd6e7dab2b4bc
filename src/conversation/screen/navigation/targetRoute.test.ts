/*
 * Checks how routeToTarget turns a resolved message into a way to reach it. Messages are written
 * to a test database and resolved by its real navigation query, so the placements are not made up
 * by hand. Each test then varies the standpoint of the screen or adds a draft, and compares the
 * route.
 */
import { expect, test } from "vitest";
import type { FocusKind } from "@/drafts/types";
import { openTestDatabase } from "@/testing/database";
import { type ConversationPresentation, TIMELINE } from "../presentation";
import { routeToTarget } from "./targetRoute";

/**
 * The id is never looked up: routing only asks whether the presentation has a parent, and whether
 * its kind is "timeline".
 */
const EDIT: ConversationPresentation = { kind: "edit-focus", messageId: "any", parent: TIMELINE };

async function openScene() {
  const { db } = await openTestDatabase();
  const { id: conversationId } = await db.conversations.createConversation();
  const send = async (link = {}) => (await db.sendMessage({ conversationId, text: "text", ...link })).id;
  // By default the reader stands in the plain timeline of this conversation with relations on;
  // `standpoint` overrides single fields of that.
  async function route(messageId: string, standpoint = {}, draft?: FocusKind) {
    const target = await db.navigation.resolveConversationTarget(messageId);
    const screen = { conversationId, presentation: TIMELINE, relationsOn: true, ...standpoint };
    return routeToTarget(messageId, target, screen, draft);
  }
  return { db, conversationId, send, route };
}

test("a reply opens the focus of its thread, with the whole path", async () => {
  const { send, route } = await openScene();
  const root = await send();
  const reply = await send({ replyToMessageId: root });
  const deep = await send({ replyToMessageId: reply });
  expect(await route(deep)).toMatchObject({
    open: { type: "open-reply-focus", originId: reply, path: [root, reply], highlightId: deep },
  });
  expect(await route(deep, { relationsOn: false })).toMatchObject({ kind: "timeline", messageId: deep });
  // No focus opens over an edit, so the route falls back to the row that carries the thread, which
  // is root. It can't be reached in place, because the timeline isn't what is presented.
  expect(await route(deep, { presentation: EDIT })).toEqual({
    kind: "timeline",
    messageId: root,
    inPlace: false,
  });
});

test("a draft opens the view in which it was written, whatever shows its message", async () => {
  const { send, route } = await openScene();
  const root = await send();
  const reply = await send({ replyToMessageId: root });
  await send({ continueFromMessageId: root });
  expect(await route(root, {}, "reply")).toMatchObject({ open: { originId: root, path: undefined } });
  // The path of a reply holds only what leads to it, here root, so the message itself is appended.
  // Root is no reply and gets no path.
  expect(await route(reply, {}, "reply")).toMatchObject({ open: { originId: reply, path: [root, reply] } });
  // Root already has a later step, but the draft was begun at root, so the view stays there
  // instead of moving to the latest step.
  expect(await route(root, {}, "continue")).toMatchObject({ open: { currentId: root } });
});

test("an earlier step opens its thought at the latest step, which is itself a row", async () => {
  const { send, route } = await openScene();
  const first = await send();
  const latest = await send({ continueFromMessageId: first });
  expect(await route(first)).toMatchObject({
    open: { type: "open-continue-focus", currentId: latest, highlightId: first },
  });
  expect(await route(latest)).toEqual({ kind: "timeline", messageId: latest, inPlace: true });
});

test("what isn't here says where it is, or why it can't be shown", async () => {
  const { db, conversationId, send, route } = await openScene();
  const messageId = await send();
  // The route names the conversation that holds the message, not the "another" on screen.
  expect(await route(messageId, { conversationId: "another" })).toEqual({
    kind: "elsewhere",
    conversationId,
  });
  await db.deleteMessage({ messageId });
  expect(await route(messageId)).toEqual({ kind: "unavailable", reason: "deleted" });
});
