/*
 * Offers places for a copy of the conversations, then leads to the home. Whether a directory can
 * be picked here decides what the first choice does: it chooses a folder, or it saves a copy right
 * away. The choices act through `useFolderChoice` and stay on the screen, where its notice
 * appears. Only the footer's buttons leave, and both mark the onboarding as done.
 */
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { OrvellineMark } from "@/design/OrvellineMark";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { canPickDirectory } from "@/platform/storage/directoryHandles";
import { writeOnboardingDone } from "@/shell/firstLaunch/preferences";
import { useRouter } from "@/shell/navigation/navigation";
import { NoticeLine } from "@/storage/folderCopy/NoticeLine";
import { holdsCopy } from "@/storage/folderCopy/storageView";
import { joinSentences } from "@/strings/template";
import { useAppLanguage, useWebTexts } from "@/strings/useAppLanguage";
import { folderCopyTexts } from "@/strings/web/folderCopy";
import frame from "./IntroScenes.module.css";
import styles from "./OnboardingStorageScreen.module.css";
import { useFolderChoice } from "./useFolderChoice";

interface ChoiceProps {
  /**
   * Goes only into the test id; what a choice does depends on `onPress` alone.
   */
  name: "local" | "cloud";
  title: string;
  body: string;
  selected?: boolean;
  /** Without it the choice can't be taken. */
  onPress?(): void;
}

/**
 * The label joins title and body, so a reader hears both as one name. The selected state is told
 * by `aria-pressed` and, for the eye, by a word added to the title.
 */
function Choice({ name, title, body, selected = false, onPress }: ChoiceProps) {
  const { strings } = useAppLanguage();
  return (
    <Pressable
      label={`${title}. ${body}`}
      aria-pressed={selected}
      disabled={!onPress}
      feedback="fill"
      className={styles.choice}
      testID={`onboarding-choice-${name}`}
      onPress={onPress}
    >
      <Text variant="headline">{selected ? `${title} · ${strings.storageSelected}` : title}</Text>
      <Text variant="callout" color="textSecondary">
        {body}
      </Text>
    </Pressable>
  );
}

/** Asks where a copy of the conversations should be kept. Both ways out lead to the home. */
export function OnboardingStorageScreen() {
  const { strings } = useAppLanguage();
  const texts = useWebTexts(folderCopyTexts);
  const router = useRouter();
  const folder = useFolderChoice();
  const { view } = folder;

  // Replaces the route, so going back doesn't lead to this question again.
  function leave() {
    writeOnboardingDone(true);
    router.replace("/");
  }
  // Records that the choice was put off before leaving. The finish button calls `leave` alone and
  // keeps the storage choice as it stands.
  function decideLater() {
    folder.decideLater();
    leave();
  }

  // Both branches give the props of one `Choice`. The folder branch words its body by whether a
  // folder exists already; the zip branch passes no `selected`, so it never shows as taken,
  // however often a copy is saved.
  const local = canPickDirectory()
    ? {
        title: strings.onbLocalChoice,
        body: view.folderExists ? strings.storageLocalBody : strings.storageCreateBody,
        selected: holdsCopy(view),
        onPress: folder.choose,
      }
    : { title: texts.zipTitle, body: joinSentences(texts.zipBody, texts.zipStatus), onPress: folder.saveNow };

  // The cloud choice gets no `onPress` and is therefore drawn disabled.
  return (
    <main className={frame.screen}>
      <div className={styles.scroller} data-testid="onboarding-storage">
        <div className={styles.content}>
          <OrvellineMark size={44} className={styles.mark} />
          <Text as="h1" variant="title" align="center" className={styles.title}>
            {strings.onbStorage}
          </Text>
          <Choice name="local" {...local} />
          <Choice name="cloud" title={strings.onbCloudChoice} body={strings.storageCloudBody} />
          <div className={styles.notice}>
            <NoticeLine notice={folder.notice} />
          </div>
        </div>
      </div>
      <div className={frame.footer}>
        <Pressable hitSlop={12} className={frame.aside} testID="onboarding-later" onPress={decideLater}>
          {strings.onbLater}
        </Pressable>
        <NativeGlassButton
          title={strings.onbFinish}
          label={strings.onbFinish}
          appearance="filled"
          className={frame.titled}
          testID="onboarding-finish"
          onPress={leave}
        />
      </div>
    </main>
  );
}
