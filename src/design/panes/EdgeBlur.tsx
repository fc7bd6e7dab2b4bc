import styles from "./panes.module.css";

const SIX_DIGIT_HEX = /^#[0-9a-f]{6}$/i;

interface EdgeBlurProps {
  edge?: "top" | "bottom";
  height: number;
  color: string;
  /** Asks for the gradient rather than a variable blur. There is none, so the gradient is drawn either way. */
  fade?: boolean;
}

/** Softens the edge at which content scrolls out of sight, in the colour of what lies behind. */
export function EdgeBlur({ edge = "top", height, color }: EdgeBlurProps) {
  const fill = SIX_DIGIT_HEX.test(color)
    ? { backgroundImage: `linear-gradient(${edge === "top" ? 180 : 0}deg, ${color} 0%, transparent 100%)` }
    : { backgroundColor: color, opacity: 0.5 };
  return (
    <div
      aria-hidden
      className={styles.blur}
      data-testid={`edge-blur-${edge}`}
      style={{ [edge]: 0, height, ...fill }}
    />
  );
}
