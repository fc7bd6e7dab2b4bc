import { webTexts } from "../webTexts";

export const recycleBinTexts = webTexts({
  noneExpiring: {
    en: "Nothing here expires soon",
    pt: "Nada aqui expira em breve",
    es: "Nada de aquí vence pronto",
    zh: "没有即将到期的对话",
    ja: "期限が近い会話はありません",
    ru: "Скоро ничего не удалится",
  },
});
