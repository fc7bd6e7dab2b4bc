/*
 * Draws one row of the Recycle Bin, whose press means different things by mode: it opens the
 * reader, or in selection mode toggles the row. The texts and the danger colour come from
 * trashTexts, and the actions go to the bin with this row's id. The menu sits beside the pressable
 * area and is opened through its handle.
 */
import { useRef } from "react";
import { classes } from "@/design/css";
import { nativeMenuIcons } from "@/design/icons/menuIcons";
import { MenuView, type MenuViewHandle } from "@/design/menus/MenuView";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { conversationInitials } from "@/domain";
import type { TrashedConversation } from "@/repositories/client";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { SelectionCheck } from "../SelectionCheck";
import type { RecycleBin } from "./recycleBin";
import styles from "./TrashRow.module.css";
import { trashTexts } from "./trashRules";

interface TrashRowProps {
  bin: RecycleBin;
  conversation: TrashedConversation;
  /**
   * The same moment for the whole list, so that the rows count their days from one point.
   */
  now: number;
  /**
   * Holds back the long press while the bin is at work.
   */
  busy: boolean;
  /** Absent outside selection mode. */
  selected?: boolean;
  /**
   * Position comes as a prop because, in a virtualised list, the first row in the DOM need not be
   * the first of the list.
   */
  first: boolean;
  last: boolean;
}

/** A deleted conversation. A long press, a right click or the menu key offers to restore or erase it unread. */
export function TrashRow({ bin, conversation, now, busy, selected, first, last }: TrashRowProps) {
  const language = useAppLanguage();
  const { strings } = language;
  // The menu has no children of its own to press, so the long press on the row shows it through
  // this handle.
  const menu = useRef<MenuViewHandle>(null);
  const { id, title, preview } = conversation;
  const { name, countdown, facts, inDanger } = trashTexts(conversation, now, language);
  // Compares with undefined, since false is a row in selection mode that isn't chosen. Testing for
  // truth would make such a row open the reader instead of joining the selection.
  const selecting = selected !== undefined;

  return (
    <div className={classes(styles.frame, first && styles.first, last && styles.last)}>
      <Pressable
        className={styles.row}
        role={selecting ? "checkbox" : undefined}
        aria-checked={selected}
        label={`${name}, ${countdown}`}
        hint={selecting ? undefined : strings.trashOpenHint}
        testID={`trash-row-${id}`}
        onPress={() => (selecting ? bin.toggle(id) : bin.read(conversation))}
        onLongPress={selecting || busy ? undefined : () => menu.current?.show()}
      >
        {selecting && (
          <SelectionCheck selected={selected} size={26} iconSize={14} testID={`trash-row-check-${id}`} />
        )}
        <span className={styles.tile}>{conversationInitials(title)}</span>
        <span className={styles.texts}>
          <Text variant="headline" lines={1}>
            {name}
          </Text>
          {preview && (
            <Text variant="callout" color="textSecondary" lines={1}>
              {preview}
            </Text>
          )}
          <Text variant="footnote" color={inDanger ? "danger" : "textSecondary"}>
            {facts}
          </Text>
        </span>
      </Pressable>
      <MenuView
        ref={menu}
        className={styles.menuAnchor}
        actions={[
          { id: "restore", title: strings.trashRestore, image: nativeMenuIcons.restore },
          {
            id: "erase",
            title: strings.trashDeleteNow,
            image: nativeMenuIcons.delete,
            attributes: { destructive: true },
          },
        ]}
        onPressAction={(chosenId) => (chosenId === "restore" ? bin.restore([id]) : bin.erase([id]))}
      >
        {null}
      </MenuView>
    </div>
  );
}
