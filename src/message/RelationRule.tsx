import styles from "./RelationRule.module.css";

export type RelationKind = "reply" | "continuation" | "merge";

interface RelationRuleProps {
  kind: RelationKind;
  color: string;
  opacity?: number;
  /** Draws a continuation as one bar, like a reply. */
  solid?: boolean;
}

/** The line that marks a kind of relation: a bar, a broken bar or three ticks. Bars stretch in a flex row. */
export function RelationRule({ kind, color, opacity = 1, solid = false }: RelationRuleProps) {
  const whole = kind === "reply" || (solid && kind !== "merge");
  return (
    <span
      aria-hidden="true"
      className={kind === "merge" ? styles.ticks : styles.bar}
      style={{ color, opacity }}
      data-testid={`relation-rule-${kind}`}
    >
      <span />
      {!whole && <span />}
      {!whole && <span />}
    </span>
  );
}
