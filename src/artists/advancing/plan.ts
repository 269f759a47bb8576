import { id, list, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { listQuery, recordQuery } from "@/kernel/cache/queries";
import { AdvanceSource, advancePath, PartyPerson, SuggestedAnswer } from "../advancing";

const meta = { follows: ["advance"] };

const Answers = record({
  answers: list(SuggestedAnswer),
  sources: list(AdvanceSource),
  /** The act's advance at an earlier event, until it has been read. */
  lastTime: optional(record({ eventName: text })),
});

/** What Orin suggests for an advance, and where it comes from. */
export const answersQuery = (eventId: string, advanceId: string) => ({
  ...recordQuery({ path: `${advancePath(eventId, advanceId)}/answers`, of: Answers }),
  meta,
});

export const isBeingRead = ({ status }: AdvanceSource): boolean => status === "queued" || status === "reading";

export const partyQuery = (eventId: string, advanceId: string) => ({
  ...listQuery({ path: `${advancePath(eventId, advanceId)}/party`, of: PartyPerson, at: "people" }),
  meta,
});

const SetSection = record({ sectionKey: text, label: text, dueDays: optional(number) });

/** A set of sections that the team keeps, to use it for other acts. */
export const AdvanceTemplate = record({
  id,
  name: text,
  actsLike: text,
  sections: list(SetSection),
  version: number,
});
export type AdvanceTemplate = Infer<typeof AdvanceTemplate>;

export const templatesPath = (eventId: string): string => `event/${eventId}/advance-templates`;

export const templatesQuery = (eventId: string) => ({
  ...listQuery({ path: templatesPath(eventId), of: AdvanceTemplate }),
  meta: { follows: ["advance_template"] },
});

const Sections = list(record({ sectionKey: text, label: text }));
/** What using a set would do to an advance. */
export const PlanPreview = record({ add: Sections, skip: Sections, restore: Sections, keepWithAnswers: Sections });
export type PlanPreview = Infer<typeof PlanPreview>;
