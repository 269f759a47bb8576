/** A brand, with the signed-in user's standing in it. */
export interface Brand {
  id: string;
  displayName: string;
  name?: string;
  slug?: string;
  imageURL?: string | null;
  /** A two-letter code in lower case; "uk" for the United Kingdom. */
  country?: string;
  currency?: string;
  isOwner?: boolean;
  isAdmin?: boolean;
  isMarketing?: boolean;
  socialRole?: string | null;
  hasSocialAccess?: boolean;
  socialEarlyAccess?: boolean;
  localTaxesShouldBeEnabled?: boolean;
  flagEnableSocial?: boolean;
  flagEnableConciergeWidget?: boolean;
  flagIntelligenceEnabled?: boolean;
  flagEnableFinancialProfiles?: boolean;
  flagEnableSupportInbox?: boolean;
  flagEnablePrizes?: boolean;
  flagEnableSalesAnalytics?: boolean;
  flagForceAcceptInvitationByEmailHolder?: boolean;
}

export interface Tour {
  id: string;
  displayName: string;
}
