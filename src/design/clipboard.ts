// A browser may well refuse to copy: say "Copied" only when the copy's promise gives true.
export {
  copyText as copyTextToClipboard,
  isReadingBlocked as isClipboardBlocked,
  readText as readTextFromClipboard,
} from "@/platform/input/clipboard";
