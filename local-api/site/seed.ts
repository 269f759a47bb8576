/*
 * Holds the starting rows of the smaller collections around an event, from sponsors and exhibitors
 * to tasting flights and drinks set aside. Each export is a function that a table can call for its
 * first rows, as `sponsors.ts` does by handing `seedSponsors` to `workspaceTable`. The rows are
 * tied to their collections by type alone: the field tables come in through `import type`, which
 * is gone at run time, so a collection can import its seed from here without the two modules
 * loading each other in a circle. Short lists are written out in full, longer ones as tuples that
 * are mapped to rows.
 */
import { slugOf } from "../names.ts";
import type { Seed } from "../workspace/collection.ts";
import type { accessibilityProvisionFields } from "./accessibility.ts";
import type { guestSessionFields, tastingFlightFields } from "./bookable-sessions.ts";
import type { exhibitorFields } from "./exhibitors.ts";
import type { eventFilmFields, filmSubmissionFields, juryMemberFields } from "./films.ts";
import type { pressAccreditationFields } from "./press.ts";
import type { sponsorFields } from "./sponsors.ts";
import type { vendorAllocationFields } from "./vendor-allocations.ts";

/**
 * Draws a logo as a data URL, so the seed needs no image files. The encoding is needed because the
 * colour starts with "#", which would otherwise begin a URL fragment and cut the picture short.
 * The letters go into the markup as they are, so they must be free of "&" and "<".
 */
