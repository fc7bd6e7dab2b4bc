import { developmentSetting } from "@/platform/developmentSettings";
import { supportsPlainTextEditing } from "@/platform/input/textEditing";
import type { FieldKind } from "./composerField";

/**
 * In a development build, the setting "plain" shows the `textarea` in any browser, and "held" makes the
 * rich field draw nothing during a composition, for a phone's keyboard that objects to it.
 */
const isSwitchedTo = (value: "plain" | "held") => developmentSetting("field") === value;

export const availableFieldKind = (): FieldKind =>
  supportsPlainTextEditing() && !isSwitchedTo("plain") ? "rich" : "plain";

export const drawsWhileComposing = (): boolean => !isSwitchedTo("held");
