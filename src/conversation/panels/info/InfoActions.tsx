/*
 * Lists the actions of the info page: search, the two kinds of marks, gallery, background and
 * share. Rows and tiles are thin layers over the same pressable and differ in what they show and
 * how they word it for a screen reader. Nothing is opened here: each press only passes a
 * destination up, and the parent decides whether that means a page, the search or a sheet. Counts
 * and previews come straight from the props, so they change with them.
 */
import type { ReactNode } from "react";
import { MorphGlassPill } from "@/design/controls/MorphGlassPill";
import { type ControlIconName, NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { MarkGlyph } from "@/message/MarkGlyph";
import type { ConversationAsset, ConversationMarks, MessageMarkKind } from "@/repositories/client";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { BackgroundPicture, type InfoBackground } from "./BackgroundOptions";
import { galleryDetail } from "./galleryItems";
import { GalleryStrip } from "./galleryRows";
import styles from "./InfoPage.module.css";
import { CountBadge, IconChip, type Tint, tinted } from "./pieces";

/**
 * What rows and tiles share. Both take out the parts they draw themselves and spread the rest on
 * the pressable, so a field added here reaches it unless it is taken out there.
 */
interface Action {
  testID: string;
  label: string;
  hint?: string;
  tint: Tint;
  onPress(): void;
}

interface InfoRowProps extends Action {
  icon: ControlIconName;
  detail?: string;
  trailing?: ReactNode;
}

/**
 * The label stays in the rest, which names the pressable, and is read back from there for the
 * visible text.
 */
function InfoRow({ icon, tint, detail, trailing, hint, ...button }: InfoRowProps) {
  // Joins the visible detail and the hint into one spoken hint: "3 photos" and "Opens the gallery"
  // become "3 photos. Opens the gallery". A missing part leaves no stray separator, and with
  // neither the result is undefined instead of an empty string.
  const described = [detail, hint].filter(Boolean).join(". ") || undefined;
  return (
    <Pressable {...button} hint={described} className={styles.row} style={tinted(tint)}>
      <IconChip>
        <NativeControlIcon name={icon} size={18} />
      </IconChip>
      <span className={styles.rowText}>
        <Text lines={1} cap={1.8}>
          {button.label}
        </Text>
        {detail && (
          <Text variant="caption" color="textSecondary" lines={1} cap={1.6}>
            {detail}
          </Text>
        )}
      </span>
      {trailing}
      <span aria-hidden className={styles.chevron}>
        ›
      </span>
    </Pressable>
  );
}

/**
 * The count is drawn apart from the label, so the spoken label joins them, as in "Pinned messages,
 * 4". A count of 0 is shown and spoken like any other, and the tile can still be pressed.
 */
function InfoTile({
  kind,
  value,
  tint,
  label,
  ...button
}: Action & { kind: MessageMarkKind; value: number }) {
  return (
    <Pressable {...button} label={`${label}, ${value}`} className={styles.tile} style={tinted(tint)}>
      <IconChip>
        <MarkGlyph kind={kind} size={16} />
      </IconChip>
      <span className={styles.value}>{value}</span>
      <Text variant="calloutStrong" lines={1} cap={1.8} className={styles.tileLabel}>
        {label}
      </Text>
    </Pressable>
  );
}

/**
 * The mark kinds and "gallery" double as keys of the parent's page table, so a new destination
 * needs either a page there or a branch of its own.
 */
export type InfoDestination = "search" | MessageMarkKind | "gallery" | "background" | "share";

interface InfoActionsProps {
  marks: ConversationMarks;
  items: ConversationAsset[];
  background: InfoBackground;
  onChoose(destination: InfoDestination): void;
}

export function InfoActions({ marks, items, background, onChoose }: InfoActionsProps) {
  const { strings } = useAppLanguage();
  // The gallery's badge counts the items alone, without the conversation's links. In the
  // background row the detail depends on the active flag and the thumbnail on the address of a
  // picture, so either can appear without the other.
  return (
    <MorphGlassPill card className={styles.actions} testID="conversation-info-actions">
      <InfoRow
        testID="info-search"
        label={strings.panelSearch}
        icon="search"
        tint="accent"
        onPress={() => onChoose("search")}
      />
      <div className={styles.tiles}>
        <InfoTile
          testID="info-favorites"
          kind="favorite"
          label={strings.favoriteMessages}
          hint={strings.openFavoritesHint}
          value={marks.favorites.length}
          tint="tintFavorite"
          onPress={() => onChoose("favorite")}
        />
        <InfoTile
          testID="info-pinned"
          kind="pin"
          label={strings.pinnedMessages}
          hint={strings.openPinnedHint}
          value={marks.pins.length}
          tint="tintPin"
          onPress={() => onChoose("pin")}
        />
      </div>
      <InfoRow
        testID="info-gallery"
        label={strings.gallery}
        hint={strings.openGalleryHint}
        detail={galleryDetail(items, strings)}
        icon="photos"
        tint="tintMedia"
        trailing={
          <>
            <GalleryStrip items={items} />
            <CountBadge value={items.length} />
          </>
        }
        onPress={() => onChoose("gallery")}
      />
      <InfoRow
        testID="info-background"
        label={strings.backgroundTitle}
        detail={background.active ? strings.backgroundReady : undefined}
        icon="photos"
        tint="tintInfo"
        trailing={
          background.uri && (
            <span className={styles.backgroundThumb} data-testid="info-background-thumb">
              <BackgroundPicture uri={background.uri} />
            </span>
          )
        }
        onPress={() => onChoose("background")}
      />
      <InfoRow
        testID="info-share"
        label={strings.panelShare}
        icon="share"
        tint="accent"
        onPress={() => onChoose("share")}
      />
    </MorphGlassPill>
  );
}
