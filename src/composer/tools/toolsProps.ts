import type { ChosenMedia } from "@/media/import/mediaImport";
import type { ComposerToolsController } from "./useMorphingComposerTools";

export type ComposerTool = "expand" | "photos" | "camera" | "scan" | "files" | "merge" | "delete";

/** Answers whether all have arrived in the tray. Why others haven't, is said elsewhere. */
export type PanelImport = (media: readonly ChosenMedia[]) => Promise<boolean>;

export interface ComposerToolsProps {
  controller: ComposerToolsController;
  /** The tools may be shown now. When that ends they leave at once. */
  eligible: boolean;
  /** The bottom of the screen's header. */
  topInset: number;
  /** Which tools the menu has besides "expand". */
  offers: Partial<Record<ComposerTool, boolean>>;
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
  onImport: PanelImport;
  /** What was handed over is in the tray, or on its way there. */
  onImported(): void;
  onBack(): void;
}
