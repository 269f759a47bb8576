/** The sections of a brand's ads console, in order. */
export const ADS_CONSOLE_TABS = ["overview", "campaigns", "accounts"] as const;

export type AdsConsoleTab = (typeof ADS_CONSOLE_TABS)[number];

export const isAdsConsoleTab = (text: string | null | undefined): text is AdsConsoleTab =>
  ADS_CONSOLE_TABS.some((tab) => tab === text);
