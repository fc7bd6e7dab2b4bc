/*
 * The viewer's row of message actions: share, reply, favorite and delete. Each goes through
 * `Tool`, which leaves a button out when its callback is missing and otherwise adds a haptic tap
 * to the press. `pending` disables all but sharing, so the buttons keep their places while the
 * actions load.
 */
import type { ReactNode } from "react";
import { MorphGlassPill } from "@/design/controls/MorphGlassPill";
import { feelTap } from "@/design/haptics";
import { NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { Pressable, type PressableProps } from "@/design/Pressable";
import { MarkGlyph } from "@/message/MarkGlyph";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./bars.module.css";

const GLYPH = 22;

/** A button shows only for a callback that is given. */
export interface ViewerToolbarProps {
  /** The message's actions are still loading; only sharing works meanwhile. */
  pending: boolean;
  /**
   * Picks the label, the pressed state and the colour of the favorite button together, so that
   * what is seen and what is read out agree.
   */
  favorited: boolean;
  onShare: () => void;
  /**
   * Undefined removes the button altogether, whereas `pending` only disables it. The same goes for
   * the two below.
   */
  onReply: (() => void) | undefined;
  onFavorite: (() => void) | undefined;
  onDelete: (() => void) | undefined;
}

/**
 * `action` is required but may be undefined, so a caller can't forget it by accident. The glyph
 * comes in as `children` and reaches `Pressable` with the other props.
 */
type ToolProps = Pick<PressableProps, "label" | "testID" | "disabled" | "aria-pressed"> & {
  action: (() => void) | undefined;
  children: ReactNode;
};

function Tool({ action, ...button }: ToolProps) {
  if (!action) return null;
  return (
    <Pressable
      {...button}
      className={styles.tool}
      onPress={() => {
        feelTap();
        action();
      }}
    />
  );
}

export function ViewerToolbar({
  pending,
  favorited,
  onShare,
  onReply,
  onFavorite,
  onDelete,
}: ViewerToolbarProps) {
  const { strings } = useAppLanguage();
  return (
    <MorphGlassPill className={styles.toolbar} testID="viewer-toolbar">
      <Tool action={onShare} label={strings.shareAttachment} testID="viewer-share">
        <NativeControlIcon name="share" size={GLYPH} />
      </Tool>
      <Tool action={onReply} label={strings.reply} disabled={pending} testID="viewer-reply">
        <NativeControlIcon name="reply" size={GLYPH} />
      </Tool>
      <Tool
        action={onFavorite}
        label={favorited ? strings.unfavorite : strings.favorite}
        aria-pressed={favorited}
        disabled={pending}
        testID="viewer-favorite"
      >
        <MarkGlyph kind="favorite" size={20} color={favorited ? "var(--color-tintFavorite)" : undefined} />
      </Tool>
      <Tool action={onDelete} label={strings.delete} disabled={pending} testID="viewer-delete">
        <NativeControlIcon name="delete" size={GLYPH} color="var(--color-danger)" />
      </Tool>
    </MorphGlassPill>
  );
}
