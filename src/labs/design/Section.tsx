/*
 * Gives the samples a common frame: a titled section holding captioned rows. The title is used
 * twice, as the visible heading and as the `aria-label` that makes the section a named region for
 * assistive technology.
 */
import type { ReactNode } from "react";
import { Text } from "@/design/Text";
import styles from "./Gallery.module.css";

export function Section({ title, children }: { title: string; children: ReactNode }) {
  return (
    <section className={styles.section} aria-label={title}>
      <Text as="h2" variant="title">
        {title}
      </Text>
      {children}
    </section>
  );
}

/** Samples side by side under a caption. */
export function Row({ caption, children }: { caption: string; children: ReactNode }) {
  return (
    <div>
      <Text variant="footnote" color="textSecondary">
        {caption}
      </Text>
      <div className={styles.row}>{children}</div>
    </div>
  );
}
