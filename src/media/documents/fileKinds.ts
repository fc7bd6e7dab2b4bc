import type { Asset } from "@/repositories/client";
import type { StringKey, StringTable } from "@/strings/table";
import type { DocumentKind } from "./documentModel";

type NamedFile = Pick<Asset, "displayName" | "mimeType">;

const DOCX_TYPE = "application/vnd.openxmlformats-officedocument.wordprocessingml.document";

/** In lower case and without its dot; empty unless the name ends in a dot and 1 to 8 ASCII letters or digits. */
export function fileExtension(asset: Pick<Asset, "displayName">): string {
  return /\.([A-Za-z0-9]{1,8})$/.exec(asset.displayName)?.[1]?.toLowerCase() ?? "";
}

export function isPdf(asset: NamedFile): boolean {
  return fileExtension(asset) === "pdf" || asset.mimeType.toLowerCase() === "application/pdf";
}

/** Which of our readers takes the file. Ask `isPdf` first. */
export function documentKind(asset: NamedFile): DocumentKind | null {
  const extension = fileExtension(asset);
  const type = asset.mimeType.toLowerCase().split(";")[0]?.trim();
  if (extension === "docx" || type === DOCX_TYPE) return "docx";
  if (["md", "markdown"].includes(extension) || type === "text/markdown" || type === "text/x-markdown") {
    return "markdown";
  }
  return extension === "txt" || (extension === "" && type === "text/plain") ? "text" : null;
}

const KIND_LABELS: readonly [StringKey, string[]][] = [
  ["fileKindWord", ["doc", "docx", "odt", "rtf"]],
  ["fileKindSheet", ["xls", "xlsx", "ods", "csv", "tsv"]],
  ["fileKindSlides", ["ppt", "pptx", "odp", "key"]],
  ["fileKindMarkdown", ["md", "markdown"]],
  ["fileKindText", ["txt", "log"]],
  ["fileKindArchive", ["zip", "rar", "7z", "tar", "gz"]],
];

/** "PDF document", "Spreadsheet", or for a kind without a name "File HEIC". */
export function friendlyFileKind(asset: NamedFile, strings: StringTable): string {
  if (isPdf(asset)) return strings.fileKindPdf;
  const extension = fileExtension(asset);
  const label = KIND_LABELS.find(([, extensions]) => extensions.includes(extension))?.[0];
  return label ? strings[label] : `${strings.attachmentFile} ${extension.toUpperCase()}`.trim();
}

const RAW_TEXT_MAX_BYTES = 2 * 1024 * 1024;
const RAW_TEXT_EXTENSIONS =
  "txt md markdown json csv tsv log xml yml yaml html htm css js ts tsx jsx rtf ini toml sql sh py swift kt java c h cpp rb go";

/** Whether a file that no reader takes is shown as raw text. */
export function isTextPreviewable(asset: NamedFile & Pick<Asset, "sizeBytes">): boolean {
  if (asset.sizeBytes > RAW_TEXT_MAX_BYTES) return false;
  const type = asset.mimeType.toLowerCase();
  if (type.startsWith("text/") || type === "application/json" || type === "application/xml") return true;
  return RAW_TEXT_EXTENSIONS.split(" ").includes(fileExtension(asset));
}
