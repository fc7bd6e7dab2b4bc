// The server reads this file too, so it imports nothing.

/** As browsers read it: "\" stands for "/", and a user's name ends at the last "@". Null without a host. */
export function splitWebAddress(address: string): { authority: string; path: string } | null {
  const [, authority, path = ""] = /^https?:\/\/(?:[^\s/\\?#]*@)?([^\s/\\?#]*)([^?#]*)/i.exec(address) ?? [];
  return authority ? { authority, path } : null;
}

/** The host of a web address, in lower case and without its port. Of a bracketed literal, only its start. */
export function hostOf(address: string): string | null {
  return splitWebAddress(address)?.authority.replace(/:.*/s, "").toLowerCase() || null;
}

/** A first test, by the spelling alone. Only the server can tell where a name really leads. */
export function isPrivateHost(name: string): boolean {
  const host = name.toLowerCase();
  if (/(^|\.)localhost$|\.local$|\.internal$|^::1$|^\[/.test(host)) return true;
  if (!/^\d{1,3}(\.\d{1,3}){3}$/.test(host)) return false;
  const [first, second] = host.split(".").map(Number) as [number, number];
  return (
    [0, 10, 127].includes(first) ||
    (first === 169 && second === 254) ||
    (first === 172 && second >= 16 && second <= 31) ||
    (first === 192 && second === 168)
  );
}

export function hasPublicHost(address: string): boolean {
  const host = hostOf(address);
  return host !== null && !isPrivateHost(host);
}
