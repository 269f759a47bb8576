import { AllowanceItem, AllowanceRequest, PartyPerson } from "@/artists/advancing";
import { dictionary, flag, id, list, moment, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { Organiser } from "../OrganiserMark";
import { SignedContract } from "../contract/signed-contract";
import { linkPath, tokenLinkQuery } from "../token-link";

const AdvanceSection = record({
  key: text,
  /** For a section of the event team's own. */
  label: text,
  fields: dictionary(text),
  missingFields: list(text),
  /** Those that came through a link. */
  files: list(record({ id, name: text, sensitive: flag })),
  /** Somebody has said that everything is in. */
  contactComplete: flag,
  version: number,
});
export type AdvanceSection = Infer<typeof AdvanceSection>;

const OrinFile = record({
  id,
  filename: text,
  /** "reading" until Orin has read it. */
  status: text,
  createdAt: moment,
});

const AdvancePage = record({
  organiser: optional(Organiser),
  event: record({ name: text, date: text, venueName: text }),
  performer: record({
    name: text,
    /** "speaker" has words of its own. */
    kind: text,
    /** On the event's clock; a day where the time isn't known. */
    performanceAt: text,
  }),
  collaborator: record({ name: text }),
  advance: record({ signedOff: flag, dueDate: text }),
  stillNeeded: list(record({ key: text, label: text })),
  sections: list(AdvanceSection),
  allowances: record({ items: list(AllowanceItem), requests: list(AllowanceRequest) }),
  party: record({
    people: list(PartyPerson),
    summary: optional(record({ people: number, staying: number, rooms: number })),
  }),
  filesForOrin: list(OrinFile),
  contracts: list(SignedContract),
  link: record({ expiresAt: moment }),
});
export type AdvancePage = Infer<typeof AdvancePage>;

export interface PortalPartProps {
  token: string;
  page: AdvancePage;
}

export const advanceLinkPath = (token: string): string => linkPath("advance", token);

export const advanceLinkQuery = (token: string) => tokenLinkQuery({ kind: "advance", token, of: AdvancePage });
