import { apiClient } from "@/kernel/api/api-client";
import { flag, list, oneOf, optional, readAnswer, record, text, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";

export const COLOUR_ROLES = ["primary", "secondary", "accent", "text", "background", "other"] as const;
export const FONT_USES = ["heading", "body", "other"] as const;
export const LOGO_KINDS = ["primary", "light", "dark", "icon"] as const;

// A save sends these whole, with what else the server keeps in them.
const whole = { keepsOthers: true };
const BrandIdentity = record({ tagline: text, about: text, audience: text, tone: text }, whole);
const BrandColour = record({ hex: text, name: text, role: oneOf("other", ...COLOUR_ROLES) }, whole);
/** `url` is the brand's own font file, where it has uploaded one. */
const BrandFont = record({ name: text, use: oneOf("other", ...FONT_USES), url: text, licenceConfirmed: flag }, whole);
const BrandLogo = record({ kind: text, url: text }, whole);
export const PublicPage = record({ token: text, enabled: flag, hasPassword: flag });

/** How a brand looks and sounds. Its ticket and email designs follow it. */
export const BrandGuidelines = record({
  identity: BrandIdentity,
  colors: list(BrandColour),
  typography: list(BrandFont),
  logos: list(BrandLogo),
  whiteLabelEmailMode: optional(text),
  publicPage: optional(PublicPage),
});

export type BrandColour = Infer<typeof BrandColour>;
export type BrandFont = Infer<typeof BrandFont>;
export type BrandLogo = Infer<typeof BrandLogo>;
export type PublicPage = Infer<typeof PublicPage>;
export type BrandGuidelines = Infer<typeof BrandGuidelines>;

export const guidelinesPath = (brandId: string) => `brands/${brandId}/guidelines`;

export const readGuidelines = async (brandId: string) =>
  readAnswer(BrandGuidelines, await apiClient.get(guidelinesPath(brandId)));

/** Only a save changes what is cached. */
export const guidelinesQuery = (brandId: string) => ({
  ...recordQuery({ path: guidelinesPath(brandId), of: BrandGuidelines }),
  enabled: !!brandId,
  staleTime: Infinity,
  refetchOnWindowFocus: false,
  refetchOnReconnect: false,
});

/** The dashboard's page on which the guidelines are edited. */
export const brandKitPath = (brandId: string) => `/brand/${brandId}/guidelines`;

/** The ticket designer's list of the brand's fonts, which is read again when the guidelines are saved. */
export const brandKitFontsKey = (brandId: string) => ["brands", brandId, "ticket-designs", "fonts"];