const monogram = (letters: string, colour: string) =>
  `data:image/svg+xml,${encodeURIComponent(
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 90 60"><rect width="90" height="60" rx="8" fill="${colour}"/><text x="45" y="40" text-anchor="middle" font-family="Georgia,serif" font-size="28" fill="#fff">${letters}</text></svg>`,
  )}`;

/**
 * The two rows show both ways onto a ticket: the first is on tickets of every type through
 * `show_on_tickets`, the second on those of type "203" through `ticketTypeIds`. The ids of
 * deliverables count from "1" within each sponsor, so they mean nothing without the sponsor's id.
 */
export const seedSponsors: Seed<typeof sponsorFields> = () => [
  {
    id: "1",
    eventId: "101",
    sponsor_name: "Quayside Brewing",
    tier: "headline",
    status: "confirmed",
    logo_url: monogram("QB", "#8a4b16"),
    website_url: "https://quaysidebrewing.example",
    show_on_tickets: true,
    show_on_event_page: true,
    activation_deliverables: [
      { id: "1", label: "Bar in the foyer", status: "fulfilled" },
      { id: "2", label: "Name on the tickets", status: "fulfilled" },
      { id: "3", label: "Twenty guest tickets", status: "pending" },
    ],
  },
  {
    id: "2",
    eventId: "101",
    sponsor_name: "Tidewater Radio",
    tier: "media",
    status: "confirmed",
    logo_url: monogram("TR", "#17557a"),
    website_url: "https://tidewaterradio.example",
    show_on_event_page: true,
    activation_deliverables: [
      { id: "1", label: "Logo on the big screen", status: "fulfilled" },
      { id: "2", label: "Interview with the headliner", status: "pending", notes: "Ten minutes, before doors" },
    ],
    display_order: 1,
    ticketTypeIds: ["203"],
  },
];

/** The festival's, and one in the hall's foyer: name, tier, stand and what they show. */
const EXHIBITORS: [name: string, tier: string, booth: string, category: string, contact: string][] = [
  ["Quayside Brewing", "platinum", "1", "Drinks", "Hugh Dale"],
  ["Tidewater Radio", "gold", "4", "Media", "Rhona Peel"],
  ["Loomcraft Tents", "gold", "6", "Camping", "Idris Vaughan"],
  ["Fennel Audio", "silver", "11", "Sound", "Marta Lis"],
  ["Wildlake Trust", "silver", "12", "Charity", "Owen Pryor"],
  ["Sol & Wick", "startup", "21", "Solar lamps", "Nkechi Obi"],
  ["Fennel Audio", "silver", "F2", "Sound", "Marta Lis"],
];
/**
 * Position decides the event: the first six belong to the festival, "108", and the seventh to
 * "101", where it alone has an organisation. An exhibitor added before the last row would push the
 * sixth over to "101" unless the 6 is raised in both places. One company is in the list twice
 * because a row stands for one stand at one event. The fifth, at index 4, is the one that hasn't
 * signed its agreement.
 */
export const seedExhibitors: Seed<typeof exhibitorFields & { organisation_id: number | null }> = () =>
  EXHIBITORS.map(([company_name, tier, booth_number, category, contact_name], index) => ({
    id: String(index + 1),
    eventId: index < 6 ? "108" : "101",
    company_name,
    tier,
    booth_number,
    category,
    contact_name,
    contact_email: `${slugOf(contact_name).split("-")[0]}@${slugOf(company_name)}.example`,
    status: "confirmed",
    setup_confirmed: true,
    agreement_signed: index !== 4,
    organisation_id: index < 6 ? null : 5,
  }));

/**
 * The badge comes last so that it can be left out: the approved have one, those who have only
 * applied don't.
 */
const PRESS: [name: string, outlet: string, tier: string, status: string, badge?: string][] = [
  ["Orla Finnegan", "The Evening Circular", "priority", "approved", "P-01"],
  ["Dev Anand", "Tidewater Radio", "general", "approved", "P-02"],
  ["Sofie Brandt", "Nordlys Magazine", "photo_pit", "applied"],
  ["Calum Reith", "Harbour Weekly", "general", "applied"],
];
/**
 * The tier decides what is permitted: "priority" may take photos and interview, "photo_pit" may
 * take photos, "general" neither. A missing badge becomes null rather than undefined, so the field
 * stays in the JSON answer. The email takes the part of the name's slug before the first hyphen.
 */
export const seedPressAccreditations: Seed<typeof pressAccreditationFields> = () =>
  PRESS.map(([full_name, outlet_name, tier, status, badge_number], index) => ({
    id: String(index + 1),
    eventId: "101",
    full_name,
    outlet_name,
    tier,
    status,
    badge_number: badge_number ?? null,
    email: `${slugOf(full_name).split("-")[0]}@${slugOf(outlet_name)}.example`,
    photo_permitted: tier !== "general",
    interview_permitted: tier === "priority",
  }));

/**
 * One row for each of three stages, "booked", "planned" and "in_place". A provider is named just
 * for the booked one.
 */
export const seedAccessibilityProvisions: Seed<typeof accessibilityProvisionFields> = () => [
  {
    id: "1",
    eventId: "101",
    kind: "viewing_platform",
    status: "booked",
    provider_name: "Clear View Hire",
    provider_contact_email: "jobs@clearview.example",
    attendee_request_count: 6,
  },
  { id: "2", eventId: "101", kind: "sign_language", status: "planned", attendee_request_count: 2 },
  { id: "3", eventId: "101", kind: "quiet_space", status: "in_place", notes: "The green room's far end" },
];

/**
 * These five start empty, but their tables still have a seed with the right row type.
 */
export const seedEventFilms: Seed<typeof eventFilmFields> = () => [];
export const seedFilmSubmissions: Seed<typeof filmSubmissionFields> = () => [];
export const seedJuryMembers: Seed<typeof juryMemberFields> = () => [];
/**
 * Photo and autograph sessions are separate collections that share one set of fields.
 */
export const seedPhotoOpSessions: Seed<typeof guestSessionFields> = () => [];
export const seedAutographSessions: Seed<typeof guestSessionFields> = () => [];

/** The supper's. */
export const seedTastingFlights: Seed<typeof tastingFlightFields> = () => [
  {
    id: "1",
    eventId: "107",
    name: "Four ciders of the Wye",
    description: "From bone dry to ice cider, with cheese",
    location: "Cask corner",
    duration_minutes: 40,
    capacity: 16,
    price_cents: 1400,
    price_currency: "GBP",
    status: "completed",
  },
];
/**
 * For the same event as the tasting flight. `allocated_amount` counts in `unit`, so the second row
 * is thirty cases; the first leaves the unit out.
 */
export const seedVendorAllocations: Seed<typeof vendorAllocationFields> = () => [
  { id: "1", eventId: "107", vendor_name: "Quayside Brewing", product_name: "Harbour Pale", allocated_amount: 12 },
  {
    id: "2",
    eventId: "107",
    vendor_name: "Orchard & Pike",
    product_name: "Kingston Black cider",
    unit: "cases",
    allocated_amount: 30,
    notes: "Keep below 12 °C",
  },
];
