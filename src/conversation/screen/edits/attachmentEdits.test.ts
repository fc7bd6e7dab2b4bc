/*
 * Checks that an edit of a sent photo leads to the question and leaves the tray's item with the
 * same id as it was.
 */
import { expect, it, vi } from "vitest";
import { attachmentTray } from "@/media/tray/attachmentTray";
import type { Asset, AssetRepository } from "@/repositories/client";
import { createAttachmentEdits } from "./attachmentEdits";

// Vitest hoists this above the imports, so the tray's module gets the fake storage from the start.
vi.mock("@/platform/storage/keyValue", () => import("@/platform/fakes/keyValue"));

it("leaves a photo in the tray alone when the same photo of a sent message was edited", async () => {
  const photo = { id: "photo", kind: "image" } as Asset;
  const edits = createAttachmentEdits({} as AssetRepository, "trip");
  const sent = { ...photo, messageId: "sent", position: 0 };
  attachmentTray.add("trip", [sent]);
  attachmentTray.requestEdit("trip", sent);
  attachmentTray.setCaption("trip", photo.id, "At dusk");
  // Without a file nothing is imported, so the empty repository is never used.
  await edits.takeImage({ ...sent, caption: "At dusk" }, null);
  expect(edits.choice.getSnapshot()).toMatchObject({ messageId: "sent", edited: { caption: "At dusk" } });
  expect(attachmentTray.get("trip")).toEqual([photo]);
});
