/*
 * Shows one set of sample actions in two menus, one opened by a tap and one by a long press or a
 * right-click. Both report into `choice`, which the caption displays. The second menu can also be
 * opened through its ref, by way of a context that wraps it.
 */
import { useRef, useState } from "react";
import { nativeMenuIcons } from "@/design/icons/menuIcons";
import { MenuView, type MenuViewHandle } from "@/design/menus/MenuView";
import { MessageMenuTrigger } from "@/design/menus/MessageMenuTrigger";
import type { MenuAction } from "@/design/menus/menuAction";
import { MessageMenuTriggerContext } from "@/design/menus/menuSession";
import { Row, Section } from "./Section";
import styles from "./samples.module.css";
import { Trigger } from "./Trigger";

/**
 * The sheet samples use this list too. The on and off states are constants, so choosing an order
 * changes the caption but doesn't move the mark.
 */
export const SAMPLE_ACTIONS: MenuAction[] = [
  { title: "Reply", image: nativeMenuIcons.reply },
  { title: "Share", image: nativeMenuIcons.share, attributes: { disabled: true } },
  {
    title: "Order",
    image: nativeMenuIcons.filter,
    subactions: [
      { title: "Newest first", state: "on" },
      { title: "Oldest first", state: "off" },
    ],
  },
  {
    title: "",
    displayInline: true,
    subactions: [{ title: "Delete", image: nativeMenuIcons.delete, attributes: { destructive: true } }],
  },
];

export function MenuSection() {
  const [choice, setChoice] = useState("nothing");
  // Read only when the context's function runs, because the ref is null until the menu has
  // mounted; a call before that does nothing.
  const messageMenu = useRef<MenuViewHandle>(null);
  return (
    <Section title="Menus">
      <Row caption={`Last chosen: ${choice}`}>
        <MenuView actions={SAMPLE_ACTIONS} onPressAction={setChoice}>
          <Trigger aria-haspopup="menu">Tap menu</Trigger>
        </MenuView>
        <MessageMenuTriggerContext value={() => messageMenu.current?.show()}>
          <MenuView
            ref={messageMenu}
            shouldOpenOnLongPress
            actions={SAMPLE_ACTIONS}
            onPressAction={setChoice}
          >
            <MessageMenuTrigger feedback="none" className={styles.bubble}>
              Hold me, or right-click
            </MessageMenuTrigger>
          </MenuView>
        </MessageMenuTriggerContext>
      </Row>
    </Section>
  );
}
