/*
 * Draws a search field with a button that empties it. The owner holds the query: typing and
 * clearing both go out through `onChange`, and the text comes back as `query`, which also decides
 * whether the button is there at all.
 */
import { useRef } from "react";
import { NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { Pressable } from "@/design/Pressable";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./SearchBox.module.css";
import { SearchField } from "./SearchField";

interface SearchBoxProps {
  label: string;
  placeholder: string;
  query: string;
  readOnly?: boolean;
  onChange(query: string): void;
}

/** The field that filters a list, as a sunken pill with a button that clears it. */
export function SearchBox({ label, placeholder, query, readOnly, onChange }: SearchBoxProps) {
  const { strings } = useAppLanguage();
  const field = useRef<HTMLInputElement>(null);
  const clear = () => {
    onChange("");
    // The button goes away once the query is empty, so the focus is handed to the field instead of
    // being lost with it.
    field.current?.focus();
  };
  return (
    <div className={styles.box}>
      <SearchField
        ref={field}
        aria-label={label}
        placeholder={placeholder}
        value={query}
        readOnly={readOnly}
        onChangeText={onChange}
      />
      {query !== "" && (
        <Pressable label={strings.clearSearch} className={styles.clear} disabled={readOnly} onPress={clear}>
          <NativeControlIcon name="close" size={18} />
        </Pressable>
      )}
    </div>
  );
}
