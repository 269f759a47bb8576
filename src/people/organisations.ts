import { textOr, textValues } from "@/kernel/api/fallback-fields";
import { flag, id, list, number, optional, record, text, whereSent, type Infer } from "@/kernel/api/record";
import { collection } from "@/workspace/collection";
import { linkState } from "@/workspace/link-state";

/** Passes that an organisation may name. They are a pass group, whose version this is. */
const OrganisationAllowance = record({
  groupId: id,
  name: text,
  credentialId: optional(text),
  /** Null for no limit. */
  quota: optional(number),
  cutoffAt: optional(text),
  named: number,
  remaining: number,
  version: number,
});
export type OrganisationAllowance = Infer<typeof OrganisationAllowance>;

/** Something that an organisation still has to do. */
export const StillNeededItem = record({
  key: text,
  /** In the catalogue of the organisations, with its `params`. */
  labelKey: text,
  params: textValues,
  done: flag,
  dueAt: optional(text),
});
export type StillNeededItem = Infer<typeof StillNeededItem>;

export const OrganisationHistoryEntry = record({
  kind: text,
  changes: record({ count: optional(number) }),
  /** "orin", "system", "contact" or somebody of the team. */
  actorKind: text,
  actorName: text,
  createdAt: text,
});
export type OrganisationHistoryEntry = Infer<typeof OrganisationHistoryEntry>;

const Organisation = record({
  id,
  name: text,
  /** A known kind, or a word of the organiser's own. */
  kind: textOr("other"),
  contactName: optional(text),
  contactEmail: optional(text),
  contactPhone: optional(text),
  archived: flag,
  allowances: list(OrganisationAllowance),
  stillNeeded: list(StillNeededItem),
  /** To the organisation's own page; its address is told only when it is made. */
  link: optional(
    record({ state: linkState, expiresAt: optional(text), ...whereSent({ lastOpenedAt: optional(text) }) }),
  ),
  version: number,
});
export type Organisation = Infer<typeof Organisation>;

/** Press, contractors, suppliers and partners, who bring their own people. Only those who run the event may read them. */
export const organisations = collection({
  path: "organisations",
  kind: "organisation",
  follows: ["pass", "pass_group"],
  isAlwaysLive: true,
  of: Organisation,
  toBody: ({ name, kind, contactName, contactEmail, contactPhone, archived }) => ({
    name: name.trim(),
    kind: kind.trim() || "other",
    contact_name: contactName?.trim() || null,
    contact_email: contactEmail?.trim() || null,
    contact_phone: contactPhone || null,
    archived,
  }),
  label: "eventManagement:records.organisation",
  errors: "eventOrganisations",
  nameOf: ({ name }) => name,
});
