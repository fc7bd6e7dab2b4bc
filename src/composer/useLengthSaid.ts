import { useState } from "react";
import { useSaidAtRest } from "@/design/useSaidAtRest";
import { MAX_MESSAGE_LENGTH, MESSAGE_LENGTH_WARNING } from "@/domain";
import { useAppLanguage } from "@/strings/useAppLanguage";

/** "9,500 / 10,000". */
export const lengthText = (length: number, tag: string): string =>
  `${length.toLocaleString(tag)} / ${MAX_MESSAGE_LENGTH.toLocaleString(tag)}`;

const levelOf = (length: number) =>
  Number(length >= MESSAGE_LENGTH_WARNING) + Number(length > MAX_MESSAGE_LENGTH);

/** Has a screen reader say a text's length as it comes near the limit and as it passes it, but not at every key. */
export function useLengthSaid(length: number): void {
  const { tag } = useAppLanguage();
  const level = levelOf(length);
  const [last, setLast] = useState({ level, rises: 0 });
  if (level !== last.level) setLast({ level, rises: last.rises + Number(level > last.level) });
  useSaidAtRest((level > 0 && last.rises) || null, lengthText(length, tag));
}
