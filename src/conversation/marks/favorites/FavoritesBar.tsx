/*
 * Draws the bar that copies, unfavourites or deletes all picked favourites at once. It keeps no
 * selection of its own: `actions` supplies the picked items and whether a deletion is under way,
 * and receives the same items back on a press.
 */
import { useRef } from "react";
import { MorphGlassPill } from "@/design/controls/MorphGlassPill";
import { Pressable, type PressableProps } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { useStore } from "@/lib/useStore";
import { frameSize } from "@/platform/window";
import { passFocusOnLeaving } from "@/shell/navigation/StackScreen";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./Favorites.module.css";
import { type FavoriteActions, textToCopy } from "./useFavoriteActions";

/** Below this width the three labels of the longer languages need smaller type. */
const NARROW = 360;

function BarButton({ label, destructive, ...button }: PressableProps & { destructive?: boolean }) {
  // Reduces the frame's width to one of two type sizes: 359 gives the smaller, 360 the larger.
  const variant = useStore(frameSize, ({ width }) => (width < NARROW ? "footnoteStrong" : "calloutStrong"));
  return (
    <Pressable {...button} className={styles.barButton}>
      <Text variant={variant} color={destructive ? "danger" : "accentText"} lines={2} cap={1.4}>
        {label}
      </Text>
    </Pressable>
  );
}

/** Copies, unfavourites or deletes the picked favourites. */
export function FavoritesBar({ actions, bottom }: { actions: FavoriteActions; bottom: number }) {
  const { strings } = useAppLanguage();
  // Passed to `askToDelete` with the picked items, in the place where a bubble's menu passes the
  // bubble.
  const deleteButton = useRef<HTMLElement>(null);
  const { picked, deleting } = actions;
  // Holds for unfavouriting and deleting. Copying goes by the resulting text instead, because
  // picked favourites may have none to copy.
  const disabled = picked.length === 0;
  return (
    <MorphGlassPill ref={passFocusOnLeaving} className={styles.bar} style={{ bottom }} testID="favorites-bar">
      <BarButton
        label={strings.copy}
        disabled={textToCopy(picked) === ""}
        onPress={() => actions.copy(picked)}
      />
      <BarButton
        label={strings.unfavoriteSelected}
        disabled={disabled}
        onPress={() => actions.unfavorite(picked)}
      />
      <BarButton
        ref={deleteButton}
        label={strings.delete}
        destructive
        disabled={disabled || deleting}
        onPress={() => actions.askToDelete(picked, deleteButton)}
      />
    </MorphGlassPill>
  );
}
