import { webTexts } from "../webTexts";

/** The question before a restore where a count is one. Each count is filled in together with its noun. */
export const restoreOfOneTexts = webTexts({
  conversation: {
    en: "{n} conversation",
    pt: "{n} conversa",
    es: "{n} conversación",
    zh: "{n} 个对话",
    ja: "{n}件の会話",
    ru: "{n} беседа",
  },
  conversations: {
    en: "{n} conversations",
    pt: "{n} conversas",
    es: "{n} conversaciones",
    zh: "{n} 个对话",
    ja: "{n}件の会話",
    ru: "{n} бесед",
  },
  restored: {
    en: "{conversations} and {messages} will be restored. Nothing on this device is overwritten.",
    pt: "{conversations} e {messages} serão restauradas. Nada neste aparelho é substituído.",
    es: "{conversations} y {messages} se restaurarán. No se sobrescribe nada en este dispositivo.",
    zh: "将恢复 {conversations}和 {messages}。此设备上的内容不会被覆盖。",
    ja: "{conversations}と{messages}を復元します。この端末のデータは上書きされません。",
    ru: "Будут восстановлены {conversations} и {messages}. На этом устройстве ничего не перезаписывается.",
  },
  rebuilt: {
    en: "The saved app data in this folder is missing, so {conversations} and {messages} are rebuilt from their readable files: text only. Marks, replies, merges and drafts cannot be recovered. Nothing on this device is overwritten.",
    pt: "Os dados salvos do app não estão nesta pasta, então {conversations} e {messages} são reconstruídas a partir dos arquivos legíveis: somente texto. Marcações, respostas, mesclagens e rascunhos não podem ser recuperados. Nada neste aparelho é substituído.",
    es: "Faltan los datos guardados de la app en esta carpeta, así que {conversations} y {messages} se reconstruyen a partir de sus archivos legibles: solo texto. Las marcas, respuestas, combinaciones y borradores no se pueden recuperar. No se sobrescribe nada en este dispositivo.",
    zh: "此文件夹中缺少已保存的应用数据，因此将根据可读文件重建 {conversations}（{messages}）：仅含文本。标记、回复、合并和草稿无法恢复。此设备上的内容不会被覆盖。",
    ja: "このフォルダにはアプリの保存データがないため、{conversations}（{messages}）を閲覧用のファイルからテキストのみで再構成します。マーク、返信、結合、下書きは復元できません。この端末のデータは上書きされません。",
    ru: "В этой папке нет сохранённых данных приложения, поэтому {conversations} и {messages} будут собраны из читаемых файлов: только текст. Отметки, ответы, слияния и черновики восстановить нельзя. На этом устройстве ничего не перезаписывается.",
  },
});
