import { webTexts } from "../webTexts";

export const fullDiskTexts = webTexts({
  /** Follows the sentence that says what has failed. The disk may be the device's or that of the copy's folder. */
  makeRoom: {
    en: "The disk seems to be full. Free up some space and try again.",
    pt: "O armazenamento parece estar cheio. Libere espaço e tente de novo.",
    es: "Parece que el almacenamiento está lleno. Libera espacio e inténtalo de nuevo.",
    zh: "存储空间似乎已满。请释放一些空间后重试。",
    ja: "空き容量がないようです。容量を空けてからもう一度試してください。",
    ru: "Похоже, на диске нет места. Освободите его и повторите попытку.",
  },
  messageNotSent: {
    en: "Message wasn’t sent.",
    pt: "A mensagem não foi enviada.",
    es: "El mensaje no se envió.",
    zh: "消息未发送。",
    ja: "メッセージを送信できませんでした。",
    ru: "Сообщение не отправлено.",
  },
  editNotSaved: {
    en: "Edit wasn’t saved.",
    pt: "A edição não foi salva.",
    es: "La edición no se guardó.",
    zh: "修改未保存。",
    ja: "編集を保存できませんでした。",
    ru: "Правка не сохранена.",
  },
});
