/*
 * Shows the scenes of the first launch one by one and ends them in a new conversation or on the
 * home. A single index picks the scene, the progress and the footer's buttons, while
 * `useFolderChoice` supplies the actions and the notice for the folder scene. Skip and the last
 * button both go through `finish`, which runs once and hands over to `finishIntro`; that writes
 * the preferences before it changes the route.
 */
import { type ComponentType, useEffect, useRef, useState } from "react";
import { conversationHref } from "@/conversation/shared/conversationHref";
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { classes } from "@/design/css";
import { Pressable } from "@/design/Pressable";
import { focusWaitingField } from "@/platform/keyboard/waitingField";
import type { Href } from "@/platform/routing/router";
import { canPickDirectory } from "@/platform/storage/directoryHandles";
import type { DatabaseClient } from "@/repositories/client";
import { useDatabase } from "@/shell/DatabaseProvider";
import {
  readOnboardingDone,
  readStorageMode,
  writeFirstChatId,
  writeOnboardingDone,
  writeStorageMode,
} from "@/shell/firstLaunch/preferences";
import { useRouter } from "@/shell/navigation/navigation";
import type { Notice } from "@/storage/folderCopy/messages";
import { isNotebookBlank } from "@/storage/folderCopy/restore";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./IntroScenes.module.css";
import { SceneFolder } from "./scenes/SceneFolder";
import { SceneOpening } from "./scenes/SceneOpening";
import { SceneOrganize } from "./scenes/SceneOrganize";
import { SceneReady } from "./scenes/SceneReady";
import { SceneRelate } from "./scenes/SceneRelate";
import { SceneWrite } from "./scenes/SceneWrite";
import { useFolderChoice } from "./useFolderChoice";

/**
 * Shown in this order, and the length sets the end of the progress bar. The footer knows the
 * folder scene by identity, so it may move, but not to the last place: there the footer has only
 * the start button.
 */
const SCENES: ComponentType<{ notice: Notice | null; restore(): void }>[] = [
  SceneOpening,
  SceneWrite,
  SceneRelate,
  SceneOrganize,
  SceneFolder,
  SceneReady,
];
const LAST = SCENES.length - 1;

/**
 * Ends the intro in a new, empty conversation, or on the home when none can be made or the notebook isn't blank.
 * Never rejects.
 */
async function finishIntro(
  db: Pick<DatabaseClient, "conversations" | "portable" | "selection">,
  replaceRoute: (href: Href) => void,
  { skip }: { skip: boolean },
): Promise<void> {
  // A skip leaves the question of storage open, but it must not undo a "local" that was chosen
  // earlier.
  if (skip && readStorageMode() !== "local") writeStorageMode("undecided");
  // Written before the first await, so the intro counts as done even when the check or the
  // creation below fails.
  writeOnboardingDone(true);
  try {
    // A replay over existing notes ends here, so it adds no empty conversation to them.
    if (!(await isNotebookBlank(db))) return replaceRoute("/");
    const { id } = await db.conversations.createConversation({});
    writeFirstChatId(id);
    replaceRoute(conversationHref(id));
  } catch {
    // A failed blank check lands here too, not just a failed creation.
    replaceRoute("/");
  }
}

/**
 * `index` counts from 0 and the bar from 1: the first scene already reads "1 / 6" with one part
 * filled, and the last reads "6 / 6".
 */
function Progress({ index, label }: { index: number; label: string }) {
  return (
    <div
      className={styles.progress}
      role="progressbar"
      aria-label={label}
      // Readers tell the share of the way from the least value to the greatest.
      aria-valuemin={0}
      aria-valuemax={SCENES.length}
      aria-valuenow={index + 1}
      aria-valuetext={`${index + 1} / ${SCENES.length}`}
    >
      {[...SCENES.keys()].map((place) => (
        <span key={place} data-reached={place <= index} />
      ))}
    </div>
  );
}

/** The six scenes of the first launch. A replay is the same screen. */
export function IntroScenes() {
  const { strings } = useAppLanguage();
  const db = useDatabase();
  const router = useRouter();
  const folder = useFolderChoice();
  const [index, setIndex] = useState(0);
  // A ref and not state, since two presses before the next render would both read the old state.
  // It is never reset, as either end replaces the route.
  const finishing = useRef(false);
  const forward = useRef<HTMLElement>(null);
  // `next` stops at `LAST`, so the index stays in range and the fallback is there for the type.
  const Scene = SCENES[index] ?? SceneReady;

  // Only the screen's code is loaded, so any id will do.
  useEffect(() => router.preload(conversationHref("first")), [router]);

  const next = () => setIndex((current) => Math.min(current + 1, LAST));
  // The done flag has to be read before `finishIntro` sets it. The waiting field is focused within
  // the press itself, before anything is awaited.
  function finish(skip: boolean) {
    if (finishing.current) return;
    finishing.current = true;
    // A replay mostly ends on the home, which has no field to take the keyboard over.
    if (!readOnboardingDone()) focusWaitingField();
    void finishIntro(db, router.replace, { skip });
  }
  function decideLater() {
    folder.decideLater();
    next();
    // This button goes away, and the keyboard's focus would go with it.
    forward.current?.focus();
  }

  const { busy, restore, choose } = folder;
  // Skip in each scene but the folder one. There it puts the choice off, or offers to restore
  // where no directory can be picked.
  function asideButton() {
    if (Scene !== SceneFolder)
      return { testID: "intro-skip", label: strings.onbSkip, onPress: () => finish(true) };
    if (canPickDirectory()) return { testID: "intro-later", label: strings.onbLater, onPress: decideLater };
    return { testID: "intro-restore", label: strings.storageRestore, "aria-busy": busy, onPress: restore };
  }
  const titled = (title: string) => ({ title, label: title, className: styles.titled });
  function mainButton() {
    if (index === LAST)
      return { ...titled(strings.introWriteButton), testID: "intro-start", onPress: () => finish(false) };
    if (Scene !== SceneFolder || !canPickDirectory())
      return { testID: "intro-next", label: strings.introNext, onPress: next };
    // Moves on only when `choose` resolves to true; otherwise the folder scene stays, with its
    // notice.
    const onPress = () => void choose().then((holdsCopy) => holdsCopy && next());
    return { ...titled(strings.introCreateFolder), testID: "intro-folder", busy, onPress };
  }

  const aside = asideButton();
  // The scroller is keyed by the index, so a new scene starts at the top in a fresh element, while
  // the live region around it stays mounted and can announce the change.
  return (
    <main className={classes(styles.screen, !router.canGoBack() && styles.lowest)} data-testid="intro-scenes">
      <Progress index={index} label={strings.appName} />
      <div className={styles.live} aria-live="polite">
        {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the keys must be able to scroll a tall scene */}
        <div key={index} className={styles.scroller} tabIndex={0}>
          <Scene notice={folder.notice} restore={restore} />
        </div>
      </div>
      <div className={styles.footer} data-keeps-taps>
        {index < LAST && (
          <Pressable {...aside} hitSlop={12} className={styles.aside}>
            {aside.label}
          </Pressable>
        )}
        <NativeGlassButton ref={forward} {...mainButton()} symbol="forward" appearance="filled" />
      </div>
    </main>
  );
}
