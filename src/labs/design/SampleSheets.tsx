/*
 * Provides two sheets, a long list and a short form, to be mounted while open. Both pass
 * `onDismiss` on to `ResourceSheet` and build their content in a function that the sheet calls.
 * Whoever mounts them has to unmount them when `onDismiss` comes.
 */
import { MenuView } from "@/design/menus/MenuView";
import { ScrollEdgePane } from "@/design/panes/ScrollEdgePane";
import { ResourceSheet } from "@/surfaces/sheets/ResourceSheet";
import { ResourceSheetHeader } from "@/surfaces/sheets/ResourceSheetHeader";
import { BottomSheetTextInput, BottomSheetView } from "@/surfaces/sheets/sheetContent";
import { LIST_SHEET_DETENTS } from "@/surfaces/sheets/snapPoints";
import gallery from "./Gallery.module.css";
import { SAMPLE_ACTIONS } from "./MenuSection";
import styles from "./samples.module.css";
import { Trigger } from "./Trigger";

/**
 * Thirty rows give the list enough length to scroll. The numbers run from 1 to 30, so the titles
 * are unique and can serve as keys.
 */
const TITLES = Array.from({ length: 30 }, (_, index) => `Conversation ${index + 1}`);

export function ListSheet({ onDismiss }: { onDismiss: () => void }) {
  // The pane supplies the paddings, and they go on the list itself, inside the pane's content.
  return (
    <ResourceSheet snapPoints={LIST_SHEET_DETENTS} onDismiss={onDismiss}>
      {() => (
        <ScrollEdgePane header={<ResourceSheetHeader title="Move to" />}>
          {(paddingTop, paddingBottom) => (
            <ul className={styles.list} style={{ paddingTop, paddingBottom }}>
              {TITLES.map((title) => (
                <li key={title} className={styles.line}>
                  {title}
                </li>
              ))}
            </ul>
          )}
        </ScrollEdgePane>
      )}
    </ResourceSheet>
  );
}

export function FormSheet({ onDismiss }: { onDismiss: () => void }) {
  // Create calls the sheet's own `close` instead of `onDismiss`. The input is uncontrolled and
  // nobody reads it, so the typed title is dropped. The menu has no handler for its choices; it is
  // there to be opened over a sheet.
  return (
    <ResourceSheet snapPoints={[320]} onDismiss={onDismiss}>
      {({ close }) => (
        <>
          <ResourceSheetHeader title="New conversation" confirm={{ label: "Create", onPress: close }} />
          <BottomSheetView className={styles.form} style={{ flex: 1 }}>
            <BottomSheetTextInput
              autoFocus
              className={gallery.field}
              aria-label="Title"
              placeholder="Title"
            />
            <MenuView actions={SAMPLE_ACTIONS} style={{ alignSelf: "start" }}>
              <Trigger aria-haspopup="menu">Menu above the sheet</Trigger>
            </MenuView>
          </BottomSheetView>
        </>
      )}
    </ResourceSheet>
  );
}
