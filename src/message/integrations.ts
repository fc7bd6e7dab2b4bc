import { useSyncExternalStore } from "react";
import { diagnostics } from "@/diagnostics/diagnostics";
import { createStore } from "@/lib/store";
import { Storage } from "@/platform/storage/keyValue";

/** The device features that the user can switch off inside the app, whatever the system permits. */
export type IntegrationId = "linkPreviews" | "photos" | "camera" | "files" | "calendar" | "share";

/** Stored flags with a memory in front, so that a failing store never breaks a caller. */
function createFlags(keyPrefix: string, isSet: (stored: string | null) => boolean) {
  const memory = new Map<string, boolean>();
  const writes = createStore(0);

  function load(id: string): boolean {
    try {
      return isSet(Storage.getItemSync(keyPrefix + id));
    } catch {
      return isSet(null);
    }
  }

  return {
    subscribe: writes.subscribe,
    read(id: string): boolean {
      const value = memory.get(id) ?? load(id);
      memory.set(id, value);
      return value;
    },
    write(id: string, stored: string, onFailure?: (error: unknown) => void): void {
      memory.set(id, isSet(stored));
      try {
        Storage.setItemSync(keyPrefix + id, stored);
      } catch (error) {
        onFailure?.(error);
      }
      writes.set(writes.getSnapshot() + 1);
    },
  };
}

const switches = createFlags("orvelline.preferences.integration.", (stored) => stored !== "off");
const hiddenPreviews = createFlags("orvelline.message.linkPreviewHidden.", (stored) => stored === "1");

/** On, unless the user turned it off. */
export function readIntegrationEnabled(id: IntegrationId): boolean {
  return switches.read(id);
}

/** A value that can't be stored still holds until the page ends. */
export function writeIntegrationEnabled(id: IntegrationId, enabled: boolean): void {
  switches.write(id, enabled ? "on" : "off", (error) =>
    diagnostics.report("integration_preference_write_failed", error),
  );
}

export function useIntegrationEnabled(id: IntegrationId): boolean {
  return useSyncExternalStore(switches.subscribe, () => switches.read(id));
}

export function readLinkPreviewHidden(messageId: string): boolean {
  return hiddenPreviews.read(messageId);
}

/** Hides the message's link preview for good. */
export function hideLinkPreview(messageId: string): void {
  hiddenPreviews.write(messageId, "1");
}

/** False for the empty id, which a message without a link gives. */
export function useLinkPreviewHidden(messageId: string): boolean {
  const read = () => messageId !== "" && readLinkPreviewHidden(messageId);
  return useSyncExternalStore(hiddenPreviews.subscribe, read);
}
