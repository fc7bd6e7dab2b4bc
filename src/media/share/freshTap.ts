import { type Banner, currentBanners, showBanner } from "@/design/banner/banners";
import { currentAppLanguage } from "@/strings/language";

const OFFER_LIFETIME_MS = 120_000;

/**
 * A share sheet opens only right after a press. When a file took longer to write, this says that it is ready and
 * offers the button for another one. Answers false when the offer has gone without it.
 */
export function askForFreshTap(
  { topic, text }: Pick<Banner, "topic" | "text">,
  file: File,
): Promise<boolean> {
  const { share } = currentAppLanguage().strings;
  return new Promise((resolve) => {
    function onPress() {
      resolve(true);
      shown.close();
    }
    const banner: Banner = {
      topic,
      text,
      icon: "check",
      numberOfLines: 0,
      lifetimeMs: OFFER_LIFETIME_MS,
      // The file would be lost with the banner.
      outlivesScreen: true,
      undo: { title: share, label: share, hint: file.name, onPress },
    };
    const shown = showBanner(banner);
    const stopWatching = currentBanners.subscribe(() => {
      if (currentBanners.getSnapshot().some((entry) => entry.banner === banner)) return;
      stopWatching();
      resolve(false);
    });
  });
}

const offerOf = (topic: string) => currentBanners.getSnapshot().find(({ banner }) => banner.topic === topic);

/** For a press elsewhere that asks for the same: it counts as one on the offer, if that stands. */
export function takeOffer(topic: string): void {
  offerOf(topic)?.banner.undo?.onPress();
}

/** For a press elsewhere that asks for something else. Answers whether an offer stood. */
export function dropOffer(topic: string): boolean {
  const offer = offerOf(topic);
  offer?.close();
  return offer !== undefined;
}
