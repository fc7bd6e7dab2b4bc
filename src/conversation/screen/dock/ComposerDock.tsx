import { type ReactNode, useLayoutEffect, useRef } from "react";
import { classes, css } from "@/design/css";
import { Text } from "@/design/Text";
import { useStore } from "@/lib/useStore";
import { safeAreaInsets } from "@/platform/window";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { useHeightReport } from "../useHeightReport";
import type { WatchLayout } from "../useTracedMenuSession";
import styles from "./ComposerDock.module.css";

export const COUNT_LINE_CAP = 1.6;

/** Invites the very first message, on a line above the composer. */
function FirstChatCoach({ visible }: { visible: boolean }) {
  const { strings } = useAppLanguage();
  if (!visible) return null;
  return (
    <Text as="p" variant="callout" color="textSecondary" align="center" cap={1.4} className={styles.coach}>
      <span className="backed">{strings.introCoachFirst}</span>
    </Text>
  );
}

export type DockForm = "docked" | "expanded" | "editBubble";

interface ComposerDockProps {
  form: DockForm;
  /** How many messages the open focus holds. */
  countLabel: string | null;
  firstChat: boolean;
  /** Another surface stands in for the composer, which keeps its place unseen. */
  concealed: boolean;
  /** Called only in the docked form. Keep its identity. */
  onHeightChange: ((height: number) => void) | undefined;
  watchLayout: WatchLayout;
  children: ReactNode;
}

/** Places the composer: at the foot of the screen, over all of it, or in the middle as an edit's bubble. */
export function ComposerDock({
  form,
  countLabel,
  firstChat,
  concealed,
  onHeightChange,
  watchLayout,
  children,
}: ComposerDockProps) {
  const { top, right, bottom, left } = useStore(safeAreaInsets);
  const dock = useRef<HTMLDivElement>(null);
  const docked = form === "docked";
  useHeightReport(dock, docked ? onHeightChange : undefined);
  useLayoutEffect(() => watchLayout("dock", dock.current), [watchLayout]);

  return (
    <div
      ref={dock}
      className={classes(styles.dock, styles[form], concealed && "pass")}
      style={css({
        "--safe-top": `${top}px`,
        "--safe-right": `${right}px`,
        "--safe-bottom": `${bottom}px`,
        "--safe-left": `${left}px`,
      })}
      data-fills-screen={!docked || undefined}
      data-testid="composer-dock"
    >
      <Text
        variant="caption"
        color="textSecondary"
        align="center"
        cap={COUNT_LINE_CAP}
        className={styles.count}
        aria-live="polite"
        testID="focus-count"
      >
        {docked && countLabel && <span className="backed">{countLabel}</span>}
      </Text>
      <FirstChatCoach visible={docked && firstChat} />
      <div className={classes(styles.composer, concealed && styles.concealed)} inert={concealed}>
        {children}
      </div>
    </div>
  );
}
