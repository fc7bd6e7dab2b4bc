import { useLayoutEffect, useState } from "react";
import { createStore } from "@/lib/store";
import { useStore } from "@/lib/useStore";
import { type BannerEntry, closeBanners, currentBanners, isDayLong } from "./banners";
import { UndoFeedback } from "./UndoFeedback";

const hosts = createStore<readonly object[]>([]);

function Entry({ banner: { topic: _, undo, ...content }, close }: BannerEntry) {
  return <UndoFeedback {...content} undo={undo} onUndo={undo?.onPress ?? close} onDismiss={close} />;
}

/**
 * Draws the banners of `showBanner` at the top of its positioned parent. The app has one; a layer that
 * covers the whole frame mounts another, and the one mounted last draws. What stays all day is hidden under such a layer,
 * and stays with the first one: drawn anew, it would also be announced anew.
 */
export function BannerHost() {
  const [host] = useState({});
  useLayoutEffect(() => {
    hosts.set([...hosts.getSnapshot(), host]);
    return () => {
      hosts.set(hosts.getSnapshot().filter((other) => other !== host));
      if (hosts.getSnapshot().length === 0) closeBanners();
    };
  }, [host]);
  const isFirst = useStore(hosts, (all) => all[0] === host);
  const isLast = useStore(hosts, (all) => all.at(-1) === host);
  const entries = useStore(currentBanners);
  return entries
    .filter(({ banner }) => (isDayLong(banner.lifetimeMs) ? isFirst : isLast))
    .map((entry) => <Entry key={entry.id} {...entry} />);
}
