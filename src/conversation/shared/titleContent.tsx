import type { ReactNode } from "react";
import { resolveInlineSyntax } from "@/domain";
import { MarkedText } from "@/message/MarkedText";

/** A title with its typed emphasis drawn and the markers taken out, for a text element of the caller's. */
export function titleContent(title: string): ReactNode {
  const { text, marks } = resolveInlineSyntax(title);
  return marks.length === 0 ? text : <MarkedText text={text} marks={marks} />;
}

/** A title without its emphasis markers, for labels and shared text. */
export function plainTitle(title: string): string {
  return resolveInlineSyntax(title).text;
}
