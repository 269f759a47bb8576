export interface SitePhoto {
  url: string;
  caption: string;
  /** What it was read from: writing a photo back keeps whatever else that holds. */
  stored: unknown;
}

/** Pictures as content keeps them: addresses, or maps with `url`, `caption` and more. Those without an address are left out. */
export function readPhotos(list: unknown): SitePhoto[] {
  return (Array.isArray(list) ? (list as unknown[]) : []).flatMap((stored) => {
    const { url, caption } = (typeof stored === "object" && stored ? stored : { url: stored }) as Record<
      string,
      unknown
    >;
    const address = typeof url === "string" ? url.trim() : "";
    return address ? { url: address, caption: typeof caption === "string" ? caption : "", stored } : [];
  });
}

/** An entry's pictures; its cover where it has no others. */
export function readItemPhotos({ photos, cover }: Record<string, unknown>): SitePhoto[] {
  const own = readPhotos(photos);
  return own.length ? own : readPhotos([cover]);
}
