/*
 * Supplies the title and the note about stored data in the language of a given tag; a language's
 * record is built at its first request and kept.
 */
import { webTexts } from "../webTexts";

/**
 * The note states the lifetime of temporary files in words, so a change of that period needs all
 * six texts changed.
 */
export const storageUsageTexts = webTexts({
  title: {
    en: "On this device",
    pt: "Neste aparelho",
    es: "En este dispositivo",
    zh: "此设备上",
    ja: "この端末",
    ru: "На этом устройстве",
  },
  note: {
    en: "Conversations are text and take very little. Temporary files are a cache that Orvelline removes after a day.",
    pt: "As conversas são texto e ocupam muito pouco. Os arquivos temporários são um cache que o Orvelline remove depois de um dia.",
    es: "Las conversaciones son texto y ocupan muy poco. Los archivos temporales son una caché que Orvelline borra después de un día.",
    zh: "对话是文本，占用空间很小。临时文件是缓存，Orvelline 会在一天后将其清除。",
    ja: "会話はテキストなので、容量をほとんど使いません。一時ファイルはキャッシュで、1日たつとOrvellineが消去します。",
    ru: "Беседы — это текст, они занимают совсем немного. Временные файлы — это кэш, который Orvelline удаляет через сутки.",
  },
});
