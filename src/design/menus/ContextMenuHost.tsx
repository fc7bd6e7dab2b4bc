import { type ReactNode, useState } from "react";
import { useStore } from "@/lib/useStore";
import { createSingleSlot } from "../layers/singleSlot";
import { MenuSurface } from "./MenuSurface";
import { ContextMenuContext, type ContextMenuSession } from "./menuSession";

/** Draws the one open menu of the app, above every sheet that is open. Installed once, near the root. */
export function ContextMenuHost({ children }: { children: ReactNode }) {
  const [slot] = useState(() => createSingleSlot<ContextMenuSession>((session) => session.closed()));
  const session = useStore(slot.current);
  return (
    <ContextMenuContext value={slot}>
      {children}
      {session && (
        <MenuSurface
          key={`${session.anchor.x}:${session.anchor.y}`}
          session={session}
          dismiss={() => slot.dismiss(session)}
        />
      )}
    </ContextMenuContext>
  );
}
