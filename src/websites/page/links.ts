/** An address that a page may lead to: with the scheme of a page, a mail or a call, or without any. */
export function toSafeLink(address: unknown): string | undefined {
  if (typeof address !== "string") return undefined;
  // Browsers skip white space and control characters, also in the middle of "javascript:".
  // oxlint-disable-next-line no-control-regex
  const bare = address.replaceAll(/[\u0000-\u0020]/g, "");
  const scheme = /^([a-z][a-z\d+.-]*):/i.exec(bare)?.[1]?.toLowerCase();
  if (!bare || (scheme && !["http", "https", "mailto", "tel"].includes(scheme))) return undefined;
  return address.trim();
}

/** The address of a picture: on the web, or an upload of the platform's own. */
export const toPicture = (address: unknown): string | undefined =>
  typeof address === "string" && /^(https?:\/\/|\/(?!\/))/i.test(address.trim()) ? address.trim() : undefined;
