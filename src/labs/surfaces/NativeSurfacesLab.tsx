/*
 * Builds one native surface host from the state of a bench and sends the host's events back to
 * that bench. The control panels receive the same bench, so a choice made there changes the state,
 * renders this component again and reaches the host as props. The revealed and foreground layers
 * are built first and then ordered according to the chosen surface.
 */
import { useEffect, useState } from "react";
import { classes, css } from "@/design/css";
import { Text } from "@/design/Text";
import { themeOfScheme } from "@/design/theme/theme";
import { useTheme } from "@/design/theme/useTheme";
import { useReduceMotion } from "@/design/useReduceMotion";
import { useReduceTransparency } from "@/design/useReduceTransparency";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { useStore } from "@/lib/useStore";
import { registerOptionalModule } from "@/platform/modules";
import {
  NativeSurfaceForeground,
  NativeSurfaceHost,
  NativeSurfaceRevealed,
} from "@/surfaces/host/NativeSurfaceHost";
import { BuildFacts } from "./BuildFacts";
import { readNativeBaselineSnapshot } from "./baselineSnapshot";
import { HostControls, RevealedControls, SurfaceChoice } from "./controls";
import { coversScreen, OrvellineNativeSurfaces } from "./module/OrvellineNativeSurfaces";
import styles from "./NativeSurfacesLab.module.css";
import { createSurfacesBench } from "./surfacesBench";

// Nothing else registers it: until this lab has been opened, every surface runs the fallback.
registerOptionalModule("OrvellineNativeSurfaces", OrvellineNativeSurfaces);

/**
 * Makes mounts of the foreground countable: an ordinary render leaves the count alone, while a
 * remounted host raises it.
 */
function MountProbe({ onMount }: { onMount(): void }) {
  const report = useLatestCallback(onMount);
  useEffect(report, [report]);
  return null;
}

/** Drives one surface host through every surface and implementation, and counts what it reports. */
export function NativeSurfacesLab() {
  const [bench] = useState(() => createSurfacesBench());
  useEffect(() => bench.connect(), [bench]);
  const state = useStore(bench.state);
  // The reader is passed uncalled, so it runs for the first render and afterwards when the button
  // in `BuildFacts` is pressed.
  const [snapshot, setSnapshot] = useState(readNativeBaselineSnapshot);
  // Stores what the host reports it is using. The request stays apart in `state.choice`, so the
  // two can differ.
  const onImplementation = useLatestCallback((implementation: typeof state.implementation) =>
    bench.set({ implementation }),
  );
  const { mode } = useTheme();
  // A switch in the lab can force a reduction but cannot lift one the system asks for. The hooks
  // stand left of `||` because on the right they would be skipped when the switch is on, changing
  // the order of hooks. Without a chosen material, the theme's mode applies.
  const shown = {
    reducedMotion: useReduceMotion() || state.forcesReducedMotion,
    reducedTransparency: useReduceTransparency() || state.forcesReducedTransparency,
    colorScheme: state.material ?? mode,
  };
  const { surface, generation } = state;
  const direction = state.directionUp ? "up" : "down";
  const covers = coversScreen(surface);

  // A covering surface lays its list out downward whatever the direction; for the others, an
  // upward reveal puts the list at the bottom.
  const revealed = (
    <NativeSurfaceRevealed
      key="revealed"
      aria-label="Camada revelada"
      className={classes(covers && styles.covering)}
    >
      <div
        className={classes(
          styles.list,
          styles[surface],
          covers ? styles.down : state.directionUp && styles.atBottom,
        )}
      >
        <RevealedControls bench={bench} state={state} />
      </div>
    </NativeSurfaceRevealed>
  );
  const foreground = (
    <NativeSurfaceForeground key="foreground">
      <MountProbe onMount={() => bench.count("mounts")} />
      <div className={classes(styles.list, surface === "context-reveal" && styles[direction])}>
        <SurfaceChoice bench={bench} state={state} />
        <BuildFacts snapshot={snapshot} onRead={() => setSnapshot(readNativeBaselineSnapshot())} />
        <HostControls bench={bench} state={state} shown={shown} />
      </div>
    </NativeSurfaceForeground>
  );

  // A new `generation` changes the key, so React discards the host and mounts another with a fresh
  // `contextId`. The bench lives above the host and keeps its counts and choices through that, and
  // also while the host is unmounted. A covering surface puts the revealed layer last, after the
  // foreground; the fixed keys of the two layers let React match them when their order flips.
  return (
    <main lang="pt" className={styles.lab}>
      {state.hostMounted ? (
        <NativeSurfaceHost
          key={generation}
          {...shown}
          surface={surface}
          revealDirection={direction}
          contextId={`native-lab-${generation}`}
          open={state.open}
          gestureEnabled={state.gestures}
          progressEvents={state.observesProgress ? "coarse" : "none"}
          implementation={state.choice}
          style={css({ color: themeOfScheme(shown.colorScheme).colors.textPrimary })}
          testID="native-lab-host"
          onImplementation={onImplementation}
          onCommit={bench.record}
          onCancel={bench.record}
          onOpen={bench.record}
          onClose={bench.record}
          onProgress={bench.record}
          onNativeAction={bench.record}
          onRejectedEvent={() => bench.count("rejected")}
        >
          {covers ? [foreground, revealed] : [revealed, foreground]}
        </NativeSurfaceHost>
      ) : (
        <Text as="p" className={styles.unmounted}>
          Host desmontado. O estado do script sobrevive.
        </Text>
      )}
    </main>
  );
}
