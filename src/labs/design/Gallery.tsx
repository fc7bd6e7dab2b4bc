/*
 * Stacks the sample sections under a header, in the order in which they stand on the page. The
 * page holds no state and passes its sections no props, so what a press changes in one sample
 * doesn't travel to another through here. A new section shows up only once it is imported and
 * placed among the others.
 */
import { OrvellineMark } from "@/design/OrvellineMark";
import { Text } from "@/design/Text";
import { ActivitySection } from "./ActivitySection";
import { AppearanceSection } from "./AppearanceSection";
import { BannerSection } from "./BannerSection";
import { ButtonSection } from "./ButtonSection";
import { ColorSection } from "./ColorSection";
import styles from "./Gallery.module.css";
import { IconSection } from "./IconSection";
import { MenuSection } from "./MenuSection";
import { MessageSection } from "./MessageSection";
import { MotionSection } from "./MotionSection";
import { OverlaySection } from "./OverlaySection";
import { SurfaceSection } from "./SurfaceSection";
import { TextSection } from "./TextSection";

/** Everything that the design system offers, on one page. Its captions are for developers and stay English. */
export function Gallery() {
  // The test id marks the page as a whole and doesn't depend on the title's wording.
  return (
    <main className={styles.gallery} data-testid="design-gallery">
      <header className={styles.header}>
        <OrvellineMark size={44} />
        <Text as="h1" variant="largeTitle">
          Design
        </Text>
      </header>
      <AppearanceSection />
      <MessageSection />
      <ButtonSection />
      <SurfaceSection />
      <MenuSection />
      <OverlaySection />
      <BannerSection />
      <MotionSection />
      <ActivitySection />
      <TextSection />
      <IconSection />
      <ColorSection />
    </main>
  );
}
