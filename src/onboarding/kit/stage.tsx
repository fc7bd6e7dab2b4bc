import type { ReactNode } from "react";
import { classes } from "@/design/css";
import { Text } from "@/design/Text";
import { useReduceMotion } from "@/design/useReduceMotion";
import { useMoments } from "../useMoments";
import styles from "./stage.module.css";

interface Words {
  title: string;
  body: string;
}

export function Copy({ title, body }: Words) {
  return (
    <div className={styles.copy}>
      <Text as="h1" variant="largeTitle" cap={1.4} className={styles.title}>
        {title}
      </Text>
      <Text as="p" variant="callout" color="textSecondary" cap={1.6} className={styles.body}>
        {body}
      </Text>
    </div>
  );
}

/** Holds mock-ups, which a screen reader skips. */
export function Demo({ className, children }: { className?: string; children: ReactNode }) {
  return (
    <div className={classes(styles.demo, className)} aria-hidden>
      {children}
    </div>
  );
}

/** One whole picture: its words, the mock-ups under them, and notes that are read out. */
export function Stage({ title, body, notes, children }: Words & { notes?: ReactNode; children: ReactNode }) {
  return (
    <div className={styles.stage}>
      <Copy title={title} body={body} />
      <div className={styles.picture}>
        <Demo>{children}</Demo>
        {notes}
      </div>
    </div>
  );
}

/** A scene whose few things stand in the middle of the screen. */
export function CenteredStage({ children }: { children: ReactNode }) {
  return <div className={styles.centered}>{children}</div>;
}

/** Shows its children one after another, each in place of the one before, and stays on the last. */
export function Moments({ children }: { children: ReactNode[] }) {
  return children[useMoments(children.length, useReduceMotion())];
}
