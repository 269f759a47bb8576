/*
 * Builds the walkthroughs for creating and editing a brand, for venue pages and claims, for the
 * concierge screens and for webhooks. Brand creation is split into three walkthroughs with
 * separate ids, one for details, one for the team and one for payout. No step here passes a text
 * location, so the placement helpers receive nothing but the anchor name.
 */
import { above, below, leftOf, rightOf, walkthrough } from "../walkthrough";

export const brandCreationDetailsWalkthrough = walkthrough("brand-creation-details-v1", {
  name: rightOf("brand-details-name"),
  legalEntity: rightOf("brand-details-legal-entity"),
  address: rightOf("brand-details-address"),
  submit: above("brand-details-submit"),
});

export const brandCreationTeamWalkthrough = walkthrough("brand-creation-team-v1", {
  emails: below("brand-team-emails"),
  submit: above("brand-team-submit"),
});

export const brandCreationPayoutWalkthrough = walkthrough("brand-creation-payout-v1", {
  options: rightOf("brand-payout-options"),
  submit: above("brand-payout-submit"),
});

/**
 * brandEditAnchors below is this walkthrough's own anchors object and not a copy. A renamed or
 * removed step key therefore changes what the users of that export can read.
 */
export const brandEditWalkthrough = walkthrough("brand-edit-v1", {
  name: below("brand-edit-name"),
  business: above("brand-edit-business"),
  payout: above("brand-edit-payout"),
  paymentMethod: above("brand-edit-payment-method"),
  metaPixels: above("brand-edit-meta-pixels"),
  trackingPixels: above("brand-edit-tracking-pixels"),
  advanced: above("brand-edit-advanced"),
  shopify: above("brand-edit-shopify"),
  seatmaps: above("brand-edit-seatmaps"),
  support: above("brand-edit-support"),
});

/** The sections of the brand form belong to several features. */
export const brandEditAnchors = brandEditWalkthrough.anchors;

export const venuePagesListWalkthrough = walkthrough("venue-pages-list-v2", {
  intro: below("venue-pages-list-intro"),
});

export const venuePageDetailWalkthrough = walkthrough("venue-page-detail-v2", {
  sections: below("venue-page-detail-sections"),
  questions: below("venue-page-detail-questions"),
  publish: below("venue-page-detail-publish"),
  team: above("venue-page-detail-team"),
  history: above("venue-page-detail-history"),
});

export const venueClaimWalkthrough = walkthrough("venue-claim-v1", {
  search: below("venue-claim-search"),
  suggested: below("venue-claim-suggested"),
});

/**
 * The anchors drop the concierge prefix that the id has, as they also do in the external sources
 * walkthrough that follows.
 */
export const conciergeCrawlReviewWalkthrough = walkthrough("concierge-crawl-review-v1", {
  intro: below("crawl-review-intro"),
  counts: below("crawl-review-counts"),
  decision: above("crawl-review-decision"),
});

export const conciergeExternalSourcesWalkthrough = walkthrough("concierge-external-sources-v1", {
  intro: below("external-sources-intro"),
  list: above("external-sources-list"),
  add: above("external-sources-add"),
});

export const webhooksWalkthrough = walkthrough("webhooks-v1", {
  intro: below("webhooks-intro"),
  add: below("webhooks-add"),
  list: above("webhooks-list"),
  test: leftOf("webhooks-test"),
});
