/*
 * Shows what was shared in a conversation under four tabs, one kind at a time. The items are
 * sorted into tabs on each render and the links join them under the same keys, so labels, counts
 * and the empty check all read one object. The selected tab then decides between a list of links,
 * a list of documents and a grid; pressing an item in the latter two opens the media viewer on the
 * items of that tab.
 */
import { useState } from "react";
import { css } from "@/design/css";
import { NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { useMediaViewer } from "@/media/viewer/contexts";
import type { Asset, ConversationAsset, ConversationLink } from "@/repositories/client";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { TabStrip } from "../TabStrip";
import { type AssetTab, galleryTileSide, itemsByTab } from "./galleryItems";
import { DocumentList, LinkList, MediaGrid } from "./galleryRows";
import styles from "./listPages.module.css";
import { passFocusOn } from "./passFocusOn";
import { EmptyNote, InfoCard, PageHeader, tinted } from "./pieces";

/**
 * Each id is also a key of the contents and each label a key of the strings; "as const" keeps them
 * literal so that both lookups are type-checked. The order here is the order on screen.
 */
const TABS = [
  { id: "photos", label: "galleryPhotos", icon: "photos" },
  { id: "videos", label: "galleryVideos", icon: "play" },
  { id: "docs", label: "galleryDocs", icon: "files" },
  { id: "links", label: "revealFilterLinks", icon: "openIn" },
] as const;

interface GalleryPageProps {
  items: ConversationAsset[];
  links: ConversationLink[];
  width: number;
  onBack(): void;
}

/** The page of a conversation's photos, videos, documents and links. */
export function GalleryPage({ items, links, width, onBack }: GalleryPageProps) {
  const { strings } = useAppLanguage();
  const viewer = useMediaViewer();
  const [tab, setTab] = useState<AssetTab | "links">("photos");
  const contents = { ...itemsByTab(items), links };

  const tabs = TABS.map(({ id, label, icon }) => ({
    id,
    label: `${strings[label]}, ${contents[id].length}`,
    testID: `gallery-tab-${id}`,
    content: (
      <>
        <NativeControlIcon name={icon} size={14} />
        <span>{strings[label]}</span>
        <span className={styles.tabCount}>{contents[id].length}</span>
      </>
    ),
  }));

  function content() {
    if (contents[tab].length === 0) {
      return <EmptyNote>{tab === "links" ? strings.noLinks : strings.noGalleryMedia}</EmptyNote>;
    }
    // Returning here also narrows the tab to the asset kinds, so what follows can treat the
    // contents as assets.
    if (tab === "links") return <LinkList links={links} />;
    const shown = contents[tab];
    // Hands the viewer the whole tab, so the user can go on from the pressed item. The viewer
    // finds its start by asset id, so that id must occur once: if messages A and B both hold file
    // 7 and B's is pressed, A's copy is dropped. Repeats of other files stay. Without a viewer the
    // press does nothing.
    function open({ asset: pressed }: ConversationAsset) {
      // Another message may have the same file.
      const isPage = ({ id, messageId }: Asset) => id !== pressed.id || messageId === pressed.messageId;
      viewer?.open(shown.map(({ asset }) => asset).filter(isPage), pressed.id);
    }
    if (tab === "docs") return <DocumentList items={shown} onOpen={open} />;
    // The key gives photos and videos a grid of their own, so no state carries over between the
    // tabs.
    return <MediaGrid key={tab} items={shown} side={galleryTileSide(width)} onOpen={open} />;
  }

  return (
    <div
      ref={passFocusOn}
      className={styles.page}
      style={css(tinted("tintMedia"))}
      data-testid="gallery-page"
    >
      <PageHeader
        backTestID="gallery-back"
        onBack={onBack}
        title={strings.gallery}
        count={items.length}
        icon={<NativeControlIcon name="photos" size={16} />}
      />
      <InfoCard testID="gallery-card">
        <TabStrip<AssetTab | "links">
          label={strings.gallery}
          tabs={tabs}
          selected={tab}
          onSelect={setTab}
          className={styles.tabs}
        />
        {content()}
      </InfoCard>
    </div>
  );
}
