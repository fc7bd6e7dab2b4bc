// A line of a message that would read as the header of the next one gets a zero width space.

export const escapeHeaders = (text: string): string => text.replace(/(^|\n)<!-- m /g, "$1<!-\u200b- m ");
export const unescapeHeaders = (text: string): string => text.replace(/(^|\n)<!-\u200b- m /g, "$1<!-- m ");
