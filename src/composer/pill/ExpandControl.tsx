/*
 * Offers a single action, expanding the editor, in one of two shapes. A contextual composer gets a
 * glass button that expands on press; elsewhere a "+" opens a menu with that one entry.
 */
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { Icon } from "@/design/icons/Icon";
import { nativeMenuIcons } from "@/design/icons/menuIcons";
import { MenuView } from "@/design/menus/MenuView";
import { Pressable } from "@/design/Pressable";
import { size } from "@/design/theme/tokens";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./Pill.module.css";

/** The composer's own "+", for a host that brings no tools: all it can do is expand. */
export function ExpandControl({ contextual, onExpand }: { contextual: boolean; onExpand(): void }) {
  const { strings } = useAppLanguage();
  if (contextual) {
    return (
      <NativeGlassButton
        symbol="plus"
        size="composer"
        appearance="filled"
        label={strings.expandEditor}
        onPress={onExpand}
      />
    );
  }
  // Pressing the "+" opens the menu, and onExpand runs when the entry is chosen. The handler
  // doesn't look at the action's id, which holds as long as there is one entry; a second would
  // need the two told apart.
  return (
    <MenuView
      actions={[{ id: "expand", title: strings.expandEditor, image: nativeMenuIcons.expand }]}
      onPressAction={onExpand}
    >
      <Pressable label={strings.tools} aria-haspopup="menu" className={styles.tools}>
        <span className={styles.toolsDisc}>
          <Icon name="plus" size={size.icon.md} />
        </span>
      </Pressable>
    </MenuView>
  );
}
