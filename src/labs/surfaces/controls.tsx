/*
 * Draws two sets of buttons and readouts for the surfaces bench, one for the revealed layer and
 * one for the host's own content. What they show comes from the snapshot passed as state, and
 * nearly every press goes to the bench, which yields the next snapshot. Two kinds of change
 * matter: bench.setOpen, nextChoice, nextSurface and remount end a running series of cycles, while
 * bench.set and bench.count leave it going. Navigation is the exception, going straight to the
 * router.
 */
import { useStore } from "@/lib/useStore";
import { appState } from "@/platform/appState";
import { type ColorScheme, safeAreaInsets } from "@/platform/window";
import { useRouter } from "@/shell/navigation/navigation";
import { NATIVE_SURFACE_PROTOCOL } from "@/surfaces/host/protocol";
import styles from "./NativeSurfacesLab.module.css";
import { LabButton, Line } from "./parts";
import { type BenchState, CYCLES, type SurfacesBench } from "./surfacesBench";

/**
 * The state is a rendered snapshot and the bench is what changes it. The toggles compute their new
 * value from this snapshot, so the parent has to pass the current one after each change.
 */
interface BenchProps {
  bench: SurfacesBench;
  state: BenchState;
}

/**
 * Picks the instruction that matches how the surface is dragged, and so has to stay in step with
 * the regions and directions in nativeDrags.ts.
 */
function gestureHint({ surface, directionUp }: BenchState): string {
  // Only this drawer's text names Home: the drag handler accepts its opening from anywhere,
  // whereas the lab's drawer must be grabbed near the left edge.
  if (surface === "profile-sidebar")
    return "Home: borda esquerda → arraste à esquerda para abrir; direita para fechar.";
  if (surface === "lab-sidebar") return "Borda esquerda → direita para abrir; esquerda para fechar.";
  // The remaining surfaces have no opening drag. They are opened by the script and closed by
  // pulling down from their top.
  if (surface !== "context-reveal")
    return "Abra pelo script; para fechar, arraste para baixo nos 44 pontos do topo da camada revelada.";
  // With directionUp true this gives the bottom edge and an upward drag, with false the top edge
  // and a downward one.
  const [edge, way] = directionUp ? ["rodapé", "para cima"] : ["topo", "para baixo"];
  return `Região de 44 pontos no ${edge} → arraste ${way}; inverta antes de soltar para cancelar.`;
}

/**
 * Shared by both panels, so the lab can be left whether the layer is open or closed.
 */
function Leave() {
  const router = useRouter();
  return <LabButton label="Sair do laboratório" onPress={() => router.back()} />;
}

/**
 * Changing the surface also closes the layer and gives the host a new key, whereas changing the
 * direction only sets a flag on the host that is there.
 */
export function SurfaceChoice({ bench, state }: BenchProps) {
  return (
    <>
      <LabButton
        label={`Baseline protocol ${NATIVE_SURFACE_PROTOCOL}: ${state.surface}`}
        onPress={bench.nextSurface}
      />
      <LabButton
        label={`Context direction: ${state.directionUp ? "up" : "down"}`}
        onPress={() => bench.set({ directionUp: !state.directionUp })}
      />
    </>
  );
}

/**
 * Shown on the layer itself, so it offers a way to close that depends on no gesture. Counting and
 * remounting from here exercise updates while the layer is open; remounting leaves open untouched,
 * so the new host starts out open.
 */
export function RevealedControls({ bench, state }: BenchProps) {
  // The cycles figure counts closings requested by the timer, and commits and cancels count events
  // reported by the host, so the numbers need not agree.
  const { counter, mounts, cycles, commits, cancels } = state;
  return (
    <>
      <h2 className={styles.title}>Camada revelada</h2>
      <Line>
        Há material nativo atrás deste conteúdo desenhado pelo script. Nenhum dado de conversa é exibido.
      </Line>
      <LabButton label="Fechar pelo script" onPress={() => bench.setOpen(false)} />
      <LabButton label="Atualizar counter durante reveal" onPress={() => bench.count("counter")} />
      <LabButton label="Remontar aberto" onPress={bench.remount} />
      <Line>{`counter ${counter} · mounts ${mounts} · ciclos ${cycles}/${CYCLES} · commits ${commits} · cancels ${cancels}`}</Line>
      <Line>{`Settles: open ${state.openSettles} / closed ${state.closedSettles}`}</Line>
      <Leave />
    </>
  );
}

