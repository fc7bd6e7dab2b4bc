import { useContext, useImperativeHandle, useRef } from "react";
import { LONG_PRESS_MS } from "@/platform/input/gestures";
import { Pressable, type PressableProps } from "../Pressable";
import { MenuAnchorContext, MessageMenuTriggerContext } from "./menuSession";

/**
 * A pressable whose long press opens the menu of the message around it. Triggers may be nested, as tiles
 * are in a bubble: the innermost takes the press, and the menu stands by the outermost.
 */
export function MessageMenuTrigger({
  as = "div",
  delayLongPress = LONG_PRESS_MS,
  onLongPress,
  disabled,
  ref,
  ...pressable
}: PressableProps) {
  const openMenu = useContext(MessageMenuTriggerContext);
  const element = useRef<HTMLElement>(null);
  const read = () => element.current as HTMLElement;
  useImperativeHandle(useContext(MenuAnchorContext), read, [as]);
  useImperativeHandle(ref, read, [as]);
  return (
    <MenuAnchorContext value={null}>
      <Pressable
        {...pressable}
        ref={element}
        as={as}
        delayLongPress={delayLongPress}
        onLongPress={openMenu ?? onLongPress}
        disabled={openMenu ? false : disabled}
      />
    </MenuAnchorContext>
  );
}
