import { LazyView, lazyComponent } from "@/design/LazyView";
import { useDatabase } from "@/shell/DatabaseProvider";
import { useAppLanguage } from "@/strings/useAppLanguage";
import type { ScreenProps } from "../useConversationScreen";

const customizeSheet = lazyComponent(
  async () => (await import("../../panels/CustomizeConversationSheet")).CustomizeConversationSheet,
);

/** The sheet for the title and the avatar, while `screen.renaming` holds; also where no header is drawn. */
export function ScreenCustomization({ screen }: ScreenProps) {
  const { conversationId, record, backdrop } = screen;
  const db = useDatabase();
  const { strings } = useAppLanguage();
  // The guide may ask for it while another screen is on top, and a layer lies above every screen.
  if (!screen.renaming || !screen.active) return null;

  async function rename(title: string) {
    await db.conversations.renameConversation(conversationId, title);
    screen.amend({ title: title.trim() });
  }

  return (
    <LazyView
      of={customizeSheet}
      conversationId={conversationId}
      title={record.title === strings.untitled ? null : record.title || null}
      avatar={backdrop.avatar}
      onRename={rename}
      onMissing={() => screen.setRenaming(false)}
      onClose={() => screen.setRenaming(false)}
    />
  );
}
