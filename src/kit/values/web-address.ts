/** Also what a site on one's own machine or an older one speaks. */
export const WEB_PROTOCOLS = ["https:", "http:"];

/** The normalised address, or null when the text isn't one absolute address of an allowed protocol. */
export function toWebAddress(text: unknown, protocols: readonly string[] = WEB_PROTOCOLS): string | null {
  const trimmed = typeof text === "string" ? text.trim() : "";
  if (!trimmed || /\s/.test(trimmed) || !URL.canParse(trimmed)) return null;
  const address = new URL(trimmed);
  return protocols.includes(address.protocol) ? address.href : null;
}

export const toSecureWebAddress = (text: unknown): string | null => toWebAddress(text, ["https:"]);

/** The text when it is a path inside the application. A second slash, or a backslash, would lead to another site. */
export const toOwnPath = (text: unknown): string | null =>
  typeof text === "string" && /^\/(?!\/)[^\\\p{Cc}]*$/u.test(text) ? text : null;

/** What a user or the server gave, if a link or a picture may point at it: a web address or an own path. */
export const toSafeAddress = (text: unknown): string | null => toOwnPath(text) ?? toWebAddress(text);

/** Opens only secure addresses, and tells whether it did. */
export function openWebAddress(text: string, protocols: readonly string[] = ["https:"]): boolean {
  const address = toWebAddress(text, protocols);
  if (!address) return false;
  window.open(address, "_blank", "noopener,noreferrer");
  return true;
}

/** What was typed, with "https://" in front where it names no scheme. A colon before digits starts a port. */
export function completeAddress(typed: string): string {
  const text = typed.trim();
  return !text || /^[a-z][a-z\d+.-]*:(?!\d)/i.test(text) ? text : `https://${text}`;
}

/** The web address that somebody typed, complete. A name alone, such as "@lanternhall", and an email address are none. */
export function readWebAddress(typed: string): string | null {
  const address = completeAddress(typed);
  return /^https?:\/\/[^@/?#]+[.:][^@/?#]*(?:[/?#]|$)/i.test(address) ? toWebAddress(address) : null;
}
