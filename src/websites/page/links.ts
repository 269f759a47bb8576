/** Where a page may lead: an address of the web, a mail or a call, or a page of the site, such as "/visit". */
export function toSafeLink(address: unknown): string | undefined {
  if (typeof address !== "string") return undefined;
  // Browsers skip white space and control characters, also in the middle of "javascript:".
  // oxlint-disable-next-line no-control-regex
  const bare = address.replaceAll(/[\u0000-\u0020]/g, "");
  const scheme = /^([a-z][a-z\d+.-]*):/i.exec(bare)?.[1]?.toLowerCase();
  if (!bare || (scheme && !["http", "https", "mailto", "tel"].includes(scheme))) return undefined;
  const link = address.trim();
  if (scheme || /^[/?#]/.test(link)) return link;
  // As people write an address of the web. Without its scheme it would lead to a page of the site.
  if (/\s|^[^/]*@/.test(link)) return undefined;
  return /^[^/?#]+\.[^/?#]/.test(link) ? `https://${link}` : link;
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
