/*
 * Keeps the choices of theme, font, text size, control style and language as plain strings in the
 * key-value store. Each list of allowed values yields both a type and the check on what is read,
 * so the two can't drift apart. One factory makes a reader and a writer per preference. Both go to
 * the store on every call; nothing is cached here, and telling others of a change is left to the
 * caller.
 */
import { diagnostics } from "@/diagnostics/diagnostics";
import { Storage } from "@/platform/storage/keyValue";

/** The first eight name fonts of iOS, the last six font families of Android. All are valid stored values. */
export const DEVICE_FONT_IDS = [
  "dev-avenir",
  "dev-georgia",
  "dev-palatino",
  "dev-optima",
  "dev-gillsans",
  "dev-helvetica",
  "dev-menlo",
  "dev-baskerville",
  "dev-sans",
  "dev-condensed",
  "dev-serif",
  "dev-monospace",
  "dev-casual",
  "dev-cursive",
] as const;

/** The interface languages, in the order in which the settings list them. */
export const LANGUAGE_IDS = ["pt", "en", "es", "zh", "ja", "ru"] as const;

const THEMES = ["system", "light", "dark"] as const;
const FONTS = ["system", "inter", "lora", "atkinson", "mono", ...DEVICE_FONT_IDS] as const;
const TEXT_SIZES = ["small", "medium", "large"] as const;
const CONTROL_STYLES = ["glass", "tinted"] as const;
const LANGUAGES = ["system", ...LANGUAGE_IDS] as const;

export type DeviceFontId = (typeof DEVICE_FONT_IDS)[number];
/**
 * Follows the list: a language added there makes the compiler ask for its entry in every
 * `Record<LanguageId, …>`.
 */
export type LanguageId = (typeof LANGUAGE_IDS)[number];
export type ThemePreference = (typeof THEMES)[number];
export type AppFont = (typeof FONTS)[number];
export type TextSize = (typeof TEXT_SIZES)[number];
export type ControlStyle = (typeof CONTROL_STYLES)[number];
export type LanguagePreference = (typeof LANGUAGES)[number];

interface Preference<T> {
  /** Never fails: a missing, unreadable or unknown value gives the default. */
  read(): T;
  /** Never throws: a failure is reported, and the store keeps its previous value. */
  write(value: T): void;
}

/**
 * `T` is inferred from `values` alone; `NoInfer` makes a default outside the list a type error.
 */
function preference<T extends string>(
  key: string,
  values: readonly T[],
  fallback: NoInfer<T>,
  failureCode: string,
): Preference<T> {
  return {
    read() {
      try {
        const stored = Storage.getItemSync(key);
        // Gives back the list's own member, so no cast is needed: "dark" is found, "DARK" gives
        // the fallback.
        return values.find((value) => value === stored) ?? fallback;
      } catch {
        return fallback;
      }
    },
    write(value) {
      try {
        Storage.setItemSync(key, value);
      } catch (error) {
        diagnostics.report(failureCode, error);
      }
    },
  };
}

/**
 * Can be taken apart like this because neither method uses `this`. Under another key, choices
 * already stored would no longer be found.
 */
export const { read: readThemePreference, write: writeThemePreference } = preference(
  "orvelline.preferences.theme",
  THEMES,
  "system",
  "theme_preference_write_failed",
);

export const { read: readFontPreference, write: writeFontPreference } = preference(
  "orvelline.preferences.font",
  FONTS,
  "system",
  "font_preference_write_failed",
);

export const { read: readTextSizePreference, write: writeTextSizePreference } = preference(
  "orvelline.preferences.textSize",
  TEXT_SIZES,
  "medium",
  "text_size_preference_write_failed",
);

export const { read: readControlStylePreference, write: writeControlStylePreference } = preference(
  "orvelline.preferences.controlStyle",
  CONTROL_STYLES,
  "glass",
  "control_style_preference_write_failed",
);

export const { read: readLanguagePreference, write: writeLanguagePreference } = preference(
  "orvelline.preferences.language",
  LANGUAGES,
  "system",
  "language_preference_write_failed",
);
