import type { WithCounts } from "./counts";
import type { StringKey } from "./tables/en";

export type { StringKey };

/** The texts of one language, by their keys. */
export type Texts = Readonly<Record<StringKey, string>>;

/** Every text of the interface in one language. One instance per language, so it can stand for the language. */
export type StringTable = Texts & WithCounts;
