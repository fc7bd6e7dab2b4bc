/*
 * Shows the app's name, a few short lines and a link to the storage screen in a sheet nearly as
 * high as the window. Its one snap point is worked out from the window's height and the top safe
 * area, both read from stores. Dismissing the sheet and taking the link both report through
 * `onClose`.
 */
import { use } from "react";
import { OrvellineMark } from "@/design/OrvellineMark";
import { Pressable } from "@/design/Pressable";
import { ScrollEdgePane } from "@/design/panes/ScrollEdgePane";
import { Text } from "@/design/Text";
import { spacing } from "@/design/theme/tokens";
import { useStore } from "@/lib/useStore";
import { frameSize, safeAreaInsets } from "@/platform/window";
import { useRouter } from "@/shell/navigation/navigation";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { ResourceSheet } from "@/surfaces/sheets/ResourceSheet";
import { SheetTitleIdContext } from "@/surfaces/sheets/SnapSheet";
import styles from "./IntroSheet.module.css";

/**
 * Keys into the string table, in the order shown. `as const` keeps them literal, so
 * `strings[line]` is checked by type.
 */
const LINES = ["introWrite", "introAttach", "introReply", "introContinue", "introMerge"] as const;

/**
 * Takes its id from the nearest context, so it has to be rendered inside the sheet to get that
 * sheet's id.
 */
function Title({ children }: { children: string }) {
  return (
    <Text
      as="h2"
      id={use(SheetTitleIdContext)}
      variant="title"
      align="center"
      cap={2}
      className={styles.title}
    >
      {children}
    </Text>
  );
}

/** The main gestures in five lines, over the home. `onClose` is called however it is left. */
export function IntroSheet({ onClose }: { onClose(): void }) {
  const { strings } = useAppLanguage();
  const router = useRouter();
  const windowHeight = useStore(frameSize, (size) => size.height);
  const safeTop = useStore(safeAreaInsets, (insets) => insets.top);

  function chooseStorage() {
    // The owner is told first and the route changes after, without waiting for the sheet's own
    // dismissal.
    onClose();
    router.push("/onboarding-storage");
  }

  // The pane passes its header's height down, and the body pads its top by that much plus a gap,
  // so the first content starts below the title.
  return (
    <ResourceSheet
      snapPoints={[Math.round(windowHeight - safeTop - spacing.xs)]}
      showHandle={false}
      recede={false}
      onDismiss={onClose}
    >
      {() => (
        <ScrollEdgePane backdrop={false} header={<Title>{strings.appName}</Title>}>
          {(headerHeight) => (
            <div
              className={styles.body}
              style={{ paddingTop: headerHeight + spacing.md }}
              data-testid="intro-sheet"
            >
              <OrvellineMark size={56} className={styles.mark} />
              {LINES.map((line) => (
                <Text key={line} as="p">
                  {strings[line]}
                </Text>
              ))}
              <Pressable className={styles.link} testID="intro-storage" onPress={chooseStorage}>
                <Text variant="calloutStrong" color="accent">
                  {strings.introWhere}
                </Text>
              </Pressable>
            </div>
          )}
        </ScrollEdgePane>
      )}
    </ResourceSheet>
  );
}
