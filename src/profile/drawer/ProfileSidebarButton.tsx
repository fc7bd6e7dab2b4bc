import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { useProfileSidebar } from "@/shell/profileSidebar";
import { useAppLanguage } from "@/strings/useAppLanguage";

/** Opens and closes the drawer, for a header that has no pill of its own; nothing outside the drawer's shell. */
export function ProfileSidebarButton() {
  const { strings } = useAppLanguage();
  const sidebar = useProfileSidebar();
  if (!sidebar) return null;
  return (
    <NativeGlassButton
      symbol={sidebar.open ? "close" : "settings"}
      label={sidebar.open ? strings.closeProfileSidebar : strings.openProfileSidebar}
      onPress={sidebar.open ? sidebar.close : sidebar.show}
      testID="open-profile-sidebar"
    />
  );
}
