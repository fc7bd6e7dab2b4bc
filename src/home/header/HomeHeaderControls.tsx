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

/** The pill at the header's end: the filter menu, and the way to the drawer. */
export function HomeHeaderControls(filterMenu: ConversationFilterMenuProps) {
  const { strings } = useAppLanguage();
  const tinted = isTinted(useTheme());
  const sidebar = useProfileSidebar();
  return (
    <div className={classes(styles.pill, tinted && styles.tinted)} data-testid="home-controls-pill">
      <GlassBackground radius={22} />
      <ConversationFilterMenu {...filterMenu} />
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
