import { anything } from "@/kernel/api/fallback-fields";
import { flag, list, moment, optional, parse, record, text, type Infer, type Schema } from "@/kernel/api/record";
import { StillNeededItem } from "@/people/organisations";
import { Organiser } from "../OrganiserMark";
import { linkPath, tokenLinkQuery } from "../token-link";

const OrganisationPage = record({
  organisation: record({
    name: text,
    /** It no longer takes changes. */
    closed: flag,
    portalClosesAt: moment,
    contactName: text,
  }),
  organiser: optional(Organiser),
  event: record({ name: text, date: text, venueName: text, country: optional(text) }),
  /** The language that was chosen for the page. */
  locale: text,
  stillNeeded: list(StillNeededItem),
  /** What the organisation has to do with, in order. Each part's own record is read by its screen. */
  sections: list(record({ key: text, data: anything })),
  link: record({ expiresAt: moment }),
});
export type OrganisationPage = Infer<typeof OrganisationPage>;

/** A section's own record. */
export function sectionIn<Data>({ sections }: OrganisationPage, key: string, of: Schema<Data>): Data | undefined {
  const found = sections.find((section) => section.key === key);
  return found && parse(of, found.data);
}

/** The path of the page; what its sections change stands below it. */
export const organisationLinkPath = (token: string): string => linkPath("organisation", token);

export const organisationLinkQuery = (token: string) =>
  tokenLinkQuery({ kind: "organisation", token, of: OrganisationPage });
