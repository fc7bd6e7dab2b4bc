/*
 * Offers a chip for each variant and shows the chosen one in a test field below. The variant's id
 * is the field's key, so switching mounts a new field with empty measures and text of its own, and
 * nothing carries over.
 */
import { useState } from "react";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import styles from "./ComposerNativeLab.module.css";
import { LabInput } from "./LabInput";
import { COMPOSER_LAB_VARIANTS, type ComposerLabVariant } from "./variants";

/** Shows at which step between a bare field and the composer the field's behaviour changes. */
export function ComposerNativeLab() {
  // The selection is the variant object itself, and chips compare by identity. That works because
  // the list is built once, when its module loads.
  const [selected, select] = useState(COMPOSER_LAB_VARIANTS[0] as ComposerLabVariant);
  return (
    <main className={styles.lab}>
      <div className={styles.chips}>
        {COMPOSER_LAB_VARIANTS.map((variant) => (
          <Pressable
            key={variant.id}
            aria-pressed={variant === selected}
            className={styles.chip}
            onPress={() => select(variant)}
          >
            {variant.id}
          </Pressable>
        ))}
      </div>
      <div className={styles.content}>
        <h1 className={styles.title}>
          {selected.id} — {selected.title}
        </h1>
        <Text as="p" variant="callout" color="textSecondary">
          DEV ONLY · Text is never logged. Switch variants, then run A/Return/B, four lines, and a wrapping
          paragraph.
        </Text>
        <LabInput key={selected.id} variant={selected} />
      </div>
    </main>
  );
}
