import type { ReactNode } from "react";
import { OrvellineMark } from "@/design/OrvellineMark";
import { Text } from "@/design/Text";
import { typeScale } from "@/design/theme/tokens";
import { useTheme } from "@/design/theme/useTheme";
import styles from "./ResourceBubble.module.css";

/** The width that the avatar and its gap take beside a bubble. */
export const RESOURCE_AVATAR_INSET = 32;

interface ResourceBubbleRowProps {
  children: ReactNode;
  maxWidth?: number | string;
  /** When false the children are drawn alone. */
  enabled?: boolean;
}

/** The app's mark as a small avatar at the foot of a bubble. */
export function ResourceBubbleRow({ children, maxWidth, enabled = true }: ResourceBubbleRowProps) {
  if (!enabled) return children;
  return (
    <div className={styles.row} style={{ maxWidth }} data-testid="resource-bubble-row">
      <span aria-hidden="true" className={styles.avatar} data-testid="resource-sender-avatar">
        <OrvellineMark size={22} />
      </span>
      {children}
    </div>
  );
}

export function ResourceBubbleHeader({ name, countLabel }: { name: string; countLabel: string }) {
  const countColor = useTheme().mode === "light" ? "accentText" : "accent";
  return (
    <span className={styles.header}>
      <Text variant="label" color="textSecondary" cap={typeScale.label}>
        {name}
      </Text>
      <Text variant="caption" color={countColor} cap={typeScale.caption}>
        {countLabel}
      </Text>
    </span>
  );
}
