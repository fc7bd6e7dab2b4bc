import { scrollSidewaysByWheel } from "@/design/sidewaysWheel";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { mediaStageEnabled } from "../editing/stageSwitch";
import { useMediaViewer } from "../viewer/contexts";
import type { Arrival } from "./arrivals";
import type { AttachmentTrayItem } from "./attachmentTray";
import styles from "./ComposerAttachmentTray.module.css";
import { TrayTile } from "./TrayTile";

export interface TrayActions {
  onRemove?(assetId: string): void;
  /** The same for a file that is still being copied. */
  onLetGo?(arrivalId: string): void;
  /** Takes the press on a photo in place of the preview. Without it the preview has no editor either. */
  onEdit?(item: AttachmentTrayItem): void;
  onBackground?(item: AttachmentTrayItem): void;
}

interface ComposerAttachmentTrayProps extends TrayActions {
  assets: readonly AttachmentTrayItem[];
  arriving?: readonly Arrival[];
  /** Nothing can be removed. */
  disabled: boolean;
}

/** The attachments that wait for the next message, side by side. */
export function ComposerAttachmentTray({
  assets,
  arriving = [],
  disabled,
  onRemove,
  onLetGo,
  onEdit,
  onBackground,
}: ComposerAttachmentTrayProps) {
  const { strings } = useAppLanguage();
  const viewer = useMediaViewer();
  if (assets.length + arriving.length === 0) return null;

  function pressOf(item: AttachmentTrayItem) {
    const editable = mediaStageEnabled() ? item.kind !== "file" : item.kind === "image";
    if (editable && onEdit) return () => onEdit(item);
    if (!viewer) return undefined;
    const previewed = assets.map(({ caption, ...asset }) => (caption ? { ...asset, caption } : asset));
    return () => viewer.open(previewed, item.id, { compose: true, fixed: !onEdit });
  }

  return (
    <ul
      aria-label={strings.attachmentsTray}
      className={styles.strip}
      onWheel={scrollSidewaysByWheel}
      data-testid="attachment-tray"
    >
      {assets.map((item) => (
        <TrayTile
          // A file that has just arrived keeps its tile, and with it the focus.
          key={item.arrivalId ?? item.id}
          item={item}
          among={assets}
          onPress={pressOf(item)}
          onRemove={onRemove && !disabled ? () => onRemove(item.id) : undefined}
          onBackground={onBackground && item.kind === "image" ? () => onBackground(item) : undefined}
        />
      ))}
      {arriving.map((arrival) => (
        <TrayTile key={arrival.id} arrival={arrival} onRemove={onLetGo && (() => onLetGo(arrival.id))} />
      ))}
    </ul>
  );
}
