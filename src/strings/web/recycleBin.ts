/*
 * Two lines for the Recycle Bin: one for an action that got only partway, one for when no
 * conversation is close to expiring.
 */
import { webTexts } from "../webTexts";

/**
 * `unfinished` does not name the action that stopped. `noneExpiring` speaks only of what expires
 * soon, so it does not mean that the bin is empty.
 */
export const recycleBinTexts = webTexts({
  unfinished: {
    en: "Couldn’t finish. Some conversations are still in the Recycle Bin. Try again.",
    pt: "Não foi possível concluir. Algumas conversas ainda estão na Lixeira. Tente novamente.",
    es: "No se pudo terminar. Algunas conversaciones siguen en la Papelera. Inténtalo de nuevo.",
    zh: "未能全部完成。部分对话仍在回收站中，请重试。",
    ja: "完了できませんでした。一部の会話がゴミ箱に残っています。もう一度試してください。",
    ru: "Не удалось завершить. Часть бесед осталась в корзине. Повторите попытку.",
  },
  noneExpiring: {
    en: "Nothing here expires soon",
    pt: "Nada aqui expira em breve",
    es: "Nada de aquí vence pronto",
    zh: "没有即将到期的对话",
    ja: "期限が近い会話はありません",
    ru: "В ближайшие дни ничего не удалится",
  },
});
