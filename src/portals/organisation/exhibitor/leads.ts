/*
 * Defines how the leads and sponsor sections of an organisation's page are read from the server's
 * answer, and derives the TypeScript types from the same definitions so that the two cannot drift
 * apart. LeadsData nests the drafts and the staff; useOrganisationPortalActions reads it again to
 * see whether a change has taken effect.
 */
import { textOr } from "@/kernel/api/fallback-fields";
import { id, list, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { LeadLinkResults } from "@/site/leads";
import { linkState } from "@/workspace/link-state";

const BoothStaff = record({
  id,
  name: text,
  email: text,
  /** Of their scanner's link. */
  linkState,
});
export type BoothStaff = Infer<typeof BoothStaff>;

/** An email to a lead. */
const FollowUp = record({
  id,
  name: optional(text),
  email: optional(text),
  subject: text,
  body: text,
  /** "draft" until somebody has sent it. */
  status: textOr("draft"),
  version: number,
});
export type FollowUp = Infer<typeof FollowUp>;

export const LeadsData = record({
  exhibitor: record({
    companyName: text,
    /** Its own words; none while it uses the usual ones. */
    ratings: list(text),
    leads: optional(number),
    contactable: optional(number),
    emailsSent: optional(number),
    registered: optional(number),
    version: number,
  }),
  link: optional(LeadLinkResults),
  followUps: list(FollowUp),
  staff: list(BoothStaff),
});
export type LeadsData = Infer<typeof LeadsData>;
/**
 * Taken out of LeadsData by its key, so it follows the record above. Its version goes along as
 * expected_version when the rating words are saved.
 */
export type PortalExhibitor = LeadsData["exhibitor"];

export const SponsorData = record({
  sponsor: record({ name: text }),
  deliverables: record({ total: number, done: number }),
  link: optional(LeadLinkResults),
});
export type SponsorData = Infer<typeof SponsorData>;
