/*
 * Lays out the drawer's content: the home page, the sections above it and a bar of actions at the
 * bottom. The `section` prop decides which page is shown, and presses go back to the drawer, which
 * owns that state. Home stays mounted and turns inert under a section; integrations and storage
 * stay mounted after their first visit. Settings is unmounted on leaving, which is what drops
 * choices that weren't applied.
 */
import { type ReactNode, useEffect, useRef, useState } from "react";
import { conversationHref } from "@/conversation/shared/conversationHref";
import { Fab } from "@/design/controls/Fab";
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { EnterView } from "@/design/motion/EnterView";
import { EdgeBlur } from "@/design/panes/EdgeBlur";
import { ScrollEdgePane } from "@/design/panes/ScrollEdgePane";
import { Text } from "@/design/Text";
import { useReduceMotion } from "@/design/useReduceMotion";
import { countRender } from "@/diagnostics/performanceProbes";
import { useOnChange } from "@/lib/useOnChange";
import { useDatabase } from "@/shell/DatabaseProvider";
import { requestIntroReplay } from "@/shell/firstLaunch/preferences";
import { useRouter } from "@/shell/navigation/navigation";
import { StoragePanel } from "@/storage/panel/StoragePanel";
import { prefetchStorage } from "@/storage/panel/storageUsage";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { AppearanceSettings, type SettingsAction } from "../appearance/AppearanceSettings";
import { ProfileHome } from "../home/ProfileHome";
import { IntegrationsPanel } from "../integrations/IntegrationsPanel";
import type { Drawer, ProfileSection } from "./drawer";
import { useDrawerOpenings } from "./drawerOpenings";
import styles from "./ProfileSidebarBase.module.css";

/**
 * Maps a section to its key in the string table, since storage's key differs from its name. `as
 * const` keeps the literal keys, which the lookup in `strings` needs.
 */
const TITLES = { settings: "settings", integrations: "integrations", storage: "storageTitle" } as const;

/** A section's panel. Once visited it stays laid out, so that it keeps its place and paints at once. */
function Panel({ shown, warm = false, children }: { shown: boolean; warm?: boolean; children: ReactNode }) {
  const reduceMotion = useReduceMotion();
  const [visited, setVisited] = useState(false);
  // Setting state while rendering makes React render again before it paints, so the panel appears
  // without an empty frame. The check of `visited` stops this from looping.
  if (shown && !visited) setVisited(true);
  // A warm panel is laid out before its first visit, but stays inert until it is shown.
  if (!visited && !warm) return null;
  return (
    <EnterView variant="glass" reduceMotion={!shown || reduceMotion} className={styles.page} inert={!shown}>
      {children}
    </EnterView>
  );
}

function BottomBar({
  drawer,
  inSection,
  settings,
}: {
  drawer: Drawer;
  inSection: boolean;
  /**
   * Null puts the create button in the place of the apply button.
   */
  settings: SettingsAction | null;
}) {
  const { strings } = useAppLanguage();
  return (
    <div className={styles.bar} data-testid="profile-sidebar-bottom-actions">
      <div className={styles.backSlot} data-testid="profile-footer-back-slot">
        {inSection && (
          <NativeGlassButton symbol="back" label={strings.back} onPress={drawer.back} testID="profile-back" />
        )}
      </div>
      {settings ? (
        <Fab
          icon="check"
          className={styles.apply}
          label={strings.applyChanges}
          accessibilityLabel={strings.applyChanges}
          disabled={!settings.dirty}
          onPress={settings.apply}
          testID="settings-apply"
        />
      ) : (
        <Fab
          label={strings.create}
          accessibilityLabel={strings.createConversation}
          onPress={drawer.create}
          testID="profile-create-conversation"
        />
      )}
    </div>
  );
}

interface ProfileSidebarBaseProps {
  drawer: Drawer;
  /**
   * The content can be mounted while the drawer is closed, so being rendered doesn't mean being
   * seen.
   */
  open: boolean;
  /**
   * Null stands for the first page.
   */
  section: ProfileSection | null;
  warmStorage: boolean;
  paneColor: string;
}

