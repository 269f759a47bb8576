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

let uploadsHost = "";

/** For an editor that lies elsewhere than the platform's uploads. */
export const setUploadsHost = (host: string): void => void (uploadsHost = host.replace(/\/$/, ""));

/** The address of a picture: on the web, or an upload of the platform's own. */
export function toPicture(address: unknown): string | undefined {
  const given = typeof address === "string" ? address.trim() : "";
  if (/^https?:\/\//i.test(given)) return given;
  return /^\/(?!\/)/.test(given) ? uploadsHost + given : undefined;
}
