const KB = 1024;
const MB = KB ** 2;
const GB = KB ** 3;

/** A size with the language's own digits and marks, on one line. The units are the same in every language. */
export function formatBytes(bytes: number, tag: string): string {
  if (bytes < KB) return `${Math.max(0, Math.round(bytes))}\u00a0B`;
  const inUnit = (size: number, unit: string, decimals: number) => {
    const digits = { minimumFractionDigits: decimals, maximumFractionDigits: decimals };
    return `${(bytes / size).toLocaleString(tag, digits)}\u00a0${unit}`;
  };
  if (bytes < MB) return inUnit(KB, "KB", 0);
  return bytes < GB ? inUnit(MB, "MB", bytes < 100 * MB ? 1 : 0) : inUnit(GB, "GB", 1);
}
