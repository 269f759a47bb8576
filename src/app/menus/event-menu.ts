/*
 * Builds the sidebar groups for one event from the viewer, the path and the event's id.
 * `getEventMenuItems` first brings the path into a single form, then hands the same inputs to the
 * builders of the longer groups, so that all entries compare against the same address. Most of the
 * options correct the active mark where a page's address doesn't lie below its entry's, or lies
 * below two of them. Entries that the user may not open stay in the list, marked as not visible.
 */
import type { Event } from "@/kernel/events/event";
import type { NavItem } from "@/kernel/frame/navigation/nav-item";
import { isAtOrBelow } from "@/kernel/frame/navigation/page-info";
import { entriesBelow, group, onceVerified, visibleByConfigOrStaff, type MenuInputs } from "./entries";

type Inputs = MenuInputs & { itemId: string };

const entriesOf = (inputs: Inputs) => entriesBelow(`/event/${inputs.itemId}`, inputs);

/**
 * Comparing as strings lets a numeric and a textual id match alike. A missing event gives the text
 * `undefined`, and so false.
 */
export const isFixedOwnerEvent = (event: Pick<Event, "owner"> | null | undefined): boolean =>
  String(event?.owner.id) === "2896";

function buildEventTravelItems(inputs: Inputs): NavItem[] {
  const entry = entriesOf(inputs);
  // Passed to each entry, this takes the place of the right that the page's route names, so the
  // menu can offer less than the routes allow.
  const right = "event.teamTravel";
  // `/event/7/travel` has no entry of its own and isn't below `travel/hotels`, so Hotels is marked
  // for it. The option is added only when true: an explicit `active: false` would override the
  // mark on the hotels page itself.
  const isStartPage = inputs.path === `/event/${inputs.itemId}/travel`;
  return [
    entry("home", "Hotels", "travel/hotels", { right, ...(isStartPage && { active: true }) }),
    entry("home", "Flights", "travel/flights", { right }),
    entry("home", "Bookings", "travel/bookings", { right, navKey: "event.bookings" }),
  ];
}

function buildEventMarketingItems(inputs: Inputs): NavItem[] {
  const entry = entriesOf(inputs);
  return [
    entry("promotions", "Promotions", "promotions", { exact: true }),
    entry("link", "Tracking Links", "tracking-links", { exact: true }),
    entry("pre-registration-ico", "Pre-Registration", "pre-registration"),
    entry("link", "Quick-buy Links", "quick-buy-links"),
    entry("link", "Website Embeds", "embeds"),
    entry("performance", "Experiments", "experiments", { right: "event.experiments" }),
    entry("promotions", "Rewards", "rewards", { exact: true }),
    entry("influencers", "Influencers", "influencers", { exact: true }),
    entry("promotions", "Sponsors", "sponsors", { exact: true, right: "event.sponsors" }),
    entry("team", "Collectives", "collectives"),
    entry("promotions", "Marketing Assets", "marketing-assets/download", {
      active: isAtOrBelow(inputs.path, `/event/${inputs.itemId}/marketing-assets`),
    }),
  ];
}

function buildEventSupportItems(inputs: Inputs): NavItem[] {
  const entry = entriesOf(inputs);
  // Buyer support never gets Contacts, whatever the settings say. For other roles the entry goes
  // only when `isSupportVisible` is exactly false; an unset value leaves it, and platform support
  // keeps it regardless.
  const isBuyerSupport = inputs.viewer.event?.self?.role === "support";
  return [
    entry("support", "Contacts", "contact", {
      exact: true,
      visible: !isBuyerSupport && visibleByConfigOrStaff(inputs, "isSupportVisible"),
    }),
    entry("notes", "Internal Notes", "notes", { exact: true }),
  ];
}

/** The groups of an event's pages, each marked with whether this user is offered it. */
export function getEventMenuItems(given: Inputs): NavItem[] {
  // Addresses with a `/v2/` segment belong to the same entries: `/event/7/v2/orders/17` becomes
  // `/event/7/orders/17`, which lies below Orders. Everything below must use `inputs`, not
  // `given`, or these pages would have no active entry.
  const inputs = { ...given, path: given.path.replace("/v2/", "/") };
  const entry = entriesOf(inputs);
  // This page lies below `performance` too, so without the exception both Performance and My
  // Commission would be active.
  const isOwnCommission = isAtOrBelow(inputs.path, `/event/${inputs.itemId}/performance/my-commission`);
  // The contract's page has no entry of its own; Settings stands for it.
  const isNftContract = isAtOrBelow(inputs.path, `/event/${inputs.itemId}/nft`);

  // Overrides of `active` are spread in only when they apply, because an option that is present
  // replaces the computed mark even when it is false. Messaging also stands for the email
  // templates, as the event's menu has no entry for those.
  return [
    group("statistics", "Statistics", [
      entry("performance", "Performance", "performance", isOwnCommission ? { active: false } : {}),
      entry("intelligence", "Insights", "insights", { right: "event.salesAnalytics" }),
      entry("traffic", "Traffic", "traffic"),
      entry("demographics", "Demographics", "demographics"),
      entry("geographics", "Geographics", "geographics"),
      entry("notes", "Recap", "recap", { right: "event.salesAnalytics" }),
      entry("cash-money", "My Commission", "performance/my-commission", { right: "event.ownCommission" }),
    ]),
    group("edit", "Edit", [
      entry("details", "Details", "details"),
      entry("tickets", "Tickets", "tickets"),
      entry("all", "Seat Map", "seating", { right: "event.seating" }),
      entry("credentials", "Passes", "passes"),
      entry("star", "Memberships", "membership"),
      entry("ticket-discount", "Gift Cards", "gift-cards"),
      entry("gavel", "Auctions", "auctions"),
      entry("pre-registration-ico", "Forms", "forms"),
      entry("question", "FAQs", "faq"),
      entry("team", "Team", "team"),
      entry("payments", "Payments", "payment"),
      entry("settings", "Settings", "settings", isNftContract ? { active: true } : {}),
      entry("link", "Webhooks", "webhooks"),
    ]),
    group("people", "Interact", [
      entry("orders", "Orders", "orders"),
      entry("invitation", "Invitations", "invitations"),
      entry("guest-tickets", "Guest Tickets", "guest-tickets"),
      entry("users", "Group Bookings", "group-bookings"),
      entry("shared-node", "Delegations", "delegations"),
      entry("receipt", "Bulk Invoices", "bulk-invoices"),
      entry("messaging", "Messaging", "messaging", {
        ...onceVerified(inputs),
        ...(isAtOrBelow(inputs.path, `/event/${inputs.itemId}/email-templates`) && { active: true }),
      }),
      entry("check-in", "Check-in", "checkin"),
    ]),
    group("promotions", "Marketing", buildEventMarketingItems(inputs)),
    group("geographics", "Website", [entry("geographics", "Event Site", "site")]),
    group("details", "Event Operations", [
      // The older budget sheet is reached from the workspace's budget.
      entry("details", "Workspace", "management", {
        right: "event.workspaceMenu",
        ...(inputs.path === `/event/${inputs.itemId}/budget` && { active: true }),
      }),
      entry("building", "Accommodation", "accommodation", { right: "event.accommodation" }),
    ]),
    group("airplane", "Travel", buildEventTravelItems(inputs)),
    group("support", "Support", buildEventSupportItems(inputs)),
  ];
}
