/*
 * Draws two pills: one with the caption handed in, and one with the tool buttons that suit the
 * asset. The buttons are worked out afresh on each render from the asset's kind, what was done to
 * the item and whether videos can be exported. Nothing is kept here: a press gives its haptic tap
 * and passes the tool's key up, and a button looks pressed only once the item that comes back down
 * says so. Without a tool the second pill is left out.
 */
import { MorphGlassPill } from "@/design/controls/MorphGlassPill";
import { feelTap } from "@/design/haptics";
import { type ControlIconName, NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { canDrawOffscreen } from "@/platform/images";
import type { StringTable } from "@/strings/table";
import { useAppLanguage } from "@/strings/useAppLanguage";
import type { AttachmentTrayItem } from "../../tray/attachmentTray";
import styles from "./stage.module.css";
import type { StageItem } from "./stageItems";

export type ToolKey = "crop" | "draw" | "text" | "rotate" | "sound";

interface StageTool {
  key: ToolKey;
  symbol: ControlIconName;
  label: string;
  /** Its effect is on the item. */
  active: boolean;
  disabled?: boolean;
  hint?: string;
}

interface ToolRowProps {
  chip: string;
  asset: AttachmentTrayItem;
  item: StageItem;
  exportOn: boolean;
  /** The modes have a picture to show: the photo, or the video's poster. */
  pictureReady: boolean;
  onTool: (key: ToolKey) => void;
}

/**
 * Builds the four picture tools first, then narrows or extends that list by kind, so a rule about
 * the kind belongs after the list and not in it.
 */
function toolsOf({ asset, item, exportOn, pictureReady }: ToolRowProps, strings: StringTable): StageTool[] {
  const { edits, strokes, texts, muted } = item;
  // Goes to crop, draw and text only; rotate is left without it, so it can be pressed before the
  // picture is there.
  const disabled = !pictureReady;
  const tools: StageTool[] = [
    { key: "crop", symbol: "crop", label: strings.editorCrop, active: edits.crop !== null, disabled },
    { key: "draw", symbol: "draw", label: strings.editorDraw, active: strokes.length > 0, disabled },
    { key: "text", symbol: "textFormat", label: strings.editorText, active: texts.length > 0, disabled },
    { key: "rotate", symbol: "rotate", label: strings.editorRotate, active: edits.rotation !== 0 },
  ];
  // A photo with a missing or zero width or height gets no tools at all, not disabled ones.
  if (asset.kind === "image") return canDrawOffscreen() && asset.width && asset.height ? tools : [];
  if (asset.kind !== "video") return [];
  // Replaces each tool's own disabled value, so rotate is off here too, while the active marks
  // stay.
  if (!exportOn) return tools.map((tool) => ({ ...tool, disabled: true, hint: strings.stageToolSoon }));
  const label = muted ? strings.videoUnmute : strings.videoMute;
  // Sound is for videos alone. Its label names what a press will do, while its symbol and active
  // mark show the present state: a muted video has "soundOff", pressed, labelled with the unmute
  // text.
  return [...tools, { key: "sound", symbol: muted ? "soundOff" : "soundOn", label, active: muted }];
}

const PILL = { borderRadius: 17 };

/** What the asset on screen weighs, and the tools that it can take. */
export function ToolRow(props: ToolRowProps) {
  const tools = toolsOf(props, useAppLanguage().strings);
  return (
    <div className={styles.wrapping} data-testid="stage-tool-row">
      <MorphGlassPill className={styles.pill} style={PILL} testID="stage-tool-row-chip">
        <Text variant="caption" className={styles.info}>
          {props.chip}
        </Text>
      </MorphGlassPill>
      {tools.length > 0 && (
        <MorphGlassPill className={styles.pill} style={PILL} testID="stage-tool-row-tools">
          {tools.map(({ key, symbol, active, ...button }) => (
            <Pressable
              key={key}
              {...button}
              aria-pressed={active}
              hitSlop={{ top: 5, bottom: 5 }}
              className={styles.tool}
              testID={`stage-tool-${key}`}
              onPress={() => {
                feelTap();
                props.onTool(key);
              }}
            >
              <span className={styles.glyph}>
                <NativeControlIcon name={symbol} size={16} />
              </span>
            </Pressable>
          ))}
        </MorphGlassPill>
      )}
    </div>
  );
}
