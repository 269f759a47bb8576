import type { MetaPixel } from "../../../src/kernel/brands/brand.ts";

export type SentPixel = Partial<MetaPixel> & { accessToken?: string; _delete?: boolean };

/** The pixels after a save. Of a token only its presence is kept; a pixel sent without one keeps the one it has. */
export const savedPixels = (held: MetaPixel[] = [], sent: SentPixel[]): MetaPixel[] =>
  sent
    .filter(({ _delete }) => !_delete)
    .map(({ id = crypto.randomUUID(), pixelId = "", accessToken }) => ({
      id,
      pixelId,
      hasAccessToken: !!accessToken || held.some((pixel) => pixel.id === id && pixel.hasAccessToken),
    }));
