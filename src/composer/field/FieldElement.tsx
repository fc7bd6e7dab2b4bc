import type { HTMLAttributes, Ref } from "react";
import type { FieldKind } from "./composerField";

interface FieldElementProps extends HTMLAttributes<HTMLElement> {
  ref: Ref<HTMLDivElement & HTMLTextAreaElement>;
  kind: FieldKind;
}

/** The empty element that `createField` makes a field of. */
export function FieldElement({ kind, ...shared }: FieldElementProps) {
  if (kind === "plain") return <textarea dir="auto" rows={1} {...shared} />;
  return (
    // biome-ignore lint/a11y/useSemanticElements: a textarea can't show formatting
    <div role="textbox" aria-multiline tabIndex={0} contentEditable="plaintext-only" dir="auto" {...shared} />
  );
}
