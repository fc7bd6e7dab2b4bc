import { useEffect, useRef } from "react";
import { Text } from "@/design/Text";
import type { Notice } from "./messages";
import styles from "./NoticeLine.module.css";

/** The region stands before its text comes, or a screen reader wouldn't say it. */
export function NoticeLine({ notice }: { notice: Notice | null }) {
  const line = useRef<HTMLElement>(null);
  const text = notice?.text;
  // On a small screen it may stand below what is in view, and the press would seem to have done nothing.
  useEffect(() => void (text && line.current?.scrollIntoView({ block: "nearest" })), [text]);
  return (
    <Text
      ref={line}
      as="p"
      variant="footnote"
      color={notice?.failed ? "danger" : "textSecondary"}
      aria-live="polite"
      className={styles.line}
      testID="storage-message"
    >
      {text}
    </Text>
  );
}
