import type { ReactNode } from "react";
import { MessageMenuTrigger } from "@/design/menus/MessageMenuTrigger";
import { size } from "@/design/tokens";

const LOW_CONTROL_HEIGHT = 28;
const LOW_CONTROL_REACH = (size.touchTarget - LOW_CONTROL_HEIGHT) / 2;

interface BubbleControlProps {
  /** What a press does. It needn't repeat the content, which the cell's own label tells. */
  label: string;
  hint?: string;
  /** A control only 28 high, whose touch area is grown to a full one. */
  low?: boolean;
  /** Without it the content is drawn as no control at all. */
  onPress?: () => void;
  className: string | undefined;
  testID: string;
  children: ReactNode;
}

/** A button inside a bubble, on which a long press does what it does on the bubble. */
export function BubbleControl({
  label,
  hint,
  low,
  onPress,
  className,
  testID,
  children,
}: BubbleControlProps) {
  const style = low ? { minHeight: LOW_CONTROL_HEIGHT } : undefined;
  if (!onPress) {
    return (
      <div className={className} style={style} data-testid={testID}>
        {children}
      </div>
    );
  }
  return (
    <MessageMenuTrigger
      as="button"
      label={label}
      hint={hint}
      hitSlop={low ? { top: LOW_CONTROL_REACH, bottom: LOW_CONTROL_REACH } : undefined}
      onPress={onPress}
      className={className}
      style={style}
      testID={testID}
    >
      {children}
    </MessageMenuTrigger>
  );
}
