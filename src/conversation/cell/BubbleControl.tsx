import type { ReactNode } from "react";
import { MessageMenuTrigger } from "@/design/menus/MessageMenuTrigger";
import { size } from "@/design/theme/tokens";

const LOW_HEIGHT = 28;
const LOW_REACH = (size.touchTarget - LOW_HEIGHT) / 2;

/** For a control that is drawn low, and whose touch area is grown to a full one. */
export const LOW_CONTROL = {
  style: { minHeight: LOW_HEIGHT },
  hitSlop: { top: LOW_REACH, bottom: LOW_REACH },
};

interface BubbleControlProps {
  /** What a press does. It needn't repeat the content, which is in the cell's own label. */
  label: string;
  low?: boolean;
  /** Without it the content is drawn as no control at all. */
  onPress?: () => void;
  className: string | undefined;
  testID: string;
  children: ReactNode;
}

/** A button inside a bubble, on which a long press does what it does on the bubble. */
export function BubbleControl({ label, low, onPress, className, testID, children }: BubbleControlProps) {
  const box = low ? LOW_CONTROL : undefined;
  if (!onPress) {
    return (
      <div className={className} style={box?.style} data-testid={testID}>
        {children}
      </div>
    );
  }
  return (
    <MessageMenuTrigger
      as="button"
      label={label}
      {...box}
      onPress={onPress}
      className={className}
      testID={testID}
    >
      {children}
    </MessageMenuTrigger>
  );
}
