import { type ReactNode, useEffect, useLayoutEffect, useRef, useState } from "react";
import { animatedStyle } from "@/design/animation/useAnimatedValue";
import { useLatestCallback } from "@/lib/useLatestCallback";
import styles from "./MediaViewer.module.css";
import { createPaging } from "./paging";

interface PagerProps<Page> {
  assets: readonly Page[];
  index: number;
  /** Both must keep their identity. */
  canPage: () => boolean;
  onIndex: (index: number) => void;
  children: (asset: Page, active: boolean) => ReactNode;
  /** Stands still over the pages. A drag that begins on it turns them all the same. */
  overlay?: ReactNode;
}

/** Draws the page on screen and one on either side. A page stays alive when the list around it changes. */
export function Pager<Page extends { id: string }>({
  assets,
  index,
  canPage,
  onIndex,
  children,
  overlay,
}: PagerProps<Page>) {
  const element = useRef<HTMLDivElement>(null);
  const count = useLatestCallback(() => assets.length);
  const [paging] = useState(() => createPaging(index, { count, canPage, onIndex }));
  useLayoutEffect(() => paging.show(index), [paging, index]);
  useEffect(() => (element.current ? paging.attach(element.current) : undefined), [paging]);

  const { position } = paging;
  const first = Math.max(index - 1, 0);
  return (
    <div ref={element} className="fill" data-testid="viewer-pages">
      {assets.slice(first, index + 2).map((asset, offset) => {
        const place = first + offset;
        return (
          <div
            key={asset.id}
            ref={animatedStyle([position], () => ({ translate: `${(place - position.get()) * 100}%` }))}
            className={styles.page}
            inert={place !== index}
            data-testid={place === index ? "viewer-page" : undefined}
          >
            {children(asset, place === index)}
          </div>
        );
      })}
      {overlay}
    </div>
  );
}
