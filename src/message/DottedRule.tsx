/*
 * Draws a decorative row of dots, hidden from assistive technology, in a colour and opacity the
 * caller may set.
 */
import styles from "./DottedRule.module.css";

/**
 * Built once at load; React elements are immutable, so all rules can share them.
 */
const DOTS = Array.from({ length: 20 }, (_, place) => place).map((place) => <span key={place} />);

interface DottedRuleProps {
  color?: string;
  opacity?: number;
  testID?: string;
}

/** Twenty dots, spread over the whole width. */
export function DottedRule({ color = "var(--color-textSecondary)", opacity = 0.4, testID }: DottedRuleProps) {
  return (
    <div aria-hidden="true" className={styles.rule} style={{ color, opacity }} data-testid={testID}>
      {DOTS}
    </div>
  );
}
