/*
 * Holds the calls by which a brand finds a venue, proves its claim with a code sent by email, and
 * links the venue to itself. A handoff token ties the later steps together: confirming the code
 * gives one, recording the role takes one and gives one back, and linking takes one. Nothing here
 * stores it, so the caller keeps it between the calls.
 */
import { apiClient } from "@/kernel/api/api-client";
import {
  flag,
  id,
  number,
  oneOf,
  optional,
  readAnswer,
  record,
  text,
  type Infer,
  type Schema,
} from "@/kernel/api/record";
import { listQuery, pagedQuery } from "@/kernel/cache/queries";
import { VENUE_STALE_TIME } from "./venue-page";

export const SEARCH_DELAY = 300;
export const MIN_SEARCH_LENGTH = 3;

const ManagedVenue = record({ id, name: text, city: text, state: text });

const ClaimCandidate = record({
  id,
  name: text,
  city: text,
  /** Of the website that the venue publishes. */
  domain: text,
  blockedReason: optional(oneOf("no_published_contact", "no_website", "already_managed")),
});
/**
 * Shares its schema's name, since types and values are named apart in TypeScript. A field added to
 * the record reaches the type by itself.
 */
export type ClaimCandidate = Infer<typeof ClaimCandidate>;

/** `expiresIn` counts seconds. */
const SentCode = record({ maskedEmail: text, expiresIn: number });
export type SentCode = Infer<typeof SentCode>;

const Handoff = record({ handoffToken: id });
const Link = record({
  venueId: text,
  brandId: text,
  authority: oneOf("venue_team", "venue_lead"),
  ownerSeatVacant: flag,
});

export interface ClaimRole {
  authority: string;
  name: string;
  jobTitle: string;
}

export const managedVenuesPath = (brandId: string) => `brands/${brandId}/venues`;
export const claimPath = (brandId: string) => `brands/${brandId}/venue-claims`;

export const managedVenuesQuery = (brandId: string) =>
  pagedQuery({ path: managedVenuesPath(brandId), of: ManagedVenue, paging: "offset" });

/** What a term finds; without one, the suggestions. */
export const candidatesQuery = (brandId: string, term: string) => ({
  ...listQuery({
    path: `${claimPath(brandId)}/${term ? "search" : "suggestions"}`,
    params: { search: term || undefined, limit: 20 },
    of: ClaimCandidate,
    at: "venues",
  }),
  staleTime: VENUE_STALE_TIME,
});

/**
 * Wraps the attributes in the envelope that the claim calls share, and reads the answer with the
 * schema, whose type the caller then gets.
 */
const post = async <Value>(path: string, attributes: object, of: Schema<Value>) =>
  readAnswer(of, await apiClient.post(path, { data: { attributes } }));

export const VenueClaimsApi = {
  requestCode: (venueId: string, email: string) => post(`venue-claims/${venueId}/code`, { email }, SentCode),

  confirmCode: async (venueId: string, email: string, code: string) =>
    (await post(`venue-claims/${venueId}/confirm`, { email, code }, Handoff)).handoffToken,

  // A name or job title that is blank after trimming is sent as undefined, which JSON leaves out:
  // "  " sends no `jobTitle`, while " Booker " sends "Booker".
  async recordRole(handoffToken: string, { authority, jobTitle, name }: ClaimRole) {
    const attributes = {
      handoffToken,
      authority,
      jobTitle: jobTitle.trim() || undefined,
      name: name.trim() || undefined,
    };
    return (await post("venue-claims/role", attributes, Handoff)).handoffToken;
  },

  linkToBrand: (brandId: string, handoffToken: string) => post(`${claimPath(brandId)}/link`, { handoffToken }, Link),
};

export const isAtDomain = (email: string, domain: string): boolean =>
  /^[^\s@]+@([^\s@]+)$/.exec(email)?.[1]?.toLowerCase() === domain.toLowerCase();
