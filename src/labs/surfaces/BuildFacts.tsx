/*
 * Turns a snapshot of the native build into lines of text, with a button that asks the parent for
 * a new reading. It keeps no state, so the lines change only with the snapshot passed in.
 */
import { EXPECTED_BASELINE_RUNTIME } from "@/diagnostics/labGate";
import { NATIVE_SURFACE_PROTOCOL } from "@/surfaces/host/protocol";
import type { NativeBaselineSnapshot } from "./baselineSnapshot";
import styles from "./NativeSurfacesLab.module.css";
import { LabButton, Line } from "./parts";

export function BuildFacts({ snapshot, onRead }: { snapshot: NativeBaselineSnapshot; onRead(): void }) {
  const { platform, osVersion, runtime, protocol, viewsRegistered, contextMenuProtocol } = snapshot;
  // The text of a line is also its React key, so the lines must differ from one another; the
  // surface and package names keep theirs apart. Absent versions are replaced by words through
  // `??`, while plain flags such as `viewsRegistered` print as they are.
  const lines = [
    `Identidade observada: ${snapshot.identityConfirmed ? "CONFIRMADA (não é PASS físico)" : "PENDENTE"}`,
    `${platform} ${osVersion} · runtime nativo: ${runtime ?? "indisponível"} · esperado: ${EXPECTED_BASELINE_RUNTIME}`,
    `Protocolo nativo: ${protocol ?? "ausente"} · esperado: ${NATIVE_SURFACE_PROTOCOL} · views: ${viewsRegistered}`,
    ...snapshot.surfaces.map(
      ({ surface, available }) => `${surface}: ${available ? "disponível" : "indisponível"}`,
    ),
    `Fechar pela gaveta: ${snapshot.profilePaneClose} · Menu iOS: ${contextMenuProtocol ?? "ausente"} · preview commit: ${snapshot.contextMenuAvailable} · janela contínua: ${snapshot.previewWindowAvailable}`,
    ...snapshot.packages.map(
      ({ name, available }) => `${name}: ${available ? "API presente" : "API ausente / não suportada"}`,
    ),
  ];
  return (
    <>
      <h1 className={styles.title}>Native Interaction Lab</h1>
      {lines.map((line) => (
        <Line key={line}>{line}</Line>
      ))}
      <LabButton label="Conferir capacidades sem pedir permissões" onPress={onRead} />
    </>
  );
}