/** What the drawer shows: its first page or one section, over a bar with the main action. */
export function ProfileSidebarBase({
  drawer,
  open,
  section,
  warmStorage,
  paneColor,
}: ProfileSidebarBaseProps) {
  countRender("profile_sidebar");
  const { strings } = useAppLanguage();
  const db = useDatabase();
  const router = useRouter();
  // The storage panel stays mounted between openings, so mounting can't tell it that a new one has
  // begun; this value is passed to it for that.
  const openings = useDrawerOpenings();
  // AppearanceSettings reports its apply action up to here, because the button stands in
  // BottomBar, outside the panel. The action is handed on only while settings is the section, so
  // one left from an earlier visit can't take the place of the create button.
  const [settingsAction, setSettingsAction] = useState<SettingsAction | null>(null);
  // Starts on opening, ahead of any visit to the storage section. What prefetchStorage returns
  // goes to React as the effect's cleanup.
  useEffect(() => (open ? prefetchStorage(db) : undefined), [db, open]);

  // The control that was pressed goes away with its page.
  const root = useRef<HTMLDivElement>(null);
  // Moves the focus to where the reader now is. Going from the first page to storage focuses the
  // section's title; going back focuses "profile-section-storage", the row that led there. This
  // works by test identifiers, so renaming one of them breaks the focus without an error.
  useOnChange(section, (left) => {
    const next = section ? "profile-section-title" : `profile-section-${left}`;
    root.current?.querySelector<HTMLElement>(`[data-testid="${next}"]`)?.focus({ preventScroll: true });
  });

  function showIntro() {
    drawer.close();
    requestIntroReplay();
  }

  // Closes first and then navigates. The shell would also close the drawer once the route is no
  // longer the home, but this way the closing doesn't wait for the new route.
  function openConversation(id: string) {
    drawer.close();
    router.push(conversationHref(id));
  }

  // The title exists only in a section. Its tabIndex of -1 lets the script above focus it without
  // making it a stop of the Tab key.
  const header = (
    <div className={styles.header}>
      {section && (
        <Text as="h1" variant="headline" lines={1} cap={2} tabIndex={-1} testID="profile-section-title">
          {strings[TITLES[section]]}
        </Text>
      )}
    </div>
  );
  // ScrollEdgePane passes the height that its header covers as `top`. The pages take it as their
  // inset, and the upper blur reaches 16 further: a `top` of 60 gives a blur of 76.
  return (
    <div ref={root} className={styles.content}>
      {/* For a screen reader on a touch screen, which doesn't see the home beside the drawer. */}
      <button
        type="button"
        tabIndex={-1}
        className="visually-hidden"
        aria-label={strings.close}
        onClick={drawer.close}
      />
      <ScrollEdgePane header={header} backdrop={false}>
        {(top) => (
          <>
            <div className={styles.page} inert={section !== null}>
              <ProfileHome
                topContentInset={top}
                open={open}
                shown={section === null}
                onSelect={drawer.select}
                onShowIntro={showIntro}
              />
            </div>
            {section === "settings" && (
              <Panel shown>
                <AppearanceSettings embedded topContentInset={top} onActionChange={setSettingsAction} />
              </Panel>
            )}
            <Panel shown={section === "integrations"}>
              <IntegrationsPanel topContentInset={top} active={open && section === "integrations"} />
            </Panel>
            <Panel shown={section === "storage"} warm={warmStorage}>
              <StoragePanel topContentInset={top} visit={openings} onOpenConversation={openConversation} />
            </Panel>
            {section && (
              <div className={styles.titleGround} style={{ height: top, backgroundColor: paneColor }} />
            )}
            <EdgeBlur height={top + 16} color={paneColor} fade />
            <EdgeBlur edge="bottom" height={40} color={paneColor} fade />
          </>
        )}
      </ScrollEdgePane>
      <BottomBar
        drawer={drawer}
        inSection={section !== null}
        settings={section === "settings" ? settingsAction : null}
      />
    </div>
  );
}
