import type { ImportOutcome, MediaResolver } from "@/media/import/importOutcome";
import type { ComposerToolsController } from "./useMorphingComposerTools";

export type ComposerTool = "expand" | "photos" | "camera" | "scan" | "files" | "merge" | "delete";

/** Answers nothing when no import was started, or the screen moved on before it ended. */
export type PanelImport = (resolvers: readonly MediaResolver[]) => Promise<ImportOutcome | undefined>;

export interface ComposerToolsProps {
  controller: ComposerToolsController;
  /** The tools may be shown now. When that ends they leave at once. */
  eligible: boolean;
  /** The bottom of the screen's header. */
  topInset: number;
  /** Which tools the menu has besides "expand". */
  offers: Partial<Record<ComposerTool, boolean>>;
  filesBusy: boolean;
  mediaBusy: boolean;
  /** How many more attachments the message can take. */
  mediaRoom: number;
  /** Under it the gallery remembers its selection. */
  selectionKey: string;
  /** A tool that opens no panel was chosen. Closing the tools is the caller's part. */
  onChoose(tool: ComposerTool): void;
  onGalleryImport: PanelImport;
}

/** What every panel gets. */
export interface PanelProps {
  /** It is the shown panel, and the tools are open. */
  active: boolean;
  /** An import or its recovery is running. */
  busy: boolean;
  onImport: PanelImport;
  /** What was handed over is in the tray. */
  onImported(): void;
  onBack(): void;
}
