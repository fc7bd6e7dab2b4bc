import { expect } from "vitest";
import { page, userEvent } from "vitest/browser";
import { openComposerDraftStore } from "@/drafts/openDraftStore";
import { createRouter } from "@/platform/routing/router";
import type { DatabaseClient } from "@/repositories/client";
import * as conversationRoute from "@/routes/conversation/[id]";
import { NotebookContext } from "@/shell/DatabaseProvider";
import { createNavigation, NavigationContext } from "@/shell/navigation/navigation";
import { RouteStack } from "@/shell/navigation/RouteStack";
import { openRemoteDatabase } from "@/testing/remoteDatabase";
import { renderWithHosts } from "@/testing/render";

const ROUTES = {
  index: async () => ({ default: () => <p>Home</p> }),
  "conversation/[id]": async () => conversationRoute,
  "conversation-favorites/[id]": () => import("@/routes/conversation-favorites/[id]"),
};

/** A notebook with one conversation, which `show` puts on the screen. */
export async function openScene() {
  const { db } = await openRemoteDatabase();
  const composerDrafts = await openComposerDraftStore(db);
  const { id } = await db.conversations.createConversation({ title: "Lisbon" });
  const send = async (text: string, link = {}) =>
    (await db.sendMessage({ conversationId: id, text, ...link })).id;

  /** Shows the conversation as the only screen, with some members of the database replaced. */
  async function show(query = "", replaced: Partial<DatabaseClient> = {}) {
    const navigation = createNavigation(ROUTES, (config) => createRouter(config, "/"));
    navigation.router.replace(`/conversation/${id}${query}`);
    await renderWithHosts(
      <NotebookContext value={{ db: { ...db, ...replaced }, composerDrafts }}>
        <NavigationContext value={navigation}>
          <RouteStack />
        </NavigationContext>
      </NotebookContext>,
    );
    return navigation.router;
  }
  return { db, id, send, show, session: composerDrafts.session(id) };
}

export const field = page.getByTestId("composer-input");
export const header = page.getByTestId("conversation-header");
export const button = (name: string) => page.getByRole("button", { name, exact: true });
export const menuItem = (name: string) => page.getByRole("menuitem", { name, exact: true });

export async function write(text: string) {
  await userEvent.type(field, text);
  await page.getByTestId("composer-send").click();
  // Until it is sent, the text stands in the field, where a search for the message would find it.
  await expect.element(field).toHaveTextContent(/^$/);
}

export async function chooseAction(text: string, ...entries: string[]) {
  await page.getByText(text, { exact: true }).last().click({ button: "right" });
  for (const entry of entries) await menuItem(entry).click();
}

export async function chooseOption(option: string) {
  await button("Conversation options").click();
  await menuItem(option).click();
}

/** Opens the preview of two selected messages, and waits for its rising card to uncover it: before, a tap does nothing. */
export async function combineTwo() {
  await button("Combine 2").click();
  const box = (part: string) => page.getByTestId(`merge-${part}`).element().getBoundingClientRect();
  await expect.poll(() => box("result-bubble").top - box("foreground-slot").bottom).toBeGreaterThanOrEqual(0);
  await expect.element(button("Edit")).toBeEnabled();
}
