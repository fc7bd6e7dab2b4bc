import { type ReactNode, useRef } from "react";
import { animatedStyle } from "@/design/animation/useAnimatedValue";
import { Layer } from "@/design/layers/Layer";
import { Text } from "@/design/Text";
import { ForceDarkTheme } from "@/design/theme/ForceDarkTheme";
import { useStatusBarColor } from "@/design/theme/statusBar";
import { useTheme } from "@/design/theme/useTheme";
import { useLaidOutHeight, useLaidOutWidth } from "@/design/useLaidOutHeight";
import { useStore } from "@/lib/useStore";
import { type Size, safeAreaInsets } from "@/platform/window";
import { joinSentences } from "@/strings/template";
import { useWebTexts } from "@/strings/useAppLanguage";
import { fullDiskTexts } from "@/strings/web/fullDisk";
import { KeyboardSpacer } from "@/surfaces/keyboard/KeyboardSpacer";
import type { useClosing } from "../viewer/useClosing";
import styles from "./editor.module.css";

interface EditorLayerProps {
  label: string;
  testID: string;
  /** A mode has none: it takes the place of its editor at once. */
  fade?: ReturnType<typeof useClosing>;
  onBack: () => void;
  children: ReactNode;
}

/** A column over the whole screen, clear of the system's bars and of the keyboard. */
export function FullScreenColumn(props: EditorLayerProps & { ground: "cameraBackdrop" | "viewerStage" }) {
  const { label, testID, fade, ground, onBack, children } = props;
  const background = useTheme().colors[ground];
  useStatusBarColor(background);
  const bottomInset = useStore(safeAreaInsets, (insets) => insets.bottom);
  const opacity = fade?.opacity;
  return (
    <Layer modal aria-label={label} testID={testID} onBack={() => fade?.closing || onBack()}>
      <div
        ref={opacity && animatedStyle([opacity], () => ({ opacity: opacity.get() }))}
        className={styles.screen}
        style={{ background }}
        data-closing={fade?.closing || undefined}
      >
        {children}
        <KeyboardSpacer tuck={bottomInset} />
      </div>
    </Layer>
  );
}

/** The dark screen of an editor or of one of its modes. */
export function EditorLayer(props: EditorLayerProps) {
  return (
    <ForceDarkTheme>
      <FullScreenColumn {...props} ground="cameraBackdrop" />
    </ForceDarkTheme>
  );
}

interface PictureAreaProps {
  /** How much smaller than the area the box is. */
  margin: Size;
  testID: string;
  children: (box: Size) => ReactNode;
}

/** Takes the room that the bars leave, and centres what is fitted into its box. */
export function PictureArea({ margin, testID, children }: PictureAreaProps) {
  const area = useRef<HTMLDivElement>(null);
  const width = Math.max(0, (useLaidOutWidth(area) ?? 0) - margin.width);
  const height = Math.max(0, (useLaidOutHeight(area) ?? 0) - margin.height);
  return (
    <div ref={area} className={styles.area} data-testid={testID}>
      <div className={styles.centred}>{children({ width, height })}</div>
    </div>
  );
}

interface FailureLineProps {
  text: string;
  /** Adds that the disk is full. */
  noRoom?: boolean;
  testID: string;
}

export function FailureLine({ text, noRoom = false, testID }: FailureLineProps) {
  const { makeRoom } = useWebTexts(fullDiskTexts);
  return (
    <Text
      role="alert"
      variant="footnote"
      color="danger"
      align="center"
      className={styles.note}
      testID={testID}
    >
      {noRoom ? joinSentences(text, makeRoom) : text}
    </Text>
  );
}

export function NoteLine({ text, testID }: { text: string; testID?: string }) {
  return (
    <Text variant="footnote" color="textSecondary" align="center" className={styles.note} testID={testID}>
      {text}
    </Text>
  );
}
