import type { Ref } from "react";
import { classes, css } from "@/design/css";
import { NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { useReduceMotion } from "@/design/useReduceMotion";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./ToolsLayer.module.css";
import type { ComposerTool, ComposerToolsProps } from "./toolsProps";

const TOOLS = [
  { tool: "expand", label: "expandEditor", imports: false },
  { tool: "photos", label: "photos", imports: true },
  { tool: "camera", label: "camera", imports: true },
  { tool: "scan", label: "scanDocument", imports: true },
  { tool: "files", label: "files", imports: true },
  { tool: "merge", label: "merge", imports: false },
  { tool: "delete", label: "delete", imports: false },
] as const;

export const offeredTools = (offers: ComposerToolsProps["offers"]) =>
  TOOLS.filter(({ tool }) => tool === "expand" || offers[tool]);

interface MorphToolsMenuProps {
  tools: ReturnType<typeof offeredTools>;
  width: number;
  scale: number;
  /** An import runs, so no other can begin. */
  busy: boolean;
  onChoose(tool: ComposerTool): void;
  ref: Ref<HTMLDivElement>;
}

/** The rows of the tools. */
export function MorphToolsMenu({ tools, width, scale, busy, onChoose, ref }: MorphToolsMenuProps) {
  const { strings } = useAppLanguage();
  const shrinks = !useReduceMotion();
  return (
    <div
      ref={ref}
      className={styles.menu}
      style={css({ width, "--scale": scale })}
      data-testid="composer-tools-menu"
    >
      {tools.map(({ tool, label, imports }) => (
        <Pressable
          key={tool}
          className={classes(styles.row, tool === "delete" && styles.danger)}
          feedback={shrinks ? "morph" : "opacity"}
          disabled={imports && busy}
          aria-busy={imports ? busy : undefined}
          onPress={() => onChoose(tool)}
          testID={`composer-tools-tool-${tool}`}
        >
          <span className={styles.well} aria-hidden>
            <NativeControlIcon name={tool} size={24} />
          </span>
          <Text cap={2} style={{ fontSize: 20, lineHeight: 25 }} className={styles.label}>
            {strings[label]}
          </Text>
        </Pressable>
      ))}
    </div>
  );
}
