import { type ReactNode, useState } from "react";
import { NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./InfoHint.module.css";

/** An info button to stand beside a title, and the note that it shows, to stand under it. Neither for no text. */
export function useInfoHint(text: string, baseId: string): { button: ReactNode; note: ReactNode } {
  const { strings } = useAppLanguage();
  const [expanded, setExpanded] = useState(false);
  if (text === "") return { button: null, note: null };
  return {
    button: (
      <Pressable
        label={strings.moreInfo}
        aria-expanded={expanded}
        hitSlop={10}
        className={styles.button}
        testID={`${baseId}-info`}
        onPress={() => setExpanded(!expanded)}
      >
        <NativeControlIcon name="info" size={18} />
      </Pressable>
    ),
    // The region stands before its text comes, or a screen reader wouldn't say it.
    note: (
      <div aria-live="polite" className={styles.region}>
        {expanded && (
          <Text as="p" variant="footnote" color="textSecondary" testID={`${baseId}-note`}>
            {text}
          </Text>
        )}
      </div>
    ),
  };
}
