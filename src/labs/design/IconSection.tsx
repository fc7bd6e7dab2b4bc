/*
 * Draws every symbol of the path table with its name, so a symbol added to the table appears here
 * by itself. Underscores in a name become spaces, which also lets it wrap.
 */
import { MaterialSymbol } from "@/design/icons/MaterialSymbol";
import { MATERIAL_SYMBOL_PATHS, type SymbolName } from "@/design/icons/symbolPaths";
import styles from "./Gallery.module.css";
import { Section } from "./Section";

/**
 * `Object.keys` is typed as plain strings, hence the cast.
 */
const NAMES = Object.keys(MATERIAL_SYMBOL_PATHS) as SymbolName[];

export function IconSection() {
  return (
    <Section title="Icons">
      <ul className={styles.tiles}>
        {NAMES.map((name) => (
          <li key={name}>
            <MaterialSymbol name={name} />
            <span className={styles.name}>{name.replaceAll("_", " ")}</span>
          </li>
        ))}
      </ul>
    </Section>
  );
}
