// A page is a stranger's text, so all of this goes through it once. A single pattern for a whole tag or
// attribute would start over at every character of one that never ends, and take seconds.

const ENTITY = /&(?:#x([\da-f]+)|#(\d+)|([a-z]+));/gi;
const NAMED_ENTITIES = new Map(
  Object.entries({
    amp: "&",
    lt: "<",
    gt: ">",
    quot: '"',
    apos: "'",
    nbsp: " ",
    hellip: "…",
    mdash: "—",
    ndash: "–",
    rsquo: "’",
    lsquo: "‘",
    ldquo: "“",
    rdquo: "”",
  }),
);

const ATTRIBUTE_NAME = /[a-z:_-]+/gi;
const ATTRIBUTE_VALUE = /\s*=\s*(?:"([^"]*)"|'([^']*)'|([^\s"'>]+))/y;

export type Attributes = ReadonlyMap<string, string>;

export function decodeEntities(text: string): string {
  return text.replace(ENTITY, (written, hex?: string, decimal?: string, name?: string) => {
    if (name) return NAMED_ENTITIES.get(name.toLowerCase()) ?? written;
    const code = hex ? Number.parseInt(hex, 16) : Number(decimal);
    return code >= 1 && code <= 0x10ffff ? String.fromCodePoint(code) : written;
  });
}

/** Decoded, on one line and cut; null when nothing is left. */
export function clean(text: string | undefined, maxLength: number): string | null {
  const line = decodeEntities(text ?? "")
    .replace(/\s+/g, " ")
    .trim();
  return line.slice(0, maxLength).replace(/[\ud800-\udbff]$/, "") || null;
}

/** By their names in lower case. The first of a name wins. */
function tagAttributes(tag: string): Attributes {
  const attributes = new Map<string, string>();
  for (let name = ATTRIBUTE_NAME.exec(tag); name; name = ATTRIBUTE_NAME.exec(tag)) {
    ATTRIBUTE_VALUE.lastIndex = ATTRIBUTE_NAME.lastIndex;
    const value = ATTRIBUTE_VALUE.exec(tag);
    if (!value) continue;
    ATTRIBUTE_NAME.lastIndex = ATTRIBUTE_VALUE.lastIndex;
    const key = name[0].toLowerCase();
    if (!attributes.has(key)) attributes.set(key, value[1] ?? value[2] ?? value[3] ?? "");
  }
  return attributes;
}

/** The attributes of each tag of that name, in order. */
export function* tagsIn(head: string, name: "meta" | "link" | "base"): Generator<Attributes> {
  const start = new RegExp(`<${name}\\b`, "gi");
  while (start.test(head)) {
    const end = head.indexOf(">", start.lastIndex);
    if (end < 0) return;
    yield tagAttributes(head.slice(start.lastIndex, end));
    start.lastIndex = end;
  }
}

export function titleIn(head: string): string | undefined {
  const start = head.search(/<title\b/i);
  const opened = start < 0 ? -1 : head.indexOf(">", start);
  if (opened < 0) return undefined;
  const rest = head.slice(opened + 1);
  const end = rest.search(/<\/title\s*>/i);
  return end < 0 ? undefined : rest.slice(0, end);
}
