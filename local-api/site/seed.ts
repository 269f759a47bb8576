import { slugOf } from "../names.ts";
import type { Seed } from "../workspace/collection.ts";
import type { accessibilityProvisionFields } from "./accessibility.ts";
import type { guestSessionFields, tastingFlightFields } from "./bookable-sessions.ts";
import type { exhibitorFields } from "./exhibitors.ts";
import type { eventFilmFields, juryMemberFields } from "./films.ts";
import type { pressAccreditationFields } from "./press.ts";
import type { sponsorFields } from "./sponsors.ts";

const monogram = (letters: string, colour: string) =>
  `data:image/svg+xml,${encodeURIComponent(
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 90 60"><rect width="90" height="60" rx="8" fill="${colour}"/><text x="45" y="40" text-anchor="middle" font-family="Georgia,serif" font-size="28" fill="#fff">${letters}</text></svg>`,
  )}`;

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
    display_order: 1,
    ticketTypeIds: ["203"],
  },
];

/** The festival's: name, tier, stand and what they show. */
const EXHIBITORS: [name: string, tier: string, booth: string, category: string, contact: string][] = [
  ["Quayside Brewing", "platinum", "1", "Drinks", "Hugh Dale"],
  ["Tidewater Radio", "gold", "4", "Media", "Rhona Peel"],
  ["Loomcraft Tents", "gold", "6", "Camping", "Idris Vaughan"],
  ["Fennel Audio", "silver", "11", "Sound", "Marta Lis"],
  ["Wildlake Trust", "silver", "12", "Charity", "Owen Pryor"],
  ["Sol & Wick", "startup", "21", "Solar lamps", "Nkechi Obi"],
];
export const seedExhibitors: Seed<typeof exhibitorFields> = () =>
  EXHIBITORS.map(([company_name, tier, booth_number, category, contact_name], index) => ({
    id: String(index + 1),
    eventId: "108",
    company_name,
    tier,
    booth_number,
    category,
    contact_name,
    contact_email: `${slugOf(contact_name).split("-")[0]}@${slugOf(company_name)}.example`,
    status: "confirmed",
    setup_confirmed: true,
    agreement_signed: index !== 4,
  }));
export const seedPressAccreditations: Seed<typeof pressAccreditationFields> = () => [];
export const seedAccessibilityProvisions: Seed<typeof accessibilityProvisionFields> = () => [];
export const seedEventFilms: Seed<typeof eventFilmFields> = () => [];
export const seedJuryMembers: Seed<typeof juryMemberFields> = () => [];
export const seedPhotoOpSessions: Seed<typeof guestSessionFields> = () => [];
export const seedAutographSessions: Seed<typeof guestSessionFields> = () => [];
export const seedTastingFlights: Seed<typeof tastingFlightFields> = () => [];
