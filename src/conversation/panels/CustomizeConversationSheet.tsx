/*
 * Lays out the form that renames a conversation and changes its avatar. The draft and its saving
 * live in `useCustomization`; the sheet passes the user's actions to it and draws from what it
 * returns. `DockedPanel` supplies `close`, which is handed to `form.save`, so the form decides
 * when a save lets the panel go. While `busy` is set, the Save, photo and remove buttons, the
 * colour cells and the title field are locked, and a veil covers the avatar.
 */
import { useRef } from "react";
import { ActivityIndicator } from "@/design/controls/ActivityIndicator";
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { useTheme } from "@/design/theme/useTheme";
import { CONVERSATION_AVATAR_COLORS } from "@/domain";
import { isCompositionKey } from "@/platform/input/textEditing";
import { keyboard } from "@/platform/keyboard/keyboard";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { ConversationAvatarTile } from "../shared/ConversationAvatarTile";
import { tagTone } from "../shared/tagTone";
import { AvatarCropFrame } from "./AvatarCropFrame";
import { ChromaticSwatch } from "./ChromaticSwatch";
import { ColorCell } from "./ColorCell";
import styles from "./CustomizeConversationSheet.module.css";
import { DockedPanel } from "./DockedPanel";
import { type CustomizationInputs, useCustomization } from "./useCustomization";

/**
 * The browser counts UTF-16 units for `maxLength`, so one emoji takes two or more of the 200. The
 * limit holds for what the user enters, not for a longer title set by code.
 */
const MAX_TITLE_LENGTH = 200;
/**
 * Both the tile's size and the crop frame's side, so a photo is fitted at the very size in which
 * the avatar is shown here.
 */
const AVATAR_SIZE = 136;
/**
 * Given to the frame and to the tile within it, so their corners coincide.
 */
const AVATAR_RADIUS = 38;

interface CustomizeConversationSheetProps extends CustomizationInputs {
  /** The panel has gone from view; the owner unmounts it then. */
  onClose(): void;
}

/** Changes a conversation's title and its avatar, a photo or a colour. Closing it without Save discards both. */
export function CustomizeConversationSheet({ onClose, ...inputs }: CustomizeConversationSheetProps) {
  const { strings } = useAppLanguage();
  const theme = useTheme();
  // `onClose` is held back from the form, which can reach it only through the `close` passed to
  // `save`. The `title` among the inputs also names the tile while the field is blank: "  " trims
  // to an empty string, and the tile falls back to `title`.
  const form = useCustomization(inputs);
  // `busy` stands for a running save and `picking` for a photo being prepared; the latter blocks
  // Save and the cover button but leaves the colours and the title usable. A preset cell is marked
  // when it equals `shownColor`. The custom swatch must also check that `swatchValue` is not null,
  // or two nulls would match and mark it while no colour is shown.
  const { busy, picking, pendingPhoto, hasCover, shownColor, swatchValue } = form;
  // A pending photo can be moved and zoomed, so the hint then explains that; while `picking` is
  // set, the text about preparing takes its place.
  const hint = pendingPhoto ? strings.avatarAdjustHint : strings.avatarTitle;
  const colors = useRef<HTMLFieldSetElement>(null);

  // The focus goes to the first colour cell, which is there whatever the avatar is, unlike the
  // remove button, which is drawn only while `hasCover` is true.
  function remove() {
    form.removeAvatar();
    // The button goes away, and the keyboard's focus would go with it.
    colors.current?.querySelector("button")?.focus();
  }

  return (
    <DockedPanel
      title={strings.rename}
      onClose={onClose}
      testID="customize-sheet"
      trailing={({ close }) =>
        (form.dirty || busy) && (
          <NativeGlassButton
            symbol="save"
            appearance="filled"
            label={busy ? strings.backgroundApplying : strings.customizeSave}
            busy={busy}
            disabled={busy || picking}
            onPress={() => void form.save(close)}
            testID="customize-save"
          />
        )
      }
    >
      {({ close }) => (
        <div className={styles.body}>
          <div className={styles.frame} style={{ borderRadius: AVATAR_RADIUS }} data-testid="customize-frame">
            {pendingPhoto ? (
              <AvatarCropFrame pending={pendingPhoto} side={AVATAR_SIZE} />
            ) : (
              <>
                <ConversationAvatarTile
                  avatar={form.shownAvatar}
                  title={form.name.trim() || inputs.title}
                  size={AVATAR_SIZE}
                  radius={AVATAR_RADIUS}
                  fill={theme.colors.accentSoft}
                  ink={theme.colors.accentText}
                  textStyle="largeTitle"
                />
                {/* Over the tile, not around it: the initials are no part of its name. */}
                <Pressable
                  className={styles.photo}
                  label={strings.avatarPhoto}
                  disabled={busy}
                  onPress={form.pickPhoto}
                />
              </>
            )}
            {(busy || picking) && (
              <div className={styles.veil}>
                <ActivityIndicator label={strings.backgroundApplying} />
              </div>
            )}
          </div>
          <Text variant="footnote" color="textSecondary" cap={1.6} align="center" aria-live="polite">
            {picking ? strings.avatarPreparing : hint}
          </Text>
          <div className={styles.buttons}>
            <NativeGlassButton
              symbol="rename"
              label={hasCover ? strings.avatarChangeCover : strings.avatarSetCover}
              disabled={busy || picking}
              onPress={form.pickPhoto}
              testID="customize-cover"
            />
            {hasCover && (
              <NativeGlassButton
                symbol="delete"
                tone="danger"
                label={strings.avatarRemove}
                disabled={busy}
                onPress={remove}
                testID="customize-remove"
              />
            )}
          </div>
          <fieldset ref={colors} className={styles.colors} aria-label={strings.avatarColor}>
            {CONVERSATION_AVATAR_COLORS.map((color) => (
              <ColorCell
                key={color}
                label={color}
                paint={tagTone(theme, color).bg}
                selected={color === shownColor}
                disabled={busy}
                onPress={() => form.chooseColor(color)}
                testID={`customize-color-${color}`}
              />
            ))}
            <ChromaticSwatch
              value={swatchValue}
              selected={swatchValue !== null && swatchValue === shownColor}
              disabled={busy}
              onPick={form.chooseColor}
              testID="customize-color-custom"
            />
          </fieldset>
          <input
            className={styles.name}
            value={form.name}
            placeholder={strings.untitled}
            aria-label={strings.conversationTitle}
            maxLength={MAX_TITLE_LENGTH}
            readOnly={busy}
            enterKeyHint="done"
            autoComplete="off"
            onChange={(event) => form.setName(event.target.value)}
            onKeyDown={(event) => {
              // An Enter that belongs to an input method's composition confirms the composed text
              // and must not save a half-written title. During a save the key does nothing.
              if (event.key !== "Enter" || isCompositionKey(event.nativeEvent) || busy) return;
              event.preventDefault();
              // With the on-screen keyboard up, Enter only puts it away, in keeping with the
              // "done" hint on its key. With none up, as with a hardware keyboard, it saves at
              // once.
              if (keyboard.isVisible()) keyboard.dismiss();
              else void form.save(close);
            }}
            data-testid="customize-title"
          />
        </div>
      )}
    </DockedPanel>
  );
}
