/*
 * Keeps the venues, their members and the check on who may act for a venue. joinVenue files a
 * member under an id made of the venue and the lower-case email address, and venueFor looks up
 * that same id when a request comes in. Somebody who isn't a member needs the right to manage the
 * venue's brand instead.
 */
import type { Context } from "hono";
import { Refusal } from "../../answers.ts";
import { userFor } from "../../rights.ts";
import { table } from "../../table.ts";
import type { World } from "../../world.ts";

export interface VenueRow {
  id: string;
  name: string;
  city: string;
  state: string;
  /** Of the website that it publishes. */
  domain?: string;
  phone?: string;
  /** The brand that looks after its page. */
  brandId?: string;
  languages: string[];
}

/**
 * The extra values are spread last, so they replace the defaults: 305 has an empty state instead
 * of England.
 */
const venue = (id: string, name: string, city: string, more: Partial<VenueRow> = {}): VenueRow => ({
  id,
  name,
  city,
  state: "England",
  languages: ["en"],
  ...more,
});

export const venues = table<VenueRow>(() => [
  venue("301", "Lantern Hall", "Bristol", { domain: "lanternhall.example", brandId: "10", languages: ["en", "cy"] }),
  venue("302", "The Cellar Bar", "Bristol", { domain: "cellarbar.example" }),
  venue("303", "Harbourside Sheds", "Bristol", { phone: "+441174960000" }),
  venue("304", "Hollow Farm", "Kendal", { domain: "hollowfarm.example", brandId: "11" }),
  venue("305", "Maruyama Pavilion", "Kyoto", { state: "" }),
  venue("306", "Old Tram Hall", "Cardiff", { state: "Wales", domain: "oldtramhall.example", languages: ["en", "cy"] }),
]);

export interface MemberRow {
  id: string;
  venueId: string;
  email: string;
  name: string;
  role: "owner" | "admin";
}

export const venueMembers = table<MemberRow>();

/**
 * Lower case gives one id however the address is typed. venueFor builds its key in the same way,
 * so the two must change together.
 */
export function joinVenue(world: World, member: Omit<MemberRow, "id">): void {
  venueMembers(world).add({ ...member, id: `${member.venueId}/${member.email.toLowerCase()}` });
}

/** The venue, for one of its own people or a manager of its brand. */
export function venueFor(c: Context, id = c.req.param("venueId")): VenueRow {
  const { world } = c.var;
  const { email } = userFor(c, "signedIn");
  const row = venues(world).find(id);
  if (!row) throw new Refusal(404, "This venue doesn't exist");
  // Called for its check alone, as the result is dropped. For a venue without a brand, such as
  // 302, the id passed is undefined.
  if (!venueMembers(world).find(`${row.id}/${email.toLowerCase()}`)) userFor(c, "brand.manage", row.brandId);
  return row;
}
