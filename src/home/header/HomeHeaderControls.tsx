/*
 * Sets its buttons and the filter menu on one shared glass plate. It takes the menu's props along
 * with its own and passes them on, so a choice in the menu reaches the owner directly. The
 * drawer's state isn't among the props: it comes from useProfileSidebar.
 */
import type { Ref } from "react";
import { GlassBackground } from "@/design/controls/GlassBackground";
import { classes } from "@/design/css";
import { NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { Pressable } from "@/design/Pressable";
import { isTinted } from "@/design/theme/tinted";
import { useTheme } from "@/design/theme/useTheme";
import { useProfileSidebar } from "@/shell/profileSidebar";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { ConversationFilterMenu, type ConversationFilterMenuProps } from "./ConversationFilterMenu";
import styles from "./HomeHeaderControls.module.css";

/**
 * A presentation given here has no effect, since "grouped" is set after the spread.
 */
interface HomeHeaderControlsProps extends ConversationFilterMenuProps {
  onOpenCalendar: () => void;
  /**
   * Ends up on the calendar's button, which gives the owner a hold on it.
   */
  calendarRef: Ref<HTMLElement>;
}

/** The pill at the header's end: the calendar, the filter menu, and the way to the drawer. */
export function HomeHeaderControls({ onOpenCalendar, calendarRef, ...filterMenu }: HomeHeaderControlsProps) {
  const { strings } = useAppLanguage();
  const tinted = isTinted(useTheme());
  // Without a sidebar the last button is left out. With one, the same button closes it while it is
  // open and shows it otherwise, and its label changes along.
  const sidebar = useProfileSidebar();
  return (
    <div className={classes(styles.pill, tinted && styles.tinted)} data-testid="home-controls-pill">
      <GlassBackground radius={22} />
      <Pressable
        ref={calendarRef}
        className={styles.button}
        label={strings.openCalendar}
        testID="open-activity-calendar"
        onPress={onOpenCalendar}
      >
        <NativeControlIcon name="calendar" size={22} />
      </Pressable>
      <ConversationFilterMenu {...filterMenu} presentation="grouped" />
      {sidebar && (
        <Pressable
          className={styles.button}
          label={sidebar.open ? strings.closeProfileSidebar : strings.openProfileSidebar}
          testID="open-profile-sidebar"
          onPress={sidebar.open ? sidebar.close : sidebar.show}
        >
          <NativeControlIcon name="settings" size={22} />
        </Pressable>
      )}
    </div>
  );
}
