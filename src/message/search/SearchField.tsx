import type { ComponentProps } from "react";
import { Icon } from "@/design/icons/Icon";
import { isCompositionKey } from "@/platform/input/textEditing";
import { keyboard } from "@/platform/keyboard/keyboard";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./SearchField.module.css";

interface SearchFieldProps extends ComponentProps<"input"> {
  onChangeText: (text: string) => void;
}

/** The magnifier and the text of a query, for a row that its owner draws. */
export function SearchField({ onChangeText, ...input }: SearchFieldProps) {
  const { strings } = useAppLanguage();
  return (
    <label className={styles.field}>
      <Icon name="search" size={20} />
      {/* biome-ignore lint/a11y/useSemanticElements: the type "search" brings a clear button of its own, and takes Escape for it */}
      <input
        role="searchbox"
        className={styles.input}
        aria-label={strings.searchConversations}
        enterKeyHint="search"
        autoCapitalize="none"
        autoComplete="off"
        autoCorrect="off"
        spellCheck={false}
        onChange={(event) => onChangeText(event.target.value)}
        onKeyDown={({ key, nativeEvent }) => {
          // The hits are there already; the key only uncovers them. With real keys the focus stays.
          if (key === "Enter" && !isCompositionKey(nativeEvent) && keyboard.isVisible()) keyboard.dismiss();
        }}
        {...input}
      />
    </label>
  );
}
