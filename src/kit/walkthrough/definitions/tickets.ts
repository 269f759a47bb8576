/*
 * Builds the tours for ticket inventory and settings, passes, auctions, group bookings, guest
 * tickets, quick-buy links, ticket designs, sponsors and embeds. Unlike the tours that pass
 * textsIn keys, the steps here name only an anchor and a side, so their wording is not chosen in
 * these definitions. Where a second argument appears, it is the target of another anchor. Pages
 * get their tour through the registry, which refers to the exports by name.
 */
import { above, at, below, leftOf, rightOf, walkthrough } from "../walkthrough";

/**
 * The registry shows this on an event's tickets page unless the address has tab=settings, which
 * leads to the settings tour.
 */
export const eventTicketsInventoryWalkthrough = walkthrough("event-tickets-inventory-v1", {
  tabs: below("event-tickets-tabs"),
  fees: above("event-tickets-fees"),
  seats: above("event-tickets-seats"),
  types: above("event-tickets-types"),
  timeSlots: above("event-tickets-time-slots"),
  tables: above("event-tickets-tables"),
  seatMaps: above("event-tickets-seat-maps"),
});

/**
 * The tabs step uses the same anchor as the inventory tour, so renaming event-tickets-tabs affects
 * both.
 */
export const eventTicketsSettingsWalkthrough = walkthrough("event-tickets-settings-v1", {
  tabs: below("event-tickets-tabs"),
  settingsCard: below("event-tickets-settings-card"),
  rewards: above("event-tickets-rewards"),
  tags: above("event-tickets-tags"),
});

export const ticketFormWalkthrough = walkthrough("ticket-form-v1", {
  name: below("ticket-form-name"),
  price: below("ticket-form-price"),
  advanced: above("ticket-form-advanced"),
});

export const eventPassesWalkthrough = walkthrough("event-passes-v1", {
  intro: below("event-passes-intro"),
  create: below("event-passes-create"),
  list: above("event-passes-list"),
});

/**
 * One tour for two addresses: the registry uses it for passes/new and for passes/:pass/edit.
 */
export const eventPassFormWalkthrough = walkthrough("event-pass-form-v1", {
  name: below("event-pass-form-name"),
  price: below("event-pass-form-price"),
  expiry: below("event-pass-form-expiry"),
  series: above("event-pass-form-series"),
  ticketChoice: above("event-pass-form-ticket-choice"),
});

export const eventPassDetailWalkthrough = walkthrough("event-pass-detail-v1", {
  buylink: below("event-pass-detail-buylink"),
  stats: below("event-pass-detail-stats"),
  tabs: below("event-pass-detail-tabs"),
  addEvent: below("event-pass-detail-add-event"),
});

/**
 * The intro step is handed the target of event-auctions-new, the anchor of the next step, so both
 * steps point at the same place.
 */
export const eventAuctionsWalkthrough = walkthrough("event-auctions-v1", {
  intro: below("event-auctions-intro", at("event-auctions-new")),
  new: below("event-auctions-new"),
});

export const eventAuctionsFormWalkthrough = walkthrough("event-auctions-form-v1", {
  name: below("event-auctions-form-name"),
  schedule: below("event-auctions-form-schedule"),
  bids: below("event-auctions-form-bids"),
  ticket: above("event-auctions-form-ticket"),
});

/**
 * The buyer step likewise takes the target of the list anchor.
 */
export const eventAuctionsBidsWalkthrough = walkthrough("event-auctions-bids-v1", {
  list: below("event-auctions-bids-list"),
  buyer: below("event-auctions-bids-buyer", at("event-auctions-bids-list")),
});

export const groupBookingsWalkthrough = walkthrough("group-bookings-v1", {
  intro: below("group-bookings-intro", at("group-bookings-new")),
  new: below("group-bookings-new"),
});

export const guestTicketsPageWalkthrough = walkthrough("guest-tickets-page-v1", {
  card: below("guest-tickets-card"),
});

export const guestTicketsModalWalkthrough = walkthrough("guest-tickets-modal-v1", {
  recipients: below("guest-tickets-modal-recipients"),
  csv: below("guest-tickets-modal-csv"),
});

export const quickBuyLinksWalkthrough = walkthrough("quick-buy-links-v1", {
  intro: below("quick-buy-links-intro"),
  create: leftOf("quick-buy-links-create"),
  table: above("quick-buy-links-table"),
});

/**
 * A shallow copy: the steps are the very ones of the tour above and only the id differs. The
 * registry gives this copy to events and the original to brands. Since useIsWalkthroughOffered
 * compares ids, the two count as separate tours.
 */
export const quickBuyLinksEventWalkthrough = { ...quickBuyLinksWalkthrough, id: "quick-buy-links-event-v1" };

export const ticketDesignsWalkthrough = walkthrough("ticket-designs", {
  intro: below("ticket-designs-intro"),
  create: leftOf("ticket-designs-create"),
});

export const ticketDesignerWalkthrough = walkthrough("ticket-designer", {
  intro: below("ticket-designer-intro"),
  blocks: rightOf("ticket-designer-blocks"),
  preview: leftOf("ticket-designer-preview"),
  save: below("ticket-designer-save"),
});

export const eventSponsorsWalkthrough = walkthrough("event-sponsors", {
  intro: below("event-sponsors-intro"),
  add: leftOf("event-sponsors-add"),
  list: above("event-sponsors-list"),
  ticketTypes: above("event-sponsors-ticket-types"),
});

export const eventEmbedsListWalkthrough = walkthrough("event-embeds-list-v1", {
  intro: below("event-embeds-list-intro"),
  zeroConfig: below("event-embeds-list-zero-config"),
  create: leftOf("event-embeds-list-create"),
  table: above("event-embeds-list-table"),
});

/**
 * Used for both events and brands at embeds/:widget and anything below it, while the bare embeds
 * address gets the list tour.
 */
export const eventEmbedsBuilderWalkthrough = walkthrough("event-embeds-builder-v1", {
  name: below("event-embeds-builder-name"),
  tabs: below("event-embeds-builder-tabs"),
  preview: below("event-embeds-builder-preview"),
  save: below("event-embeds-builder-save"),
  snippet: above("event-embeds-builder-snippet"),
});
