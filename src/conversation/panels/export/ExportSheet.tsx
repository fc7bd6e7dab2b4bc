import { useDatabase } from "@/shell/DatabaseProvider";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { TilePanel } from "../TilePanel";
import { exportConversation } from "./exportConversation";

const FORMATS = [
  { format: "md", label: "exportMarkdown", icon: "files" },
  { format: "txt", label: "exportPlain", icon: "textFormat" },
  { format: "pdf", label: "exportPdf", icon: "filePdf" },
] as const;

interface ExportSheetProps {
  conversation: { id: string; title: string | null };
  /** Called once the sheet has gone, with or without a choice. The export goes on without it. */
  onClose(): void;
}

/** Asks for a format, and exports the conversation in it. */
export function ExportSheet({ conversation, onClose }: ExportSheetProps) {
  const { messages } = useDatabase();
  const { strings, tag } = useAppLanguage();
  const tiles = FORMATS.map(({ format, label, icon }) => ({
    testID: `export-${format}`,
    label: strings[label],
    icon,
    onPress: () => void exportConversation({ messages, conversation, locale: tag, format }, strings),
  }));
  return <TilePanel title={strings.exportChoose} tiles={tiles} onClose={onClose} testID="export-sheet" />;
}
