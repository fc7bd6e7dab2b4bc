/*
 * Puts a message's menu between its caller and MenuView, so that a choice is held while the menu
 * is up and handed on after the close is reported. One ref holds the present opening: opening
 * fills it, a press adds the choice, and closing empties it. A new anchorKey remounts the inner
 * component, which ends an opening of the former anchor without delivering its choice.
 */
import { useImperativeHandle, useLayoutEffect, useRef } from "react";
import { MenuView, type MenuViewHandle, type MenuViewProps } from "@/design/menus/MenuView";
import { MessageMenuTriggerContext } from "@/design/menus/menuSession";
import { useLatestCallback } from "@/lib/useLatestCallback";

/** A menu that belongs to one message, and whose choice is delivered only after it has closed. */
export function MessageMenuView({ anchorKey, ...menu }: MenuViewProps & { anchorKey: string }) {
  return <MenuOfOneAnchor key={anchorKey} {...menu} />;
}

function MenuOfOneAnchor({ onOpenMenu, onCloseMenu, onPressAction, children, ref, ...menu }: MenuViewProps) {
  const view = useRef<MenuViewHandle>(null);
  const opening = useRef<{ choice?: string }>(null);
  const show = useLatestCallback(() => view.current?.show());
  useImperativeHandle(ref, () => ({ show }), [show]);

  const close = useLatestCallback((delivers: boolean) => {
    // Null means that no opening is pending, so a second close, such as an unmount after a normal
    // one, reports nothing.
    if (!opening.current) return;
    const { choice } = opening.current;
    opening.current = null;
    onCloseMenu?.();
    if (choice && delivers) onPressAction?.(choice);
  });
  // `close` must keep its identity across renders, or this cleanup would end an open menu on a
  // mere redraw.
  useLayoutEffect(() => () => close(false), [close]);

  return (
    <MenuView
      {...menu}
      ref={view}
      onOpenMenu={(measureTrigger) => {
        opening.current = {};
        onOpenMenu?.(measureTrigger);
      }}
      onPressAction={(choice) => {
        if (opening.current) opening.current = { choice };
      }}
      onCloseMenu={() => close(true)}
    >
      <MessageMenuTriggerContext value={menu.shouldOpenOnLongPress ? show : null}>
        {children}
      </MessageMenuTriggerContext>
    </MenuView>
  );
}
