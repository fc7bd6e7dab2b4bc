/*
 * Words the viewer's heading: a name with kind and size for a file, a day and a time for a photo
 * or video.
 */
import { formatSize } from "@/message/attachmentFacts";
import { dateTimeFormat } from "@/message/dateTimeFormat";
import type { Asset } from "@/repositories/client";
import type { AppLanguage } from "@/strings/language";
import { friendlyFileKind } from "../../documents/fileKinds";
import type { ViewerMessage } from "../host";

export function viewerWhen(createdAt: number, tag: string, today: string, now: number) {
  // Compares calendar days in the device's time zone, not hours passed: at 00:10, something sent
  // at 23:50 already gets its date.
  const isToday = new Date(createdAt).toDateString() === new Date(now).toDateString();
  return {
    day: isToday
      ? today
      : dateTimeFormat(tag, { day: "numeric", month: "short", year: "numeric" }).format(createdAt),
    time: dateTimeFormat(tag, { hour: "numeric", minute: "2-digit" }).format(createdAt),
  };
}

/** A file goes by its name, a photo or video by when it was sent. */
export function viewerHeading(
  asset: Asset,
  preview: boolean,
  message: ViewerMessage | null,
  { tag, strings }: AppLanguage,
  now: number,
): { title?: string; subtitle?: string } {
  if (asset.kind === "file") {
    const subtitle = `${friendlyFileKind(asset, strings)} · ${formatSize(asset.sizeBytes)}`;
    return { title: asset.displayName, subtitle };
  }
  if (preview) return { title: strings.previewTitle };
  // With no message, both parts stay undefined and the heading is empty. Files never get this far,
  // so they show their name in a preview too.
  const when = message && viewerWhen(message.createdAt, tag, strings.today, now);
  return { title: when?.day, subtitle: when?.time };
}
