/*
 * Wraps three of a host's changes so that a rejected one shows a banner and then rejects again for
 * its caller.
 */
import { showBanner } from "@/design/banner/banners";
import { currentAppLanguage } from "@/strings/language";
import type { StringKey } from "@/strings/table";
import type { MediaViewerHost } from "../host";

const TOAST_MS = 4000;

function toasting<Args extends unknown[]>(
  change: ((...args: Args) => Promise<void>) | undefined,
  failed: StringKey,
) {
  // A missing change must stay missing: the viewer's commands test for it to decide what to offer.
  if (!change) return undefined;
  return (...args: Args) =>
    change(...args).catch((error) => {
      // Read when the change fails, so the banner is in the language of that moment.
      const { strings } = currentAppLanguage();
      showBanner({
        topic: "viewer",
        text: `${strings[failed]}. ${strings.nothingChanged}`,
        lifetimeMs: TOAST_MS,
      });
      // Thrown on, or a failed delete would look like a success and its pages would be dropped.
      throw error;
    });
}

/** The host raises no alerts for the seamless viewer, which tells of a failed change itself. */
export function withToasts(host: MediaViewerHost): MediaViewerHost {
  return {
    ...host,
    saveCaption: toasting(host.saveCaption, "viewerCaption"),
    sendReply: toasting(host.sendReply, "reply"),
    deleteMessage: toasting(host.deleteMessage, "deleteMessageFailed"),
  };
}
