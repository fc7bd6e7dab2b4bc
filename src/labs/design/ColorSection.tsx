/*
 * Draws a tile for each colour role of the current theme, with its value as a swatch and its name
 * below. `fieldInset` holds a shadow, not a colour, so it goes to `boxShadow`. The zero-width
 * space before each capital lets a name such as `accentSoft` wrap between its words.
 */
import { useTheme } from "@/design/theme/useTheme";
import styles from "./Gallery.module.css";
import { Section } from "./Section";

export function ColorSection() {
  const { colors } = useTheme();
  return (
    <Section title="Colours">
      <ul className={styles.tiles}>
        {Object.entries(colors).map(([role, value]) => (
          <li key={role}>
            <span
              className={styles.swatch}
              style={role === "fieldInset" ? { boxShadow: value } : { backgroundColor: value }}
            />
            <span className={styles.name}>{role.replace(/[A-Z]/g, "\u200B$&")}</span>
          </li>
        ))}
      </ul>
    </Section>
  );
}
