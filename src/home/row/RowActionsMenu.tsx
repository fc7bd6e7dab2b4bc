/*
 * Wraps a button in the menu of a row's actions and passes the chosen one on with its
 * conversation. The menu opens and closes by itself; `open` only mirrors that for `aria-expanded`.
 */
import { useState } from "react";
import { Icon } from "@/design/icons/Icon";
import { MenuView } from "@/design/menus/MenuView";
import { Pressable } from "@/design/Pressable";
import type { ConversationRowVM } from "@/repositories/client";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./ConversationRow.module.css";
import { type ConversationActionHandler, rowActions } from "./rowActions";

interface RowActionsMenuProps {
  conversation: ConversationRowVM;
  /** The conversation's name as plain text. */
  name: string;
  /**
   * The same as the row's own: -1 takes the button out of the Tab order together with its row.
   */
  tabIndex: number;
  onAction: ConversationActionHandler;
}

/** A row's actions, behind a button that shows for a mouse and a keyboard and is always there for a screen reader. */
export function RowActionsMenu({ conversation, name, tabIndex, onAction }: RowActionsMenuProps) {
  const { strings } = useAppLanguage();
  const [open, setOpen] = useState(false);
  const actions = rowActions(conversation, strings);
  return (
    <MenuView
      className={styles.menu}
      actions={actions}
      onOpenMenu={() => setOpen(true)}
      onCloseMenu={() => setOpen(false)}
      onPressAction={(chosenId) => {
        // Looked up and not cast: the entry found carries an id typed as `ConversationAction`, and
        // an id that matches none is dropped.
        const chosen = actions.find(({ id }) => id === chosenId);
        if (chosen) onAction(conversation, chosen.id);
      }}
    >
      <Pressable
        className={styles.more}
        label={`${strings.actionsFor} ${name}`}
        aria-haspopup="menu"
        aria-expanded={open}
        tabIndex={tabIndex}
      >
        <Icon name="more" size={20} />
      </Pressable>
    </MenuView>
  );
}
