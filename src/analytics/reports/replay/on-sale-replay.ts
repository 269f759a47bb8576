/*
 * Reads the sales history of an event's ticket types, kept in equal buckets of time, and works out
 * figures from it. The query delivers the payload, replayTotalsAt adds up the types at one bucket,
 * and replayBars builds the chart from differences between such totals.
 */
import { isObject } from "@/kernel/api/loose-values";
import { dictionary, field, number, parse, record, UnreadableAnswer, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import { numberOrNull } from "../report-fields";

/**
 * Null entries keep their place, because an entry's index is its bucket. Anything but a list is
 * read as an empty one.
 */
const perBucket = field((value) => (Array.isArray(value) ? value.map((each) => parse(numberOrNull, each)) : []));
const TypeHistory = record({
  cumulativeSold: perBucket,
  cartsOpened: perBucket,
  qtyCarted: perBucket,
  ordersPlaced: perBucket,
  baselineSold: number,
  soldOutBucket: numberOrNull,
});
type TypeHistory = Infer<typeof TypeHistory>;

export const OnSaleReplayPayload = record({
  /** The first bucket's start, in Unix seconds. */
  from: numberOrNull,
  bucketSeconds: number,
  bucketCount: number,
  ticketTypes: field((value) => {
    // Without this, an answer that lacks its data could pass for an event without sales.
    if (!isObject(value)) throw new UnreadableAnswer("On-Sale Replay response was missing its data");
    return parse(dictionary(TypeHistory), value);
  }),
});
export type OnSaleReplayPayload = Infer<typeof OnSaleReplayPayload>;

/** Without ticket types it covers all of them; without a window the server chooses one. */
export const replayQuery = (
  eventId: string,
  typeIds: string[],
  window?: { from: number; to: number; bucket: number },
) =>
  recordQuery({
    path: `events/${eventId}/relationships/onsale-replay`,
    params: { ...window, "ticket_type_ids[]": typeIds },
    of: OnSaleReplayPayload,
  });

/** At -1, how things stood before the first bucket. */
export function replayTotalsAt(payload: OnSaleReplayPayload | undefined, index: number) {
  const types = Object.values(payload?.ticketTypes ?? {});
  const sum = (of: (type: TypeHistory) => number | null | undefined) =>
    types.reduce((total, type) => total + (of(type) ?? 0), 0);
  // An index of -1 finds no entry, so the sold count falls back to the baseline and the other sums
  // add 0.
  return {
    cumulativeSold: sum((type) => type.cumulativeSold[index] ?? type.baselineSold),
    cartsOpenedInBucket: sum((type) => type.cartsOpened[index]),
    qtyCartedInBucket: sum((type) => type.qtyCarted[index]),
    ordersPlacedInBucket: sum((type) => type.ordersPlaced[index]),
    soldOutTypeCount: types.filter(({ soldOutBucket }) => soldOutBucket !== null && soldOutBucket <= index).length,
  };
}

export const hasActivity = ({ ticketTypes }: OnSaleReplayPayload): boolean =>
  Object.values(ticketTypes).some(
    (type) => type.baselineSold > 0 || [...type.cumulativeSold, ...type.cartsOpened].some(Boolean),
  );

const MOST_BARS = 120;

/** The tickets sold in each stretch of buckets, split into those up to the cursor and those still to come. */
export function replayBars(payload: OnSaleReplayPayload, cursor: number) {
  // 1000 buckets give a span of 9 and 112 bars, the last one covering bucket 999 alone. With no
  // buckets the span is 1, which avoids dividing by 0.
  const span = Math.ceil(payload.bucketCount / MOST_BARS) || 1;
  const soldBy = (index: number) => replayTotalsAt(payload, index).cumulativeSold;
  return Array.from({ length: Math.ceil(payload.bucketCount / span) }, (_, place) => {
    const first = place * span;
    const last = Math.min(first + span, payload.bucketCount) - 1;
    // The cursor is held within the bar. For buckets 9 to 17, a cursor at 12 splits the bar after
    // bucket 12. A cursor at 5 is raised to 8, so nothing counts as sold yet, and one at 30 is
    // lowered to 17, so nothing is still to come.
    const reached = soldBy(Math.max(first - 1, Math.min(cursor, last)));
    return { first, sold: reached - soldBy(first - 1), toCome: soldBy(last) - reached };
  });
}
