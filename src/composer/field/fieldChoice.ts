import { supportsPlainTextEditing } from "@/platform/input/textEditing";
import { Storage } from "@/platform/storage/keyValue";
import type { FieldKind } from "./composerField";

/**
 * In a development build, "plain" under this key shows the `textarea` in any browser, and "held" makes the
 * rich field draw nothing during a composition, for a phone's keyboard that objects to it.
 */
const DEVELOPMENT_SWITCH = "orvelline.development.field";

const isSwitchedTo = (value: "plain" | "held") =>
  __DEVELOPMENT_BUILD__ && Storage.getItemSync(DEVELOPMENT_SWITCH) === value;

export const availableFieldKind = (): FieldKind =>
  supportsPlainTextEditing() && !isSwitchedTo("plain") ? "rich" : "plain";

export const drawsWhileComposing = (): boolean => !isSwitchedTo("held");
