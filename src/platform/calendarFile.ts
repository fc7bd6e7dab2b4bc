const HOUR_MS = 3_600_000;
const MAX_LINE_BYTES = 75;
const MAX_TITLE_CHARACTERS = 80;

function escapeText(text: string): string {
  return text
    .replace(/[\\;,]/g, "\\$&")
    .replace(/\r\n|[\r\n]/g, "\\n")
    .replace(/(?!\t)\p{Cc}/gu, "");
}

/** Breaks a line as the format demands: at most 75 bytes each, never inside a character. */
function fold(line: string): string {
  const encoder = new TextEncoder();
  let folded = "";
  let bytes = 0;
  for (const character of line) {
    const size = encoder.encode(character).length;
    if (bytes + size > MAX_LINE_BYTES) {
      folded += "\r\n ";
      bytes = 1;
    }
    folded += character;
    bytes += size;
  }
  return folded;
}

const stamp = (time: number) => new Date(time).toISOString().replace(/[-:]|\.\d+/g, "");

/** An .ics text with one event of an hour, from the next full hour. The notes' first line is its title. */
export function calendarEventText(event: { id: string; now: number; notes?: string }): string {
  const start = new Date(event.now).setMinutes(60, 0, 0);
  const title = [...(event.notes?.split(/[\r\n]/, 1)[0] ?? "")].slice(0, MAX_TITLE_CHARACTERS).join("");
  const lines = [
    "BEGIN:VCALENDAR",
    "VERSION:2.0",
    "PRODID:-//Orvelline//Orvelline//EN",
    "BEGIN:VEVENT",
    `UID:${event.id}`,
    `DTSTAMP:${stamp(event.now)}`,
    `DTSTART:${stamp(start)}`,
    `DTEND:${stamp(start + HOUR_MS)}`,
    ...(event.notes ? [`SUMMARY:${escapeText(title)}`, `DESCRIPTION:${escapeText(event.notes)}`] : []),
    "END:VEVENT",
    "END:VCALENDAR",
  ];
  return lines.map((line) => `${fold(line)}\r\n`).join("");
}
