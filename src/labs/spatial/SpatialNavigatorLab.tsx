/*
 * Lays out the lab and joins its inputs to one motion object. Buttons, chips, covers and the back
 * handler call `transitionTo`, while the grip and the stage feed drags to `gripPan` and
 * `stagePan`. Settled facts come back through `motion.state` and cause a render, whereas the
 * animated values restyle the band and cards directly. The cards keep the order of `EXAMPLES`, and
 * `recents` orders just the chips.
 */
import { useEffect, useRef, useState } from "react";
import { animatedStyle, translateY } from "@/design/animation/useAnimatedValue";
import { GlassBackground } from "@/design/controls/GlassBackground";
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { useBackHandler } from "@/design/useBackHandler";
import { useReduceMotion } from "@/design/useReduceMotion";
import { useStore } from "@/lib/useStore";
import { attachPan } from "@/platform/input/gestures";
import { frameSize } from "@/platform/window";
import { useRouter } from "@/shell/navigation/navigation";
import { KeyboardSpacer } from "@/surfaces/keyboard/KeyboardSpacer";
import { useLabLanguage } from "../useLabLanguage";
import { SpatialExampleCard } from "./SpatialExampleCard";
import styles from "./SpatialNavigatorLab.module.css";
import { EXAMPLES } from "./spatialModel";
import { createSpatialMotion } from "./spatialMotion";

/** Rehearses a history of screens on three fictional conversations. It stores nothing. */
export function SpatialNavigatorLab() {
  const router = useRouter();
  const pick = useLabLanguage();
  const { width } = useStore(frameSize);
  // The initializer makes the motion object once for each mount. The cards and both pan effects
  // must share this instance, or they would follow different values.
  const [motion] = useState(() => createSpatialMotion());
  // `connect` returns its own teardown, which the effect hands to React as the cleanup, so leaving
  // the lab also brings the values to rest.
  useEffect(() => motion.connect(), [motion]);
  const { overview, selected, recents, settles } = useStore(motion.state);
  const { progress, transitionTo } = motion;
  // No page is passed, so going back from the overview returns to the card that is already
  // selected.
  useBackHandler(overview, () => transitionTo(false));

  const grip = useRef<HTMLDivElement>(null);
  const stage = useRef<HTMLDivElement>(null);
  // With reduced motion no drag is attached at all. The toggle, the covers and the chips still
  // reach every mode and page, so navigation must not come to depend on a drag.
  const drags = !useReduceMotion();
  // The value returned by `attachPan` serves as the effect's cleanup. The stage height is passed
  // as a function, so it is read during the drag and follows a layout that changed after
  // attachment; a missing stage counts as 0.
  useEffect(() => {
    if (drags && grip.current)
      return attachPan(
        grip.current,
        motion.gripPan(() => stage.current?.offsetHeight ?? 0),
      );
  }, [drags, motion]);
  // Paging by a sideways drag exists only in the overview. `overview` is a dependency so that the
  // pan is detached when a conversation's screen comes back, where such a drag must not move the
  // cards.
  useEffect(() => {
    if (drags && overview && stage.current) return attachPan(stage.current, motion.stagePan());
  }, [drags, overview, motion]);

  const history = pick("Histórico de telas", "Screen history");
  const returnTo = pick("Voltar à conversa", "Return to conversation");
  // Titles keep the order of `EXAMPLES`, because the chips look them up by the card indices held
  // in `recents`.
  const titles = EXAMPLES.map(({ title, enTitle }) => pick(title, enTitle));
  // The band fades in while it slides to its place: at progress 0.25 it has opacity 0.25 and sits
  // 9px away. Opacity alone would leave it reachable when hidden, hence its `inert` outside the
  // overview.
  const band = animatedStyle([progress], () => ({
    opacity: progress.get(),
    transform: translateY(12 * (1 - progress.get())),
  }));

  return (
    <main className={styles.lab}>
      <header className={styles.top}>
        <NativeGlassButton
          symbol="back"
          label={pick("Sair do exemplo", "Leave example")}
          onPress={() => router.back()}
        />
        <Text as="h1" variant="footnote" color="textSecondary">
          Spatial Navigator · {pick("Telas", "Screens")}
        </Text>
        <NativeGlassButton
          symbol={overview ? "close" : "expand"}
          label={overview ? returnTo : history}
          testID="spatial-overview-toggle"
          onPress={() => transitionTo(!overview)}
        />
      </header>
      <div ref={band} className={styles.band} inert={!overview}>
        <GlassBackground radius={24} />
        <Text as="h2" variant="headline">
          {history}
        </Text>
        <Text variant="caption" color="textSecondary">
          {pick(
            "Escolha uma conversa para voltar à sua tela.",
            "Choose a conversation to return to its screen.",
          )}
        </Text>
      </div>
      <div ref={grip} className={styles.grip} data-testid="spatial-overview-grip">
        <Text variant="footnote" color="textSecondary">
          {pick("Arraste ↓ histórico de telas · ↑ conversa", "Drag ↓ screen history · ↑ conversation")}
        </Text>
      </div>
      <div ref={stage} className={styles.stage} data-testid="spatial-card-stage">
        {EXAMPLES.map((example, index) => (
          <SpatialExampleCard
            key={example.enTitle}
            index={index}
            example={example}
            width={width}
            selected={index === selected}
            overview={overview}
            motion={motion}
            onExpand={() => transitionTo(false, index)}
          />
        ))}
      </div>
      <div className={styles.chips}>
        {recents.map((index) => (
          <Pressable
            key={index}
            label={`${returnTo} ${titles[index]}`}
            aria-current={index === selected}
            className={styles.chip}
            onPress={() => transitionTo(false, index)}
          >
            {titles[index]}
          </Pressable>
        ))}
      </div>
      <Text
        as="p"
        role="status"
        variant="caption"
        color="textSecondary"
        className={styles.status}
        testID="spatial-lab-status"
      >
        {pick(
          "Exemplo de gerenciamento de telas com três conversas fictícias. Não altera suas conversas nem o calendário.",
          "Screen management example with three fictional conversations. Does not change your conversations or calendar.",
        )}
        {` · ${settles} settles`}
      </Text>
      <KeyboardSpacer tuck={0} />
    </main>
  );
}
