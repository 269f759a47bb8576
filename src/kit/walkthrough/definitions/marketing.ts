/*
 * Builds the walkthroughs for advertising, rewards, winners, influencers, experiments, marketing
 * platforms and the social assistant. The three walkthroughs for the tabs of the advertising
 * console are also collected in a map keyed by tab. Rewards pages for brands and events take part
 * of their anchors from one shared constant, which must be declared before them because it is read
 * while the module loads.
 */
import { above, below, leftOf, walkthrough } from "../walkthrough";

export const adsOverviewWalkthrough = walkthrough("ads-overview-v1", {
  intro: below("ads-overview-intro"),
  headline: below("ads-overview-headline"),
  trend: above("ads-overview-trend"),
  networks: above("ads-overview-networks"),
});

export const adsCampaignsWalkthrough = walkthrough("ads-campaigns-v1", {
  intro: below("ads-campaigns-intro"),
  create: leftOf("ads-campaigns-create"),
  filters: below("ads-campaigns-filters"),
  list: above("ads-campaigns-list"),
});

export const adsAccountsWalkthrough = walkthrough("ads-accounts-v1", {
  intro: below("ads-accounts-intro"),
  networks: above("ads-accounts-networks"),
  pixel: above("ads-accounts-pixel"),
});

/** By the tab of the advertising console. */
export const adsWalkthroughs = {
  overview: adsOverviewWalkthrough,
  campaigns: adsCampaignsWalkthrough,
  accounts: adsAccountsWalkthrough,
};

/**
 * Stays out of adsWalkthroughs, so a lookup by console tab does not find it; it has to be imported
 * by name.
 */
export const adsBuilderWalkthrough = walkthrough("ads-builder-v1", {
  intro: below("ads-builder-intro"),
  stepper: below("ads-builder-stepper"),
  goal: above("ads-builder-goal"),
  creativeCopy: above("ads-builder-creative-copy"),
});

/** The panels that the rewards pages of brands and events share. */
export const prizeAnchors = {
  list: "prizes-list",
  boosts: "prizes-boosts",
  packs: "prizes-packs",
  awards: "prizes-awards",
  nudges: "prizes-nudges",
};

/**
 * Mixes anchors of this page with two from prizeAnchors. The prize prefix on those step keys marks
 * the shared ones: prizeList resolves to "prizes-list", which eventRewardsWalkthrough uses too.
 */
export const brandRewardsWalkthrough = walkthrough("brand-rewards-v3", {
  intro: below("brand-rewards-intro"),
  tabs: below("brand-rewards-tabs"),
  shareCards: above("brand-rewards-share-cards"),
  emailLook: above("brand-rewards-email-look"),
  emailVoice: above("brand-rewards-email-voice"),
  prizeList: above(prizeAnchors.list),
  prizeBoosts: above(prizeAnchors.boosts),
});

/**
 * Takes awards and nudges from prizeAnchors, the same pair as eventInfluencersWalkthrough.
 * Changing either string there moves the step in both walkthroughs.
 */
export const brandWinnersWalkthrough = walkthrough("brand-winners-v1", {
  intro: below("brand-winners-intro"),
  tabs: below("brand-winners-tabs"),
  prizeAwards: above(prizeAnchors.awards),
  prizeNudges: above(prizeAnchors.nudges),
});

/**
 * Two pairs of similar keys point to different places: packs is event-rewards-packs, a part of
 * this page, while prizePacks is prizes-packs, the shared panel. Of the four walkthroughs that
 * read prizeAnchors, only this one uses its packs entry.
 */
export const eventRewardsWalkthrough = walkthrough("event-rewards-v2", {
  intro: below("event-rewards-intro"),
  tabs: below("event-rewards-tabs"),
  referralLink: below("event-rewards-referral-link"),
  cashBack: above("event-rewards-cash-back"),
  prizes: above("event-rewards-prizes"),
  packs: above("event-rewards-packs"),
  sharing: above("event-rewards-sharing"),
  emailLook: above("event-rewards-email-look"),
  emailVoice: above("event-rewards-email-voice"),
  prizeList: above(prizeAnchors.list),
  prizeBoosts: above(prizeAnchors.boosts),
  prizePacks: above(prizeAnchors.packs),
});

export const eventInfluencersWalkthrough = walkthrough("event-influencers-v1", {
  intro: below("event-influencers-intro"),
  tabs: below("event-influencers-tabs"),
  prizeAwards: above(prizeAnchors.awards),
  prizeNudges: above(prizeAnchors.nudges),
});

export const experimentsListWalkthrough = walkthrough("experiments-list-v1", {
  intro: below("experiments-list-intro"),
  create: leftOf("experiments-list-create"),
  table: above("experiments-list-table"),
});

export const experimentsBuilderWalkthrough = walkthrough("experiments-builder-v1", {
  name: below("experiments-builder-name"),
  surface: below("experiments-builder-surface"),
  variants: above("experiments-builder-variants"),
  save: below("experiments-builder-save"),
  results: above("experiments-builder-results"),
});

export const marketingPlatformWalkthrough = walkthrough("marketing-platform-v3", {
  intro: below("marketing-platform-intro"),
  providers: above("marketing-platform-providers"),
  manage: above("marketing-platform-manage"),
  crm: above("marketing-platform-crm"),
  pixels: above("marketing-platform-pixels"),
});

/**
 * The id has no version suffix, unlike the others in this module. Adding one would make it a
 * different id.
 */
export const marketingPlatformOfframpWalkthrough = walkthrough("marketing-platform-offramp", {
  intro: below("marketing-platform-offramp-intro"),
  connections: above("marketing-platform-offramp-connections"),
});

export const socialAssistantWalkthrough = walkthrough("social-assistant-v1", {
  intro: below("social-assistant-intro"),
  tabs: below("social-assistant-tabs"),
  filters: below("social-assistant-filters"),
  list: above("social-assistant-list"),
  approveEvent: below("social-assistant-approve-event"),
  settings: above("social-assistant-settings"),
});
