/*
 * Reads an event's statement from the bank, and turns the event's dates and payout into text, a
 * shown state and timeline steps. The statement travels through a query that checks the answer
 * against the records below and hands on its `item`. The text helpers take a parsed event and
 * format its start and end in the event's own time zone.
 */
import { useQuery } from "@tanstack/react-query";
import type { TFunction } from "i18next";
import { list, moment, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { readDate } from "@/kernel/format/dates";
import { getFormat } from "@/kernel/format/useFormat";
import type { TimelineTone } from "@/kit/display/Timeline";
import { formatBankingMoney, money } from "../../money/amounts";
import { bankRecord } from "../../money/bank-record";
import { BankingEvent } from "../../events/banking-event";
import { bankingKeys } from "../../banking-keys";
import { bankingQuery } from "../../requests/banking-reads";

const CurrencyStatement = bankRecord(
  {
    currency: text,
    ticketsSold: optional(number),
    sales: money,
    discounts: money,
    charges: money,
    refunds: money,
    earned: money,
    paidOut: money,
    spent: money,
  },
  { hasOneCurrency: true },
);

const EventStatement = record({
  event: BankingEvent,
  currencies: list(CurrencyStatement),
  notes: list(text),
  asOf: moment,
});
export type EventStatement = Infer<typeof EventStatement>;

const Answer = record({ item: EventStatement });

export const useEventStatement = (brandId: string, eventId: string) =>
  useQuery({
    ...bankingQuery({
      key: bankingKeys.eventStatement(brandId, eventId),
      path: `events/${encodeURIComponent(eventId)}/statement`,
      of: Answer,
    }),
    // The cache keeps the whole answer, while callers receive the statement inside it.
    select: ({ item }) => item,
  });

/**
 * An empty string is no valid time zone name, so it is passed on as undefined.
 */
const atVenue = ({ timezone }: BankingEvent) => ({ timeZone: timezone || undefined, fallback: "" });

/** "" where the dates aren't known. */
export function eventDatesText(event: BankingEvent): string {
  // The set drops a repeated day: an event that starts and ends on 3 March shows one date, not a
  // range. A date that is missing is filtered out, so no dash is left hanging.
  const days = [event.startAt, event.endAt].map((at) => getFormat().day(at, atVenue(event)));
  return [...new Set(days.filter(Boolean))].join(" – ");
}

const DAY_MS = 24 * 60 * 60_000;

/** The bank goes on expecting a payout when its last expected day has passed. */
export function shownPayoutState({ state, expectedTo }: BankingEvent["payout"], nowMs: number): string {
  // Without a readable last day the limit is Infinity, so the payout can't become late.
  const lastDay = readDate(expectedTo, "UTC")?.getTime() ?? Infinity;
  // The last day counts in full, in UTC: with 2027-02-28 the payout is late from
  // 2027-03-01T00:00Z. States other than `expected` pass through unchanged.
  return state === "expected" && nowMs >= lastDay + DAY_MS ? "late" : state;
}

interface PayoutStep {
  key: string;
  title: string;
  detail?: string;
  tone: TimelineTone;
}

/** `t` is that of "vault". */
export function payoutTimelineSteps(event: BankingEvent, t: TFunction): PayoutStep[] {
  const format = getFormat();
  const { state, advance, expectedFrom, expectedTo, paidAt } = event.payout;
  const say = (key: string, values = {}) => t(`payoutTimeline.${key}`, values);
  const step = (key: string, title: string, tone: TimelineTone, detail?: string) => ({
    key,
    title: say(title),
    tone,
    detail,
  });

  const isOver = event.lifecycle === "ended" || event.lifecycle === "cancelled";
  // Shared by every path below. A cancelled event gets the same title and tone as one that has
  // ended.
  const end = step(
    "ends",
    isOver ? "ended" : "ends",
    isOver ? "success" : "neutral",
    format.moment(event.endAt, atVenue(event)),
  );
  if (state === "direct") return [step("direct", "direct", "success", say("directDetail")), end];
  if (state === "not_applicable") return [end, step("none", "notApplicable", "neutral")];

  // The window needs both of its days; with one of them missing it reads as unknown.
  const [from, to] = [expectedFrom, expectedTo].map((day) => format.day(day, { fallback: "" }));
  const days = from && to ? say("windowDates", { from, to }) : say("windowUnknown");
  const steps = [end, step("window", "window", state === "expected" ? "accent" : "neutral", days)];
  // Either sign of an advance is enough. The step goes before the event's end, and has no detail
  // when the amount isn't known.
  if (advance || state === "paid_in_advance")
    steps.unshift(step("advance", "advance", "success", advance ? formatBankingMoney(advance) : undefined));
  if (state === "paid") return [...steps, step("paid", "paid", "success", format.moment(paidAt, { fallback: "" }))];
  if (state === "on_hold") return [...steps, step("hold", "onHold", "warning", say("onHoldDetail"))];
  // States without a branch of their own, including ones this code doesn't know, end with a
  // payment still to come.
  return [...steps, step("pending", "paidLater", "neutral")];
}
