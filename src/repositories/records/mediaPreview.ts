import type { MediaPreview } from "./types";

type MediaPreviewArray = [
  count: unknown,
  distinctKinds: number,
  fileCount: number,
  kind: MediaPreview["kind"],
  name: string | null,
  position: number,
  storageKey: unknown,
];

/**
 * A scalar subquery: the live attachments of a message for `parseMediaPreview`, or null without any.
 * Beside a single `min`, SQLite takes the bare columns from the row that holds the minimum.
 */
export function mediaPreviewSql(messageId: string): string {
  return `(SELECT json_array(count(*), count(DISTINCT shown.kind), sum(shown.kind = 'file'),
      shown.kind, shown.display_name, min(shown_link.position), shown.storage_key)
    FROM message_assets shown_link
    JOIN assets shown ON shown.id = shown_link.asset_id AND shown.collected_at_ms IS NULL
    WHERE shown_link.message_id = ${messageId} HAVING count(*) > 0)`;
}

function parseArray(json: string): MediaPreviewArray | null {
  try {
    const value: unknown = JSON.parse(json);
    return Array.isArray(value) ? (value as MediaPreviewArray) : null;
  } catch {
    return null;
  }
}

export function parseMediaPreview(json: string | null): MediaPreview | null {
  const parsed = json ? parseArray(json) : null;
  if (!parsed) return null;
  const [count, distinctKinds, fileCount, kind, name, , storageKey] = parsed;
  if (typeof count !== "number" || count <= 0) return null;
  const preview: MediaPreview = { kind, count, name: name ?? "" };
  if (typeof storageKey === "string" && storageKey && (kind === "image" || kind === "gif")) {
    preview.thumbKey = storageKey;
  }
  if (distinctKinds > 1) preview.mixed = fileCount > 0 ? "any" : "visual";
  return preview;
}
