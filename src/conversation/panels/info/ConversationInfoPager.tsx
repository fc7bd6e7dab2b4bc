/*
 * Builds the panel behind a conversation: a row of four pages that gives way to a search while one
 * is open, with a share or background sheet added on request. One hook supplies the title,
 * figures, items and links, while marks, avatar and background come from the parent. Presses on
 * the first page and the back buttons all end in one routing function, which opens a sheet, starts
 * the search or moves the row through its handle. The pages and the search report through the same
 * height callback, so only one of them may do so at a time.
 */
import { useEffect, useLayoutEffect, useRef, useState } from "react";
import { useLaidOutHeight } from "@/design/useLaidOutHeight";
import { useOnChange } from "@/lib/useOnChange";
import { useStore } from "@/lib/useStore";
import { keyboard } from "@/platform/keyboard/keyboard";
import { frameSize, safeAreaInsets } from "@/platform/window";
import type { ConversationMarks, MessageMarkKind } from "@/repositories/client";
import { ExportSheet } from "../export/ExportSheet";
import { RevealSearchPanel } from "../search/RevealSearchPanel";
import { BackgroundOptions, type InfoBackground } from "./BackgroundOptions";
import { GalleryPage } from "./GalleryPage";
import { isStillImage } from "./galleryItems";
import { InfoActions, type InfoDestination } from "./InfoActions";
import { type InfoAvatar, InfoPage } from "./InfoPage";
import { MarksList } from "./MarksList";
import { PAGE_DOTS_HEIGHT, Pages, type PagesHandle } from "./Pages";
import { useConversationInfo } from "./useConversationInfo";

/**
 * These are positions in the array given to Pages below, and goTo takes such a position.
 * Reordering the array without changing them would send the buttons to the wrong page.
 */
const PAGE = { info: 0, favorite: 1, pin: 2, gallery: 3 };

export interface ConversationInfoPagerProps {
  conversationId: string;
  presented: boolean;
  marks: ConversationMarks;
  onToggleMark(messageId: string, kind: MessageMarkKind, on: boolean): void;
  /** The height that the reveal is to uncover. Keep it stable. */
  onHeightChange(height: number): void;
  onOpenMessage(messageId: string): void;
  /** Each increase asks for the gallery page. */
  showGallery: number;
  /** Keep it stable. */
  onRenamingChange(renaming: boolean): void;
  avatar: InfoAvatar;
  background: InfoBackground;
}

/** What lies behind a conversation: its figures, favourites, pins and gallery, or the search in their place. */
export function ConversationInfoPager(props: ConversationInfoPagerProps) {
  const { conversationId, presented, marks, showGallery, background } = props;
  const { onHeightChange, onOpenMessage, onToggleMark } = props;
  const info = useConversationInfo(conversationId, presented);
  const { loaded, items } = info;
  const root = useRef<HTMLDivElement>(null);
  const pages = useRef<PagesHandle>(null);
  const [searching, setSearching] = useState(false);
  // A single value, so the two sheets can't be open together.
  const [panel, setPanel] = useState<"share" | "background" | null>(null);
  const { left, right } = useStore(safeAreaInsets);
  // The width left between the side insets, from which the gallery sizes its tiles: a frame of 844
  // with 47 on each side gives 750.
  const pageWidth = useStore(frameSize).width - left - right;

  const infoPage = useRef<HTMLDivElement>(null);
  // Falls back to 0 when there is no measured height yet. The effect below reports nothing at 0,
  // so the parent never gets the height of the dots alone. A page of 500 gives 544 with the 44 for
  // the dots.
  const infoHeight = useLaidOutHeight(infoPage, loaded) ?? 0;
  const height = infoHeight + PAGE_DOTS_HEIGHT;
  // Held back during a search, because the search panel then reports its own height. Closing the
  // search changes a dependency, so this runs again and restores the height of the pages.
  useLayoutEffect(() => {
    if (loaded && !searching && infoHeight > 0) onHeightChange(height);
  }, [loaded, searching, infoHeight, height, onHeightChange]);

  // Only closing acts: the search ends with it, so the next opening starts on the pages.
  useOnChange(presented, () => {
    if (presented) return;
    setSearching(false);
    keyboard.dismiss();
  });
  // A counter and not a flag, so a second request moves to the gallery again after the user has
  // left it. Zero means that nothing was asked; a higher count already present on mounting is
  // honoured.
  useEffect(() => {
    if (showGallery === 0) return;
    setSearching(false);
    pages.current?.goTo(PAGE.gallery, { animated: false });
  }, [showGallery]);

  // The sheets return early because they leave the pages where they are, scroll position included.
  // Everything else changes what the panel shows and so starts from its top.
  function choose(destination: InfoDestination | "info"): void {
    if (destination === "share" || destination === "background") {
      setPanel(destination);
      return;
    }
    // In a low window or large text it was scrolled to the button that leads there.
    root.current?.closest(".scroll-y")?.scrollTo({ top: 0 });
    if (destination === "search") setSearching(true);
    else pages.current?.goTo(PAGE[destination]);
  }

  const back = () => choose("info");
  const marksPage = (kind: MessageMarkKind) => (
    <MarksList
      kind={kind}
      items={kind === "pin" ? marks.pins : marks.favorites}
      onOpen={onOpenMessage}
      onRemove={(messageId) => onToggleMark(messageId, kind, false)}
      onBack={back}
    />
  );
  const firstPage = (
    <InfoPage
      ref={infoPage}
      info={info}
      avatar={props.avatar}
      presented={presented}
      onRenamingChange={props.onRenamingChange}
    >
      <InfoActions marks={marks} items={items} background={background} onChoose={choose} />
    </InfoPage>
  );

  // Pages stays mounted and merely hidden during a search, which keeps its current page and its
  // handle. The background sheet gets null for choosing from the chat unless at least one item is
  // a still image.
  return (
    <div ref={root} data-testid="conversation-info">
      {searching && (
        <RevealSearchPanel
          conversationId={conversationId}
          assets={new Map(items.map(({ asset }) => [asset.id, asset]))}
          floor={height}
          onHeightChange={onHeightChange}
          onOpenMessage={onOpenMessage}
          onClose={() => setSearching(false)}
        />
      )}
      <Pages
        ref={pages}
        hidden={searching}
        pages={[
          { key: "info", content: firstPage },
          { key: "favorite", content: marksPage("favorite") },
          { key: "pin", content: marksPage("pin") },
          {
            key: "gallery",
            content: <GalleryPage items={items} links={info.links} width={pageWidth} onBack={back} />,
          },
        ]}
      />
      {panel === "share" && (
        <ExportSheet
          conversation={{ id: conversationId, title: info.conversation?.title ?? null }}
          onClose={() => setPanel(null)}
        />
      )}
      {panel === "background" && (
        <BackgroundOptions
          background={background}
          onChooseFromChat={items.some(({ asset }) => isStillImage(asset)) ? () => choose("gallery") : null}
          onClose={() => setPanel(null)}
        />
      )}
    </div>
  );
}