/**
 * Kept apart from state because the two can differ: state holds the lab's own overrides, shown the
 * outcome after the system's settings.
 */
interface HostControlsProps extends BenchProps {
  /** What the host is given, with the system's settings taken in. */
  shown: { reducedMotion: boolean; reducedTransparency: boolean; colorScheme: ColorScheme };
}

/**
 * The full panel of the host's content. Its text field and counter are controlled by the bench's
 * state, so their values survive a remount of the host, which is what the remount button is there
 * to show.
 */
export function HostControls({ bench, state, shown }: HostControlsProps) {
  const router = useRouter();
  const insets = useStore(safeAreaInsets);
  const app = useStore(appState);
  const { open, mounts, generation, commits, cancels, rejected } = state;
  // Each row is a label, the state key to flip and the value to display. For the two reduce
  // settings the display comes from shown but the press flips the lab's flag: with the system's
  // setting on and the flag off, the label can read true both before and after the press. The
  // const assertion keeps the keys literal, so state[setting] is typed as a boolean.
  const toggles = [
    ["Reduce Motion", "forcesReducedMotion", shown.reducedMotion],
    ["Reduce Transparency", "forcesReducedTransparency", shown.reducedTransparency],
    ["Gestos", "gestures", state.gestures],
    ["Recusar commit", "refusesCommits", state.refusesCommits],
    ["Observação de progress", "observesProgress", state.observesProgress],
  ] as const;

  return (
    <>
      <LabButton
        label={`Focus QA: ${state.qaMode === "current" ? "Atual aceita" : "Nova candidata"}`}
        onPress={bench.toggleQaMode}
      />
      <Line>
        Aplica ao próximo chat aberto a partir da Home. Compare Reply, Continue e Edit; volte ao modo atual se
        houver regressão. Reiniciar o app restaura o modo atual. No modo novo, arraste para baixo nos 44
        pontos superiores do Focus.
      </Line>
      <LabButton
        label="Spatial Navigator · Histórico de telas (exemplo)"
        onPress={() => router.push("/__diagnostics/spatial-navigator")}
      />
      <Line>{`Native surfaces · ${state.implementation} · ${open ? "open" : "closed"}`}</Line>
      <Line>{gestureHint(state)}</Line>
      <LabButton label="Abrir / fechar pelo script" onPress={() => bench.setOpen(!open)} />
      <LabButton label={`Counter: ${state.counter}`} onPress={() => bench.count("counter")} />
      <input
        aria-label="Texto sintético para verificar estado e cursor"
        className={styles.field}
        value={state.text}
        onChange={({ target }) => bench.set({ text: target.value })}
      />
      <Line>{`Mounts: ${mounts} · geração: ${generation} · commits: ${commits} · cancels: ${cancels} · rejeitados: ${rejected}`}</Line>
      <LabButton label={`Modo: ${state.choice} (auto / fallback / baseline)`} onPress={bench.nextChoice} />
      {toggles.map(([name, setting, value]) => (
        <LabButton
          key={name}
          label={`${name}: ${value}`}
          onPress={() => bench.set({ [setting]: !state[setting] })}
        />
      ))}
      <LabButton
        label={`Material: ${shown.colorScheme}`}
        onPress={() => bench.set({ material: shown.colorScheme === "dark" ? "light" : "dark" })}
      />
      <LabButton
        label={`Solicitar ${CYCLES} ciclos por props (${state.cycles}/${CYCLES} pedidos)`}
        onPress={bench.runCycles}
      />
      <Line>
        {`Settles recebidos: open ${state.openSettles} / closed ${state.closedSettles}. Contador de pedidos não comprova ciclos físicos.`}
      </Line>
      <LabButton label="Desmontar e remontar, mantendo o estado do script" onPress={bench.remount} />
      <Line>{`Safe area: ${insets.top}/${insets.bottom} · app: ${app} · orientação: portrait`}</Line>
      <Line>Trace efêmero (12 entradas):</Line>
      <pre className={styles.trace}>{state.trace.join("\n")}</pre>
      <Leave />
    </>
  );
}
