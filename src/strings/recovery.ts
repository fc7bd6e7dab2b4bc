// Always in English: these are shown when something has failed, and the lookup of a language may be part of it.

export const RETRY_LABEL = "Try again";

export const RENDER_ERROR_COPY = {
  title: "Something went wrong on this screen.",
  body: "Your conversations and drafts are saved on this device.",
};

/**
 * Speaks of the connection, so it fits a failed download, not a fault in drawing a screen.
 */
export const NOT_LOADED_COPY = {
  title: "A part of Orvelline couldn’t be loaded.",
  body: "Your conversations and drafts are saved on this device. Check your connection, then try again.",
};

/**
 * Offers no retry: the same browser stays too old until it is updated.
 */
export const TOO_OLD_COPY = {
  title: "This browser is too old",
  body: "Orvelline needs a newer browser to keep your notes safe. Update this one, or open Orvelline in another.",
};

/**
 * Trying again isn't suggested, since the data stays newer than the app until the app is updated.
 */
export const NEWER_SCHEMA_COPY = {
  title: "Update Orvelline to open your notes.",
  body: "Your conversations were saved by a newer version of the app. They are safe on this device.",
};

/**
 * The body vouches for the data, so it fits only a failure that leaves the stored conversations in
 * place.
 */
export const MIGRATION_FAILED_COPY = {
  title: "Orvelline couldn’t finish updating its data.",
  body: "Nothing was lost — your conversations are still on this device. Try again.",
};

export const OPEN_FAILED_COPY = {
  title: "Orvelline couldn’t open your conversations.",
  body: "Nothing was lost — your conversations are still on this device. Try again, or restart the app.",
};
