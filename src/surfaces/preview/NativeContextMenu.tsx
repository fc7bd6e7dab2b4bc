import { type ComponentType, type ReactNode, useState } from "react";
import type { ColorScheme } from "@/platform/window";

/** What a native menu with a preview is drawn from. */
export interface ContextMenuInputs {
  contextId: string;
  actions: readonly { id: string }[];
  earlyActions?: readonly string[];
  colorScheme: ColorScheme;
  width: number;
  height: number;
  preview: ReactNode;
  previewLabel: string;
  previewBackground: string;
  previewWidth: number;
  previewHeight: number;
  onActivate?(): void;
  onOpen?(): void;
  onAction?(id: string): void;
  onWindowOpen?(token: string): void;
  /** The trigger. */
  children: ReactNode;
}

/** The native menu is switched off, whatever module is present. */
export const resolveContextMenu = (): ComponentType<ContextMenuInputs> | null => null;

/** Decides once whether there is a native menu; without one it is exactly its `fallback`. */
export function NativeContextMenu({ fallback, ...inputs }: ContextMenuInputs & { fallback: ReactNode }) {
  const [Menu] = useState(resolveContextMenu);
  return Menu ? <Menu {...inputs} /> : fallback;
}
