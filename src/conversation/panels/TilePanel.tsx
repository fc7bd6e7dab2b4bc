import { type ReactNode, useRef } from "react";
import { DockedPanel } from "./DockedPanel";
import { PanelTile, type PanelTileProps } from "./PanelTile";
import styles from "./PanelTile.module.css";

interface TilePanelProps {
  title: string;
  /** The chosen tile's `onPress` runs once the panel has closed, after `onClose`. */
  tiles: PanelTileProps[];
  onClose(): void;
  testID: string;
  /** Stands above the tiles. */
  children?: ReactNode;
}

/** A docked panel that offers a choice of tiles. */
export function TilePanel({ title, tiles, onClose, testID, children }: TilePanelProps) {
  const chosen = useRef<() => void>(null);

  function finish() {
    const action = chosen.current;
    chosen.current = null;
    onClose();
    action?.();
  }

  return (
    <DockedPanel title={title} onClose={finish} testID={testID}>
      {({ close }) => (
        <div className={styles.tiles}>
          {children}
          {tiles.map((tile) => (
            <PanelTile
              key={tile.testID}
              {...tile}
              onPress={() => {
                chosen.current = tile.onPress;
                close();
              }}
            />
          ))}
        </div>
      )}
    </DockedPanel>
  );
}
