import { type ReactNode, useLayoutEffect, useRef, useState } from "react";
import { easeOutCubic } from "@/design/animation/curves";
import { useAnimatedValue } from "@/design/animation/useAnimatedValue";
import { classes } from "@/design/css";
import { beginComposerGrowth, COMPOSER_GROWTH_MS, endComposerGrowth } from "@/design/motion/composerGrowth";
import { useReduceMotion } from "@/design/useReduceMotion";
import styles from "./growth.module.css";

interface GrowSectionProps {
  open: boolean;
  /** Reaches over the pill's padding to its sides. */
  bleeds?: boolean;
  children: ReactNode;
  testID?: string;
}

const contentHeight = (section: HTMLElement) => section.firstElementChild?.clientHeight ?? 0;

function showProgress(section: HTMLElement, progress: number): void {
  // Fully open, the section follows its content without being measured.
  section.style.height = progress === 1 ? "" : `${contentHeight(section) * progress}px`;
  section.style.opacity = progress === 1 ? "" : String(progress);
}

/** A part of the composer that grows open and shrinks shut. It first reports to the screen by how much. */
export function GrowSection({ open, bleeds, children, testID }: GrowSectionProps) {
  const section = useRef<HTMLDivElement>(null);
  const progress = useAnimatedValue(open ? 1 : 0);
  const moves = !useReduceMotion();
  // What was last shown stays until the section has closed.
  const [kept, setKept] = useState<{ children: ReactNode } | null>(null);
  if (open && (!kept || kept.children !== children)) setKept({ children });

  useLayoutEffect(() => {
    const element = section.current;
    if (!element) return;
    const target = open ? 1 : 0;
    const show = () => showProgress(element, progress.get());
    const stopShowing = progress.subscribe(show);
    const change = Math.round((target - progress.get()) * contentHeight(element));
    if (moves && change !== 0) {
      beginComposerGrowth(change);
      progress.timing(target, { duration: COMPOSER_GROWTH_MS, easing: easeOutCubic }, (finished) => {
        endComposerGrowth();
        if (finished && !open) setKept(null);
      });
    } else {
      progress.set(target);
      if (!open) setKept(null);
    }
    show();
    return stopShowing;
  }, [open, moves, progress]);

  if (!kept) return null;
  return (
    <div
      ref={section}
      className={classes(styles.section, bleeds && styles.bleeding)}
      inert={!open}
      data-testid={testID}
    >
      <div className={styles.content}>{kept.children}</div>
    </div>
  );
}
