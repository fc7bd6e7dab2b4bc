import { type AssetKind, type MediaSummary, summarizeAssets } from "@/domain";
import type { SourceAssets } from "@/repositories/client";
import { fillTemplate } from "@/strings/template";

interface Forms {
  icon: string;
  /** For a single attachment; a file goes by its name if it has one. */
  one?: readonly string[];
  many: readonly string[];
}

/**
 * Every line that has ever named a source's attachments in a combined text, which keeps the words of the day and
 * the language it was made in. They are data, not interface texts: only ever add to them. When `mediaSummary`
 * says something new, a test asks for it here.
 */
const STORED_FORMS: Record<AssetKind | NonNullable<MediaSummary["mixed"]>, Forms> = {
  image: {
    icon: "📸",
    one: ["Photo", "Foto", "照片", "写真", "Фото"],
    many: ["{n} photos", "{n} fotos", "{n} 张照片", "{n}枚の写真", "{n} 枚の写真", "{n} фото"],
  },
  gif: {
    icon: "🎞️",
    one: ["GIF"],
    many: ["{n} GIFs", "{n} 个 GIF", "{n}件のGIF", "{n} 件のGIF", "{n} GIF"],
  },
  video: {
    icon: "🎥",
    one: ["Video", "Vídeo", "视频", "動画", "Видео"],
    many: ["{n} videos", "{n} vídeos", "{n} 个视频", "{n}本の動画", "{n} 本の動画", "{n} видео"],
  },
  file: {
    icon: "📄",
    one: ["File", "Arquivo", "Archivo", "文件", "ファイル", "Файл"],
    many: [
      ...["{n} files", "{n} arquivos", "{n} archivos", "{n} 个文件", "{n}件のファイル", "{n} 件のファイル"],
      ...["{n} файл", "{n} файла", "{n} файлов"],
    ],
  },
  visual: {
    icon: "📸",
    many: [
      ...["{n} photos and videos", "{n} fotos e vídeos", "{n} fotos y videos", "{n} 个照片和视频"],
      ...["{n}件の写真と動画", "{n} 件の写真と動画", "{n} фото и видео"],
    ],
  },
  any: {
    icon: "📎",
    many: [
      ...["{n} attachments", "{n} anexos", "{n} adjuntos", "{n} 个附件"],
      ...["{n}件の添付ファイル", "{n} 件の添付ファイル", "{n} вложение", "{n} вложения", "{n} вложений"],
    ],
  },
};

/** The lines under which a combined text may hold these attachments. */
export function storedSummaries({ assets }: Pick<SourceAssets, "assets">): string[] {
  const summary = summarizeAssets(assets);
  if (!summary) return [];
  const { kind, count, name, mixed } = summary;
  const { icon, one = [], many } = STORED_FORMS[mixed ?? kind];
  const single = kind === "file" && name ? [name, ...one] : one;
  const forms = count === 1 ? single : many.map((form) => fillTemplate(form, { n: count }));
  return forms.map((form) => `${icon} ${form}`);
}
