import { classes } from "../css";
import styles from "./GlassBackground.module.css";

interface GlassBackgroundProps {
  radius: number;
  /** Without the shadow. */
  flat?: boolean;
  /** A translucent dark plate for controls that stand on a picture. */
  overMedia?: boolean;
}

/** The plate behind a control. It goes first into a positioned parent, which it fills. */
export function GlassBackground({ radius, flat = false, overMedia = false }: GlassBackgroundProps) {
  return (
    <span
      className={classes(styles.plate, overMedia ? styles.overMedia : !flat && styles.raised)}
      style={{ borderRadius: radius }}
    />
  );
}
