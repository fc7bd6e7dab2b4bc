/*
 * Checks the onboarding route's way out when the database fails: it must go home and erase the
 * stored guide.
 */
import { expect, test } from "vitest";
import { createRouter } from "@/platform/routing/router";
import type { DatabaseClient } from "@/repositories/client";
import { NotebookContext } from "@/shell/DatabaseProvider";
import { readGuide, writeGuide } from "@/shell/firstLaunch/preferences";
import { createNavigation, NavigationContext } from "@/shell/navigation/navigation";
import type { Notebook } from "@/shell/openNotebook";
import { renderWithHosts } from "@/testing/render";
import OnboardingRoute from "./onboarding";

test("when no conversation can be made it leads home, and leaves no guide that would lead back", async () => {
  // Stored beforehand, so that the null at the end proves the route erased it.
  writeGuide({ conversationId: "gone", step: "await-reply" });
  const fail = () => Promise.reject(new Error("disk"));
  // Looking up the old conversation and creating a new one both reject, which leaves the route
  // nothing to open.
  const db = {
    conversations: { getConversation: fail, createConversation: fail },
  } as unknown as DatabaseClient;
  const load = async () => ({ default: OnboardingRoute });
  // The router starts on the onboarding address, so reaching "/" can only come from a navigation.
  const navigation = createNavigation({ index: load, onboarding: load }, (config) =>
    createRouter(config, "/onboarding"),
  );
  await renderWithHosts(
    <NotebookContext value={{ db } as Notebook}>
      <NavigationContext value={navigation}>
        <OnboardingRoute />
      </NavigationContext>
    </NotebookContext>,
  );
  // Polled, because the route moves on only after its promises have settled.
  await expect.poll(() => navigation.router.state.getSnapshot().top.pathname).toBe("/");
  expect(readGuide()).toBeNull();
});
