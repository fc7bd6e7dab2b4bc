/*
 * Builds note texts from a few stock sentences in a seeded shuffle, then adds two of the search
 * words by a note's position, so the number of hits follows from the total alone.
 */
import { createSeededRandom } from "@/repositories/development/seededRandom";

export const JAPANESE_WORDS = { frequent: "今日", rare: "かわせみ", absent: "といいます" };

/**
 * None of these holds one of the three words above; otherwise the hits would no longer follow from
 * the position.
 */
const SENTENCES = [
  "明日は東京で会議があります。",
  "駅の近くに新しいパン屋ができたらしい。",
  "帰りに牛乳と卵を買うのを忘れないこと。",
  "母に電話して、週末の予定を聞いてみる。",
  "図書館で借りた本は来週の火曜日までに返す。",
  "雨がやんだら、川沿いを少し歩いてみたい。",
  "資料の三ページ目は、もう一度書き直したほうがいいかもしれません。",
  "新しいiPhoneの設定にずいぶん時間がかかった。",
  "せっかくなので、みんなでお昼を食べに行きました。",
  "わからないことは、そのままにしないですぐに調べる。",
];

/** The texts of so many notes: the frequent word stands in every third, the rare one in 30. */
export function japaneseNotes(total: number): string[] {
  const random = createSeededRandom(1);
  return Array.from({ length: total }, (_, index) => {
    const sentences = random.shuffled(SENTENCES).slice(0, random.between(1, 3));
    if (index % 3 === 2) sentences.push(`${JAPANESE_WORDS.frequent}はここまで。`);
    // For 50,000 notes the step is 1,667, which gives 30 hits; rounding up keeps them from being
    // more.
    if (index % Math.ceil(total / 30) === 0) sentences.push(`また${JAPANESE_WORDS.rare}を見た。`);
    return sentences.join("");
  });
}
