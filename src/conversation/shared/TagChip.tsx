import type { ReactNode } from "react";
import { useTheme } from "@/design/theme/useTheme";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./TagChip.module.css";
import { tagTone } from "./tagTone";

/** A tag as a small tilted label. */
export function TagChip({ name, color, testID }: { name: string; color: string; testID?: string }) {
  const { bg, fg } = tagTone(useTheme(), color);
  return (
    <span className={styles.chip} style={{ backgroundColor: bg, color: fg }} data-testid={testID}>
      {name}
    </span>
  );
}

/** Marks a conversation as a copy. Hidden from screen readers. */
export function DuplicatedTag({ testID }: { testID?: string }) {
  const { strings } = useAppLanguage();
  return (
    <span className={styles.duplicated} aria-hidden data-testid={testID}>
      {strings.duplicatedTag}
    </span>
  );
}

/** The tags beside a title, which gets its room first. */
export function TagRow({ children }: { children: ReactNode }) {
  return <span className={styles.row}>{children}</span>;
}
