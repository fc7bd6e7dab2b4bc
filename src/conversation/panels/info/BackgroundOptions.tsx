/*
 * Offers what can be done with a conversation's background, as tiles below a preview of the
 * current one. Choosing is always offered; the other two tiles depend on the state passed in.
 * TilePanel runs the chosen action after the panel has closed and onClose was called.
 */
import { useObjectUrl } from "@/media/files/useObjectUrl";
import { useAppLanguage } from "@/strings/useAppLanguage";
import type { PanelTileProps } from "../PanelTile";
import { TilePanel } from "../TilePanel";
import styles from "./InfoPage.module.css";

export interface InfoBackground {
  active: boolean;
  uri: string | null;
  /**
   * Used as a CSS opacity for the layer over the preview, so it runs from 0 to 1.
   */
  veil: number;
  onChoosePhoto(): void;
  onRemove(): void;
}

export function BackgroundPicture({ uri }: { uri: string }) {
  const url = useObjectUrl(uri);
  // Draws nothing while the hook has no URL to give.
  return url ? <img src={url} alt="" className={styles.backgroundPicture} /> : null;
}

interface BackgroundOptionsProps {
  background: InfoBackground;
  /** Null while the conversation has no picture that could serve. */
  onChooseFromChat: (() => void) | null;
  onClose(): void;
}

export function BackgroundOptions({ background, onChooseFromChat, onClose }: BackgroundOptionsProps) {
  const { strings } = useAppLanguage();
  const { active, uri, veil, onChoosePhoto, onRemove } = background;
  const tiles: PanelTileProps[] = [
    {
      testID: "background-choose",
      label: strings.backgroundChoosePhoto,
      icon: "photos",
      onPress: onChoosePhoto,
    },
  ];
  if (onChooseFromChat) {
    const label = strings.backgroundFromChat;
    tiles.push({ testID: "background-from-chat", label, icon: "folder", onPress: onChooseFromChat });
  }
  // Removal depends on active and the preview on uri, so either can appear without the other.
  if (active) {
    const label = strings.backgroundRemoveShort;
    tiles.push({ testID: "background-remove", label, icon: "delete", danger: true, onPress: onRemove });
  }
  return (
    <TilePanel title={strings.backgroundTitle} tiles={tiles} onClose={onClose} testID="background-options">
      {uri && (
        <div
          role="img"
          aria-label={strings.backgroundReady}
          className={styles.backgroundPreview}
          data-testid="background-current"
        >
          <BackgroundPicture uri={uri} />
          <div className={styles.veil} style={{ opacity: veil }} />
        </div>
      )}
    </TilePanel>
  );
}
