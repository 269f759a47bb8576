import { apiClient } from "@/kernel/api/api-client";
import { readAnswer } from "@/kernel/api/record";
import { listQuery, pagedQuery, recordQuery } from "@/kernel/cache/queries";
import type { Attempt } from "@/kernel/form/useWrite";
import { readDate } from "@/kernel/format/dates";
import { sum } from "@/kit/charts/figures";
import { VenueSettlement, type SettlementLine } from "../work/records";
import { venuePath } from "../work/venue-work";

const settlementsPath = (brandId: string) => `${venuePath(brandId)}/settlements`;

export const settlementsQuery = (brandId: string, eventId?: string) =>
  pagedQuery({ path: settlementsPath(brandId), of: VenueSettlement, paging: "either", params: { event_id: eventId } });

/** All of one event's, the newest first. */
export const eventSettlementsQuery = (brandId: string, eventId: string | null | undefined) => ({
  ...listQuery({ path: settlementsPath(brandId), of: VenueSettlement, params: { event_id: eventId } }),
  enabled: !!eventId,
});

export const settlementQuery = (brandId: string, settlementId: string) =>
  recordQuery({ path: `${settlementsPath(brandId)}/${encodeURIComponent(settlementId)}`, of: VenueSettlement });

/** What was worked out before the show began is only a forecast; where its hour is missing, before its day. */
export function isForecast({ createdAt, eventStartsAt, eventDate }: VenueSettlement): boolean {
  const [madeAt, startsAt] = [createdAt, eventStartsAt].map((moment) => readDate(moment, "UTC"));
  return madeAt && startsAt ? madeAt < startsAt : createdAt.slice(0, 10) < eventDate;
}

export interface NewSettlement {
  eventId: string;
  offerId: string;
}

export const startSettlement = async (brandId: string, { eventId, offerId }: NewSettlement, attempt: Attempt) =>
  readAnswer(
    VenueSettlement,
    await apiClient.post(
      settlementsPath(brandId),
      { event_id: Number(eventId), offer_id: offerId ? Number(offerId) : null },
      attempt,
    ),
  );

export interface Reversal {
  settlementId: string;
  lineId: string;
  note: string;
  /** The right amount, for a new line. */
  amountCents: number | null;
}

/** The server checks whether the line still counts, whatever else has changed. */
export const reverseLine = (brandId: string, { settlementId, lineId, note, amountCents }: Reversal, attempt: Attempt) =>
  apiClient.post(
    `${settlementsPath(brandId)}/${settlementId}/reverse`,
    { line_id: Number(lineId), note: note.trim() || null, amount_cents: amountCents },
    attempt,
  );

const KINDS = ["income", "costs", "deal", "corrections"] as const;

/** The lines by kind, in the order in which a settlement is read. One of an unknown kind is still shown. */
export function lineGroups(lines: SettlementLine[]) {
  const kindOf = (line: SettlementLine) => KINDS.find((kind) => kind === line.kind) ?? "corrections";
  return KINDS.map((kind) => ({ kind, lines: lines.filter((line) => kindOf(line) === kind) })).filter(
    (group) => group.lines.length,
  );
}

/** The lines that a later one takes off, unless that was taken off in turn. */
export const reversedIds = (lines: SettlementLine[]): Set<string | null> =>
  lines.reduceRight(
    (reversed, { id, reversesLineId }) => (reversed.has(id) ? reversed : reversed.add(reversesLineId)),
    new Set<string | null>(),
  );

/** What lines of one name come to, and which names were corrected. */
function asCorrected(lines: SettlementLine[]) {
  const reversed = reversedIds(lines);
  const own = lines.filter(({ reversesLineId }) => !reversesLineId);
  const counting = (name: string) => own.filter(({ id: lineId, label }) => label === name && !reversed.has(lineId));
  return {
    names: new Set(own.filter(({ id: lineId }) => reversed.has(lineId)).map(({ label }) => label)),
    amountOf: (name: string) => sum(counting(name).map(({ amountCents }) => amountCents)),
  };
}

/** The lines that were corrected when the show was last settled, and come to something else now without a correction. */
export function leftUncorrected(earlier: SettlementLine[], lines: SettlementLine[]): string[] {
  const [before, now] = [asCorrected(earlier), asCorrected(lines)];
  return [...before.names].filter((name) => !now.names.has(name) && before.amountOf(name) !== now.amountOf(name));
}

/** Whether the right amount came with a correction: that one is corrected from then on, or both would count. */
export function hasRightAmount(lines: SettlementLine[], correction: SettlementLine): boolean {
  const next = lines[lines.indexOf(correction) + 1];
  return !!correction.reversesLineId && next?.source === "manual" && !next.reversesLineId;
}

/** The calculations that may take a share of what was taken, of what is left after costs, or an agency's of a fee. */
const SHARES: Record<string, RegExp | undefined> = {
  income: /^deal_(versus|plus|percentage|other)$/,
  costs: /^deal_other$/,
  deal: /^agency_fee_percent$/,
};

/** Who may get a share of this line: that isn't worked out anew when the line is corrected. */
export const sharesOf = ({ kind, label }: SettlementLine, lines: SettlementLine[]): string[] => [
  ...new Set(
    lines
      .filter((other) => other.label !== label && SHARES[kind]?.test(other.calculation?.code ?? ""))
      .map((other) => other.label),
  ),
];
