import { type ReactNode, useEffect, useRef } from "react";
import { MorphGlassPill } from "@/design/controls/MorphGlassPill";
import { classes } from "@/design/css";
import { feelTap } from "@/design/haptics";
import { Icon } from "@/design/icons/Icon";
import { Pressable, type PressableProps } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { focusUnlessTyping } from "./focusUnlessTyping";
import styles from "./PanelButtons.module.css";

interface GalleryButtonProps {
  title: string;
  hint?: string;
  primary?: boolean;
  onPress(): void;
}

/** The text button under a panel's notice. */
export function GalleryButton({ title, hint, primary, onPress }: GalleryButtonProps) {
  return (
    <Pressable
      hint={hint}
      className={classes(styles.textButton, primary && styles.primary)}
      onPress={() => {
        feelTap();
        onPress();
      }}
    >
      <Text variant="headline" align="center">
        {title}
      </Text>
    </Pressable>
  );
}

/** A button that floats over a panel's pictures. */
export function GlassIconButton({ className, ...button }: PressableProps & { label: string }) {
  return (
    <MorphGlassPill
      tint="var(--color-accentFill)"
      className={classes(styles.glass, button.disabled && styles.dimmed, className)}
    >
      <Pressable {...button} className={styles.glassRow} />
    </MorphGlassPill>
  );
}

interface PanelBarProps {
  backDisabled?: boolean;
  backTestID: string;
  onBack(): void;
  /** The last one stands at the far end, one before it in the middle. */
  children: ReactNode;
}

/** The buttons along a panel's bottom edge. Back takes the focus from the menu that the panel replaces. */
export function PanelBar({ backDisabled, backTestID, onBack, children }: PanelBarProps) {
  const { strings } = useAppLanguage();
  const back = useRef<HTMLElement>(null);
  useEffect(() => focusUnlessTyping(back.current), []);
  return (
    <div className={styles.bar}>
      <GlassIconButton
        ref={back}
        label={strings.back}
        disabled={backDisabled}
        onPress={onBack}
        testID={backTestID}
      >
        <Icon name="back" size={22} />
      </GlassIconButton>
      {children}
    </div>
  );
}

/** Stands in the place of a panel's pictures: why there are none, and what can be done. */
export function PanelNotice({
  text,
  testID,
  children,
}: {
  text?: string;
  testID?: string;
  children?: ReactNode;
}) {
  return (
    <div className={styles.notice} data-testid={testID}>
      {text && (
        <Text as="p" variant="callout" role="status">
          {text}
        </Text>
      )}
      {children}
    </div>
  );
}
