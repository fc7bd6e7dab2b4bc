import { useEffect, useLayoutEffect, useRef, useState } from "react";
import { useViewport } from "@/design/layers/viewport";
import { spacing } from "@/design/theme/tokens";
import { useBackHandler } from "@/design/useBackHandler";
import { useOnChange } from "@/lib/useOnChange";
import { useStore } from "@/lib/useStore";
import { focusedElement } from "@/platform/input/focus";
import { presentNoon } from "@/platform/presentDay";
import type { DatabaseClient } from "@/repositories/client";
import { ResourceSheet } from "@/surfaces/sheets/ResourceSheet";
import { createRecycleBin } from "./recycleBin";
import { TrashFooter } from "./TrashFooter";
import { TrashHeader } from "./TrashHeader";
import { TrashList } from "./TrashList";
import { TrashReader } from "./TrashReader";
import styles from "./TrashSheet.module.css";
import type { TrashOrder } from "./trashRules";

interface TrashSheetProps {
  db: DatabaseClient;
  /** Called once the sheet has closed, however that came about. */
  onClose: () => void;
}

function TrashContent({ db, onClose }: TrashSheetProps) {
  const [bin] = useState(() => createRecycleBin(db));
  // The countdowns stand still until another day begins.
  const [now, setNow] = useState(Date.now);
  useOnChange(useStore(presentNoon), () => setNow(Date.now()));
  const [order, setOrder] = useState<TrashOrder>("newest");
  const state = useStore(bin.state);
  const { reading, selected, list } = state;
  useEffect(bin.open, [bin]);
  useBackHandler(reading !== null, () => bin.read(null));
  useBackHandler(selected !== null, bin.endSelecting);

  // The focus returns to the row that was read; when its control has gone, it goes to the header's button.
  const sheet = useRef<HTMLDivElement>(null);
  const lastRead = useRef<string>(undefined);
  useLayoutEffect(() => {
    const row = sheet.current?.querySelector<HTMLElement>(`[data-testid="trash-row-${lastRead.current}"]`);
    lastRead.current = reading?.id;
    if (row) row.focus({ preventScroll: true });
    else if (reading || (list && !focusedElement()))
      sheet.current?.querySelector("button")?.focus({ preventScroll: true });
  }, [reading, list]);

  return (
    <div ref={sheet} className={styles.sheet} data-testid="trash-sheet">
      <TrashHeader bin={bin} state={state} order={order} onOrder={setOrder} onClose={onClose} />
      <div className={styles.body}>
        {/* It stays laid out under the reader, and so keeps its place. */}
        <div className={styles.pane} inert={reading !== null}>
          <TrashList key={order} bin={bin} state={state} order={order} now={now} />
        </div>
        {reading && <TrashReader key={reading.id} db={db} conversation={reading} now={now} />}
      </div>
      <TrashFooter bin={bin} state={state} />
    </div>
  );
}

/** The Recycle Bin: read, restore or erase what was deleted. */
export function TrashSheet({ db, onClose }: TrashSheetProps) {
  const { height, insets } = useViewport();
  return (
    <ResourceSheet
      snapPoints={[Math.round(height - insets.top - spacing.xs)]}
      showHandle={false}
      recede={false}
      onDismiss={onClose}
    >
      {({ close }) => <TrashContent db={db} onClose={close} />}
    </ResourceSheet>
  );
}
