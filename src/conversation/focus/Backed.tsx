import type { ReactNode } from "react";
import styles from "./focusRows.module.css";

/** Keeps words legible that stand bare in a focus view, where bubbles shine through the scrim behind them. */
export function Backed({ children }: { children: ReactNode }) {
  return <span className={styles.backed}>{children}</span>;
}
