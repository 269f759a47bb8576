// A picture tells its site that it was looked at, and by whom: what an email's author put into its address goes along.
// So does a style sheet or a typeface.
const ownOrigins = new Set<string>();

/** The sites that hold the platform's own pictures. */
export function ownPicturesAt(addresses: string[]): void {
  for (const address of addresses) if (URL.canParse(address)) ownOrigins.add(new URL(address).origin);
}

const PICTURE =
  /(?:\b(?:src|srcset|poster|background)\s*=\s*["']?|<link\b[^>]*?\bhref\s*=\s*["']?|@import\s*["']|url\(\s*(?:["']|&quot;)?)\s*((?:https?:)?\/\/[^\s"')>]+)/gi;

export const hasOutsidePictures = (html: string): boolean =>
  [...html.matchAll(PICTURE)].some(([, address = ""]) => {
    const origin = URL.parse(address, location.origin)?.origin;
    return !!origin && origin !== location.origin && !ownOrigins.has(origin);
  });

/** The head's element that keeps whatever is outside from loading, such as pictures, styles, typefaces and frames. */
export function ownPicturesOnly(): string {
  const sources = ["data:", "blob:", location.origin, ...ownOrigins].join(" ");
  const limits = ["img-src", "media-src", "font-src", "style-src 'unsafe-inline'"].map((each) => `${each} ${sources}`);
  return `<meta http-equiv="Content-Security-Policy" content="default-src 'none'; ${limits.join("; ")}">`;
}
