const plurals = new Intl.PluralRules("ru");

/**
 * What Russian says after 2 to 4, after 5 and more, and after 21, 31 and so on. The tables have one of them for every
 * count but 1. A noun without the third has several cases there, and keeps the table's own form.
 */
const NOUNS: readonly [few: string, many: string, one?: string][] = [
  ["беседы", "бесед"],
  ["сообщения", "сообщений", "сообщение"],
  ["ответа", "ответов", "ответ"],
  ["файла", "файлов", "файл"],
  ["объекта", "объектов", "объект"],
  ["результата", "результатов", "результат"],
  ["правки", "правок", "правка"],
  ["дня", "дней", "день"],
];

/** Gives each Russian noun that follows a count the form for that count. Texts in other languages have none. */
export function agreeWithCounts(text: string): string {
  return text.replace(/(\d+)( связанных)? (\p{L}+)/gu, (written, count, adjective = "", noun) => {
    const forms = NOUNS.find((known) => known.includes(noun));
    if (!forms) return written;
    const [few, many, one = noun] = forms;
    const category = plurals.select(Number(count));
    const form = category === "few" ? few : category === "one" && !adjective ? one : many;
    return `${count}${adjective} ${form}`;
  });
}
