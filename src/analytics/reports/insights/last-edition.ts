/*
 * Reads how an event's sales compare with those of its last edition and sums the result up in one
 * headline. The record schemas check the answer, and EventComparison first finds the level at
 * which the fields lie. comparisonQuery ties that reading to the event's own path. paceHeadline
 * then works on three of the comparison's figures and gives back a catalogue key with its values,
 * leaving the translation to the caller.
 */
import { readRecord } from "@/kernel/api/loose-values";
import { field, flag, list, number, oneOf, optional, parse, record, text, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import type { Format } from "@/kernel/format/useFormat";
import { numberOrNull, textOrNull, WHOLE } from "../report-fields";

const EditionFigures = record({
  tickets: numberOrNull,
  orders: numberOrNull,
  netRevenue: numberOrNull,
  ticketTypes: list(record({ name: text, sold: number })),
});

const ComparisonFigures = record({
  /** What "the same point" means: as many days before the event, or since the start of sales. */
  basis: textOrNull,
  phase: text,
  daysBefore: numberOrNull,
  currency: textOrNull,
  pace: optional(record({ thisSold: number, lastSold: numberOrNull, differencePercent: numberOrNull })),
  thisEdition: EditionFigures,
  lastAtSamePoint: EditionFigures,
  lastFinal: EditionFigures,
  curve: list(record({ daysBefore: number, thisSold: numberOrNull, lastSold: numberOrNull })),
});
export type ComparisonFigures = Infer<typeof ComparisonFigures>;

const ComparisonFields = record({
  status: oneOf("ready", "not_compared", "no_last_edition", "last_edition_unavailable", "preparing"),
  canChange: flag,
  setting: record({
    mode: oneOf("suggested", "chosen", "off"),
    lastEventId: text,
    version: number,
    updatedByName: text,
  }),
  lastEdition: record({ name: text, startsOn: text, venueName: text, how: text, reasons: list(text) }),
  comparison: ComparisonFigures,
});
/** The answer may hold it as `comparison`, which is also the name of its figures. */
export const EventComparison = field((value) => {
  // A status at the top wins, and the value is read as it is. Given { comparison: { status:
  // "ready", … } }, the top has none, so the inner record is read instead. With a status at
  // neither level the whole value goes to parse.
  const { status, comparison } = readRecord(value);
  return parse(ComparisonFields, !status && readRecord(comparison).status ? comparison : value);
});
export type EventComparison = Infer<typeof EventComparison>;

export const comparisonPath = (eventId: string) => `events/${eventId}/comparison`;
export const comparisonQuery = (eventId: string) => recordQuery({ path: comparisonPath(eventId), of: EventComparison });

/** A smaller difference, in per cent, counts as none. */
const LEVEL_BELOW = 2;

/** The text that sums a comparison up: its key in the catalogue, and its values. */
export function paceHeadline(
  { pace, phase, basis }: Pick<ComparisonFigures, "pace" | "phase" | "basis">,
  format: Format,
) {
  if (!pace) return { key: "headline.preparing" };
  const { thisSold, lastSold, differencePercent: difference } = pace;
  const sold = { count: thisSold, sold: format.number(thisSold) };
  // Null means that the last edition's count isn't known. A count of 0 is known and goes on to the
  // checks below.
  if (!basis || lastSold === null) return { key: "headline.soldOnly", values: sold };
  const suffix = basis === "since_on_sale" ? "SinceOnSale" : "";
  if (difference === null) return { key: `headline.lastHadNone${suffix}`, values: sold };
  // "Final" comes before "SinceOnSale", so the longest keys read like
  // headline.aheadFinalSinceOnSale. The catalogue needs each ending for level, ahead and behind.
  const ending = (phase === "after" ? "Final" : "") + suffix;
  // 1.9 and -1.9 are both level, while exactly 2 is already ahead.
  if (Math.abs(difference) < LEVEL_BELOW) return { key: `headline.level${ending}` };
  // The key carries the direction, so the sign is dropped: -12 gives "behind" with 12 per cent.
  const values = { percent: format.percent(Math.abs(difference), WHOLE) };
  return { key: `headline.${difference > 0 ? "ahead" : "behind"}${ending}`, values };
}
