/*
 * Draws one search hit as a pressable row: a tile for its attachment, the matching text and the
 * date. One label is worked out first and serves twice, as the visible text when the hit has no
 * snippet and, joined with the date, as the row's accessible name. A press hands the hit's message
 * id to the caller.
 */
import { NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { MediaFace } from "@/media/tiles/MediaFace";
import { uniformRadii } from "@/media/tiles/mediaGrid";
import { attachmentLabel } from "@/message/attachmentFacts";
import { dateTimeFormat } from "@/message/dateTimeFormat";
import { SearchSnippet } from "@/message/SearchSnippet";
import { plainSnippet } from "@/message/snippet";
import type { Asset, ConversationSearchItem } from "@/repositories/client";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./RevealSearchPanel.module.css";

interface HitRowProps {
  hit: ConversationSearchItem;
  assets: ReadonlyMap<string, Asset>;
  onOpenMessage(messageId: string): void;
}

export function HitRow({ hit, assets, onOpenMessage }: HitRowProps) {
  const { strings, tag } = useAppLanguage();
  // Ids that the map doesn't hold give undefined and are passed over: with ids a and b and only b
  // in the map, b's tile is drawn. When none is found, the row has no tile.
  const asset = hit.assetIds.map((id) => assets.get(id)).find(Boolean);
  const snippet = plainSnippet(hit.snippet);
  // The first text that isn't empty wins. `||` matters here, since `??` would keep an empty
  // snippet and leave the row without a name.
  const label = snippet || hit.link || (asset ? attachmentLabel(asset, strings) : strings.emptyMessage);
  const date = dateTimeFormat(tag, { day: "numeric", month: "short", year: "numeric" }).format(hit.timestamp);
  return (
    <Pressable
      className={styles.hit}
      label={`${label}, ${date}`}
      hint={strings.revealSearchResultHint}
      testID="reveal-search-hit"
      onPress={() => onOpenMessage(hit.messageId)}
    >
      {asset && (
        <span className={styles.tile}>
          {asset.kind === "file" ? (
            <NativeControlIcon name="files" size={20} />
          ) : (
            <MediaFace
              asset={asset}
              width={44}
              height={44}
              radii={uniformRadii(8)}
              mark={20}
              duration={false}
            />
          )}
        </span>
      )}
      <span className={styles.hitText}>
        <SearchSnippet snippet={snippet ? hit.snippet : label} numberOfLines={2} variant="callout" />
        <Text variant="caption" color="textSecondary" cap={1.6}>
          {date}
        </Text>
      </span>
    </Pressable>
  );
}
