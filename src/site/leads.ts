// What exhibitors' booth staff collect at their stands, as the organiser and the exhibitor see it.
import { textOr } from "@/kernel/api/fallback-fields";
import { id, list, moment, number, optional, record, text, type Infer } from "@/kernel/api/record";

export const LeadLinkResults = record({
  trackingLink: optional(record({ name: text })),
  clicks: number,
  /** One entry for each currency; the total is in whole units of it. */
  sales: list(record({ currency: text, orders: number, grossTotal: number })),
});
export type LeadLinkResults = Infer<typeof LeadLinkResults>;

export const Lead = record({
  id,
  name: optional(text),
  company: optional(text),
  jobTitle: optional(text),
  /** These two only come while the visitor may be contacted. */
  email: optional(text),
  phone: optional(text),
  /** "allowed", "declined" by the visitor, or "withdrawn" since. */
  contact: textOr("declined"),
  /** One of the exhibitor's words. */
  rating: optional(text),
  notes: optional(text),
  staffName: optional(text),
  capturedAt: moment,
  version: number,
});
export type Lead = Infer<typeof Lead>;

export const mayContact = ({ contact }: Pick<Lead, "contact">): boolean => contact === "allowed";

export const LEAD_NOTES_LENGTH = 2000;

export const RATING_WORDS_MAX = 6;
export const RATING_WORD_LENGTH = 24;

type RatingProblem = "empty" | "duplicate" | "too_long";

/** An exhibitor's own words win; the usual ones only fill an empty list. */
export const startingRatings = (own: readonly string[], usual: readonly string[]): string[] => [
  ...(own.length ? own : usual),
];

/** The words as they are saved, or why they can't be. */
export function checkRatings(words: readonly string[]): { words: string[]; problem?: RatingProblem } {
  const cleaned = words.map((word) => word.trim().replaceAll(/\s+/g, " ")).filter(Boolean);
  const distinct = new Set(cleaned.map((word) => word.toLocaleLowerCase()));
  if (!cleaned.length) return { words: cleaned, problem: "empty" };
  if (distinct.size < cleaned.length) return { words: cleaned, problem: "duplicate" };
  const isLong = cleaned.some((word) => word.length > RATING_WORD_LENGTH);
  return { words: cleaned, problem: isLong ? "too_long" : undefined };
}
