/*
 * Lays out the drawer's first page as four cards with the build's stamp below them. Choices leave
 * through the two callbacks, so the page itself holds no navigation state. What it shows comes
 * from stores: the folder copy's view feeds the storage row, the activity feeds the board, and the
 * count of openings replays the cards' entrance. The two flags do different work: `open` decides
 * whether the activity is watched, `shown` whether the cards may move as they enter.
 */
import type { ReactNode } from "react";
import { MorphGlassPill } from "@/design/controls/MorphGlassPill";
import { css } from "@/design/css";
import { EnterView } from "@/design/motion/EnterView";
import { OrvellineMark } from "@/design/OrvellineMark";
import { Text } from "@/design/Text";
import { useReduceMotion } from "@/design/useReduceMotion";
import { useStore } from "@/lib/useStore";
import { copyStatus } from "@/storage/folderCopy/messages";
import { storageView } from "@/storage/folderCopy/storageView";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { ActivityMiniBoard } from "../activity/ActivityMiniBoard";
import { useActivity } from "../activity/useActivity";
import type { ProfileSection } from "../drawer/drawer";
import { useDrawerOpenings } from "../drawer/drawerOpenings";
import { BuildFooter } from "./BuildFooter";
import { DestinationRow } from "./DestinationRow";
import styles from "./ProfileHome.module.css";

interface CardProps {
  /**
   * The card's place in the entrance, counted from 0 at the top of the page.
   */
  index: number;
  /**
   * False turns the entrance's motion off, just as the person's wish for reduced motion does.
   */
  shown: boolean;
  className?: string;
  testID: string;
  children: ReactNode;
}

/** Enters anew at each opening of the drawer, and at each return from a section. */
function Card({ index, shown, ...props }: CardProps) {
  // Either reason is enough to do without motion: the setting, or a section that covers the page.
  const reduceMotion = useReduceMotion();
  const openings = useDrawerOpenings();
  return (
    <EnterView variant="glass" index={index} replayKey={openings} reduceMotion={!shown || reduceMotion}>
      <MorphGlassPill card {...props} />
    </EnterView>
  );
}

/**
 * Calls the activity hook in a component of its own, so that new counts redraw this board and not
 * the whole page with its cards.
 */
function LiveBoard({ watched }: { watched: boolean }) {
  const { days, counts } = useActivity(watched);
  return <ActivityMiniBoard days={days} counts={counts} />;
}

interface ProfileHomeProps {
  /**
   * In CSS pixels. The stylesheet gets it as `--top`, so 44 arrives there as "44px".
   */
  topContentInset: number;
  /** The drawer is open. */
  open: boolean;
  /** No section covers this page. */
  shown: boolean;
  onSelect(section: ProfileSection): void;
  onShowIntro(): void;
}

/** The drawer's first page. */
export function ProfileHome({ topContentInset, open, shown, onSelect, onShowIntro }: ProfileHomeProps) {
  // Kept whole, since `copyStatus` needs the language itself and not just its strings.
  const language = useAppLanguage();
  const { strings } = language;
  // Subscribed to here, so that the storage row's second line follows the folder copy while the
  // page is on show.
  const view = useStore(storageView);
  // Derives a row's test ID and its press from one section name, so that the two can't drift
  // apart: "storage" gives `profile-section-storage` and a call of `onSelect("storage")`. The
  // introduction is no section and passes its own pair, and the cloud row passes no press, which
  // is what marks it as still to come.
  const leadsTo = (section: ProfileSection) => ({
    testID: `profile-section-${section}`,
    onPress: () => onSelect(section),
  });
  return (
    <div className={styles.page} style={css({ "--top": `${topContentInset}px` })} data-testid="profile-home">
      <Card index={0} shown={shown} className={styles.identity} testID="profile-identity">
        <span className={styles.mark}>
          <OrvellineMark size={36} />
        </span>
        <div className={styles.words}>
          <Text as="h1" variant="title" lines={1}>
            {strings.appName}
          </Text>
          <Text variant="label" color="accentText" className={styles.badge}>
            {strings.profileLocalBadge}
          </Text>
        </div>
      </Card>
      <Card index={1} shown={shown} className={styles.padded} testID="profile-activity">
        <LiveBoard watched={open} />
      </Card>
      <Card index={2} shown={shown} testID="profile-destinations">
        <DestinationRow
          icon="integrations"
          tint={["tintInfo", "tintInfoSoft"]}
          title={strings.integrations}
          subtitle={strings.profileIntegrationsHint}
          {...leadsTo("integrations")}
        />
        <DestinationRow
          icon="folder"
          tint={["tintMedia", "tintMediaSoft"]}
          title={strings.storageTitle}
          subtitle={copyStatus(view, language)}
          {...leadsTo("storage")}
        />
        <DestinationRow
          icon="settings"
          tint={["tintPin", "tintPinSoft"]}
          title={strings.settings}
          subtitle={strings.profileSettingsHint}
          {...leadsTo("settings")}
        />
        <DestinationRow
          icon="play"
          tint={["accentText", "accentSoft"]}
          title={strings.storageIntro}
          subtitle={strings.profileIntroHint}
          testID="profile-intro"
          onPress={onShowIntro}
        />
      </Card>
      <Card index={3} shown={shown} testID="profile-cloud">
        <DestinationRow
          icon="cloud"
          tint={["textSecondary", "surfacePressed"]}
          title={strings.storageCloudTitle}
          testID="profile-soon-cloud"
        />
      </Card>
      <BuildFooter />
    </div>
  );
}
