import { useLayoutEffect, useRef, useState } from "react";
import { NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { useViewport } from "@/design/layers/viewport";
import { Pressable } from "@/design/Pressable";
import { useReduceMotion } from "@/design/useReduceMotion";
import type { Asset } from "@/repositories/client";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { MediaFace } from "../../tiles/MediaFace";
import { uniformRadii } from "../../tiles/mediaGrid";
import styles from "./bars.module.css";

const SLOT = 44;
const GAP = 4;
const FACE = 36;
/** So many items are drawn on either side of the middle: more than the widest frame shows. */
const DRAWN = 12;

interface MediaStripProps {
  assets: readonly Asset[];
  index: number;
  onSelect: (index: number) => void;
}

/** Thumbnails of the pages, with the current one in the middle. Only those near the middle are drawn. */
export function MediaStrip({ assets, index, onSelect }: MediaStripProps) {
  const { strings } = useAppLanguage();
  const { width } = useViewport();
  const reduced = useReduceMotion();
  const scroller = useRef<HTMLDivElement>(null);
  const placed = useRef(false);
  const [middle, setMiddle] = useState(index);

  useLayoutEffect(() => {
    scroller.current?.scrollTo({
      left: index * SLOT,
      behavior: placed.current && !reduced ? "smooth" : "instant",
    });
    placed.current = true;
  }, [index, width, assets.length, reduced]);

  // So that the first and the last item can stand in the middle too.
  const inset = (width - SLOT + GAP) / 2;
  const first = Math.max(middle - DRAWN, 0);
  return (
    // biome-ignore lint/a11y/useSemanticElements: no form is involved
    <div
      ref={scroller}
      role="group"
      aria-label={strings.viewerMedia}
      className={styles.strip}
      data-testid="viewer-strip"
      onScroll={(event) => setMiddle(Math.round(event.currentTarget.scrollLeft / SLOT))}
    >
      <div className={styles.stripRow} style={{ width: assets.length * SLOT - GAP + 2 * inset }}>
        {assets.slice(first, middle + DRAWN + 1).map((asset, offset) => {
          const place = first + offset;
          return (
            <Pressable
              key={asset.id}
              label={`${strings.viewerMediaItem} ${place + 1} ${strings.viewerCountOf} ${assets.length}`}
              aria-current={place === index}
              // The arrow keys reach the others.
              tabIndex={place === index ? 0 : -1}
              hitSlop={GAP / 2}
              className={styles.thumbnail}
              style={{ left: inset + place * SLOT }}
              testID={`viewer-strip-${place}`}
              onPress={() => onSelect(place)}
            >
              {asset.kind === "file" ? (
                <NativeControlIcon name="files" />
              ) : (
                <MediaFace
                  asset={asset}
                  width={FACE}
                  height={FACE}
                  radii={uniformRadii(8)}
                  mark={16}
                  duration={false}
                />
              )}
            </Pressable>
          );
        })}
      </div>
    </div>
  );
}
