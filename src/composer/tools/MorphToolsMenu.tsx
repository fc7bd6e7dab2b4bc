/*
 * Turns the host's offers into an ordered list of tools and draws one pressable row for each. The
 * list is worked out separately from the drawing because the surrounding layer also needs its
 * length to size the surface. A press just reports the tool; what happens next is the caller's
 * decision.
 */
import type { Ref } from "react";
import { classes, css } from "@/design/css";
import { NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { useReduceMotion } from "@/design/useReduceMotion";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./ToolsLayer.module.css";
import type { ComposerTool, ComposerToolsProps } from "./toolsProps";

/**
 * The order here is the order of the rows. Each tool name also serves as the key into the offers,
 * the icon name and part of the test ID, so renaming one touches all of these.
 */
const TOOLS = [
  { tool: "expand", label: "expandEditor" },
  { tool: "photos", label: "photos" },
  { tool: "camera", label: "camera" },
  { tool: "scan", label: "scanDocument" },
  { tool: "files", label: "files" },
  { tool: "merge", label: "merge" },
  { tool: "delete", label: "delete" },
] as const;

/**
 * The editor row needs no offer, so the list is never empty. With just photos and files offered,
 * the result is expand, photos, files.
 */
export const offeredTools = (offers: ComposerToolsProps["offers"]) =>
  TOOLS.filter(({ tool }) => tool === "expand" || offers[tool]);

interface MorphToolsMenuProps {
  tools: ReturnType<typeof offeredTools>;
  width: number;
  scale: number;
  onChoose(tool: ComposerTool): void;
  ref: Ref<HTMLDivElement>;
}

/** The rows of the tools. */
export function MorphToolsMenu({ tools, width, scale, onChoose, ref }: MorphToolsMenuProps) {
  const { strings } = useAppLanguage();
  const shrinks = !useReduceMotion();
  return (
    <div
      ref={ref}
      className={styles.menu}
      style={css({ width, "--scale": scale })}
      data-testid="composer-tools-menu"
    >
      {tools.map(({ tool, label }) => (
        <Pressable
          key={tool}
          className={classes(styles.row, tool === "delete" && styles.danger)}
          feedback={shrinks ? "morph" : "opacity"}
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
