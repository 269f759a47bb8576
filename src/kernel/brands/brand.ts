import { flag, id, list, optional, record, text, whereSent, type Infer } from "../api/record";

/** What runs on the buyers' pages, for a whole brand or for one event. The dashboard never runs it. */
export const TrackingCodes = record({
  pagePixels: text,
  checkoutPixels: text,
  conversionPixels: text,
  googleAnalyticsKey: text,
  googleAnalyticsMeasurementId: text,
  googleTagManagerKey: text,
});
export type TrackingCodes = Infer<typeof TrackingCodes>;

/** Its access token is written, and never read back. */
export const MetaPixel = record({ id: text, pixelId: text, hasAccessToken: flag });
export type MetaPixel = Infer<typeof MetaPixel>;

/** A brand, with the signed-in user's standing in it. */
export const Brand = record(
  {
    id,
    displayName: text,
    ...whereSent({
      name: text,
      slug: text,
      imageURL: optional(text),
      /** The image, as a list names it. */
      logo: text,
      parent: optional(record({ id, displayName: text })),
      exclusive: flag,
      /** A two-letter code in lower case; "uk" for the United Kingdom. */
      country: text,
      countryCode: text,
      currency: text,
      /** Where customers' replies go. */
      email: text,
      internalSupportEmail: text,
      externalSupportEmail: text,
      ...TrackingCodes.fields,
      pixels: list(MetaPixel),
      isOwner: flag,
      isAdmin: flag,
      isMarketing: flag,
      hasBrandCrmAccess: flag,
      canViewSales: optional(flag),
      canExportTransactions: optional(flag),
      socialRole: optional(text),
      hasSocialAccess: flag,
      socialEarlyAccess: flag,
      localTaxesShouldBeEnabled: flag,
      flagIsStripeConnectEnabled: flag,
      flagIsStripeConnectFullEnabled: flag,
      flagIsStripeConnectExistingEnabled: flag,
      flagIsStripeClassicHidden: flag,
      flagEnableSocial: flag,
      flagEnableConciergeWidget: flag,
      flagIntelligenceEnabled: flag,
      isBankingEnabled: flag,
      flagEnableVaultActionCenter: flag,
      flagEnableFinancialProfiles: flag,
      flagEnableSupportInbox: flag,
      /** Only false denies it. */
      flagEnableWebsiteBuilder: flag,
      flagEnableMarketingPlatform: flag,
      flagEnablePrizes: flag,
      flagEnablePromoterCommission: flag,
      flagEnablePromoterPayouts: flag,
      flagEnablePromoterSignOff: flag,
      flagEnableEventManagement: flag,
      flagEnableSalesAnalytics: flag,
      flagForceAcceptInvitationByEmailHolder: flag,
    }),
  },
  { keepsOthers: true },
);
export type Brand = Infer<typeof Brand>;

export const Tour = record(
  {
    id,
    displayName: text,
    slug: text,
    description: text,
    bannerURL: text,
    backgroundURL: text,
    events: list(record({ id })),
    published: flag,
    status: text,
    previewKey: text,
    consumerSite: text,
    /** The signed-in user's, where the server says it. */
    role: text,
  },
  { keepsOthers: true },
);
export type Tour = Infer<typeof Tour>;
