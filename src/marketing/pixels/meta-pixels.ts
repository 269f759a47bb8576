import type { MetaPixel } from "@/kernel/brands/brand";

export interface SentMetaPixel {
  id?: string;
  pixelId: string;
  platform: "facebook";
  accessToken?: string;
  _delete?: true;
}

/** An empty token is left out, which keeps the stored one. */
export const toSent = (pixel: { id?: string; pixelId: string; accessToken?: string }): SentMetaPixel => ({
  id: pixel.id,
  pixelId: pixel.pixelId,
  platform: "facebook",
  accessToken: pixel.accessToken?.trim() || undefined,
});

/** The import's form, by `keyOf` the pixel. */
export type PixelChoices = Record<string, { checked?: boolean; accessToken?: string }>;

/** A name of digits alone would be taken for a place in a list. */
export const keyOf = (pixelId: string) => `p${pixelId}`;

export const choicesOf = (held: MetaPixel[]): PixelChoices =>
  Object.fromEntries(held.map(({ pixelId }) => [keyOf(pixelId), { checked: true }]));

/** Held pixels start checked, so those of an account that didn't load are kept. */
export function importedPixels(held: MetaPixel[], choices: PixelChoices): SentMetaPixel[] {
  return Object.entries(choices).flatMap(([key, { checked, accessToken }]) => {
    const pixelId = key.slice(1);
    const saved = held.find((pixel) => pixel.pixelId === pixelId);
    if (checked) return [toSent({ id: saved?.id, pixelId, accessToken })];
    return saved ? [{ ...toSent(saved), _delete: true as const }] : [];
  });
}

const TRACKING_CALLS = {
  pagePixels: ["fbq('track', 'ViewContent');"],
  checkoutPixels: ["fbq('track','InitiateCheckout');"],
  conversionPixels: ["fbq('track','Purchase',{", "value:'{VALUE}',", "currency: '{CURRENCY}'", "});"],
};

export type PixelCodes = Partial<Record<keyof typeof TRACKING_CALLS, string>>;

/** The three code fields, each with the pixel's code and its tracking call after what it holds. */
export const importFbPixelCode = (codes: PixelCodes, code: string): PixelCodes =>
  Object.fromEntries(
    Object.entries(TRACKING_CALLS).map(([name, call]) => {
      const before = codes[name as keyof PixelCodes];
      return [name, [...(before ? [before] : []), code, "<script>", ...call, "</script>"].join("\n")];
    }),
  );
