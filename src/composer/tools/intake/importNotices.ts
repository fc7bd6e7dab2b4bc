/*
 * Turns the problems of an import into a single alert in the app's current language. Problems of
 * the same kind share one line, which names the affected files where names are known. The source
 * picks the table of texts and the title, except that a full disk brings its own title.
 */
import type { AssetSource } from "@/media/files/assetPaths";
import type { ArrivalProblem } from "@/media/tray/arrivals";
import { showAlert } from "@/platform/alert";
import { currentAppLanguage } from "@/strings/language";
import type { StringKey } from "@/strings/table";
import { fillTemplate } from "@/strings/template";
import { webStringsForLanguageTag } from "@/strings/web";
import { importTexts } from "@/strings/web/import";

/**
 * Both tables below are checked against this union, so a new problem doesn't compile until it has
 * a text.
 */
export type ImportProblem = ArrivalProblem | "interrupted";

const MEDIA_TEXTS = {
  permission_denied: "mediaPermissionDenied",
  permission_blocked: "mediaPermissionBlocked",
  unavailable: "mediaUnavailable",
  provider_unavailable: "mediaProviderUnavailable",
  unsupported_type: "mediaUnsupported",
  too_large: "mediaTooLarge",
  invalid_file: "mediaInvalid",
  copy_failed: "mediaCopyFailed",
  disk_full: "mediaCopyFailed",
  no_room: "galleryTrayFull",
  recovery_failed: "mediaRecoveryFailed",
  interrupted: "mediaInterrupted",
} as const satisfies Record<ImportProblem, StringKey>;

/**
 * The spread has to come first so that the entries after it win. Both permission problems and
 * `no_room` aren't overridden and keep the media wording.
 */
const DOCUMENT_TEXTS: Record<ImportProblem, StringKey> = {
  ...MEDIA_TEXTS,
  unavailable: "filesUnavailable",
  provider_unavailable: "filesProviderUnavailable",
  unsupported_type: "filesUnsupported",
  too_large: "filesTooLarge",
  invalid_file: "filesInvalid",
  copy_failed: "filesCopyFailed",
  disk_full: "filesCopyFailed",
  recovery_failed: "filesRecoveryFailed",
  interrupted: "filesInterrupted",
};

/** Says in one notice why these files weren't attached. Without names it is about the import as a whole. */
export function showImportProblems(
  source: AssetSource,
  problems: readonly { problem: ImportProblem; name?: string }[],
): void {
  // Callers may pass an empty list, and no alert appears.
  if (problems.length === 0) return;
  const { strings, tag } = currentAppLanguage();
  const { notAttached } = importTexts(tag);
  const texts = source === "media" ? MEDIA_TEXTS : DOCUMENT_TEXTS;
  // The set keeps the order of first appearance, so the lines follow the order of the problems.
  const kinds = [...new Set(problems.map(({ problem }) => problem))];
  const lines = kinds.map((kind) => {
    // If a.pdf and b.pdf are too large and c.pdf is invalid, the first line names “a.pdf”, “b.pdf”
    // and the second “c.pdf”.
    const names = problems.flatMap(({ problem, name }) => (problem === kind && name ? [`“${name}”`] : []));
    const culprits = names.length > 0 ? `${fillTemplate(notAttached, { name: names.join(", ") })} ` : "";
    return culprits + strings[texts[kind]];
  });
  const title = source === "media" ? strings.media : strings.files;
  showAlert(
    kinds.includes("disk_full") ? webStringsForLanguageTag(tag).storeFullTitle : title,
    lines.join("\n"),
    [{ text: strings.done, style: "cancel" }],
  );
}
