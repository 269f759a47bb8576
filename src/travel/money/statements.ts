/*
 * Reads commission statements and their lines from the server, and matches lines with bookings.
 * The schemas read the answers, and the page and query builders pair each address with a cache key
 * for the views. A match can be previewed, is then posted, and comes back as a receipt that
 * applyMatchReceipt works into a line.
 */
import { apiClient } from "@/kernel/api/api-client";
import { failureStatus } from "@/kernel/api/failures";
import { readRecord } from "@/kernel/api/loose-values";
import { readPage } from "@/kernel/api/page";
import {
  contentOf,
  id,
  list,
  number,
  optional,
  readAnswer,
  record,
  text,
  type Infer,
  type Schema,
} from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import { toTrustedDownload } from "@/kernel/downloads/export-task";
import type { Attempt } from "@/kernel/form/useWrite";

const BASE = "v1/travel/commission-statements";

/**
 * Amounts stay text, so no rounding takes place on the way to the screen. The two counts may be
 * missing, which is different from 0.
 */
const Statement = record({
  id,
  /** "" where it has none; it then goes by its id. */
  name: text,
  periodFrom: text,
  periodTo: text,
  amount: text,
  currency: text,
  lineCount: optional(number),
  matchedCount: optional(number),
  /** The provider's own file. */
  uploadId: optional(text),
});
export type Statement = Infer<typeof Statement>;

const Booking = record({
  bookingType: text,
  bookingRef: text,
  eventName: optional(text),
  guestName: optional(text),
});
export type CommissionBooking = Infer<typeof Booking>;

/**
 * Takes in the fields of a booking, so a match can be used wherever a CommissionBooking is
 * expected.
 */
const Match = record({
  ...Booking.fields,
  /** It rises with each new match. */
  sequence: number,
  matchedAt: text,
  matchedByName: optional(text),
});
export type CommissionMatch = Infer<typeof Match>;

const Line = record({
  id,
  reference: text,
  guestName: optional(text),
  amount: text,
  currency: text,
  match: optional(Match),
});
export type CommissionLine = Infer<typeof Line>;

/**
 * Candidates are read only for a single line; the pages of lines use the plain Line.
 */
const LineWithCandidates = record({ ...Line.fields, candidates: list(Booking) });
/**
 * The sequence stands beside the match because currentMatch may be missing. applyMatchReceipt
 * compares it with the sequence that the line already has.
 */
const MatchReceipt = record({ currentMatch: optional(Match), sequence: number });
type MatchReceipt = Infer<typeof MatchReceipt>;

/**
 * The cache keys in this module start with this. The actor keeps the answers of two users apart,
 * and the shared start lets them be refreshed together.
 */
const keyOf = (actorId: string) => ["travel-commission-statements", actorId];
const linePath = (statementId: string, lineId: string) => `${BASE}/${statementId}/lines/${lineId}`;

/**
 * Returns just what CursorPages needs, so the result can be spread into its props. The cursor goes
 * out as "after" and is undefined for the first page.
 */
const pages = <Row>(queryKey: string[], path: string, of: Schema<Row>) => ({
  queryKey,
  async fetchPage(after: string | undefined, signal: AbortSignal) {
    const { rows, nextCursor } = readPage(of, (await apiClient.get(path, { params: { after }, signal })).data);
    return { rows, nextCursor };
  },
});

export const statementPages = (actorId: string) => pages([...keyOf(actorId), "list"], BASE, Statement);

export const linePages = (actorId: string, statementId: string) =>
  pages([...keyOf(actorId), statementId, "lines"], `${BASE}/${statementId}/lines`, Line);

/**
 * This key and that of lineQuery are the same up to the line's id, so refreshing by that common
 * part reaches both the history and the candidates.
 */
export const matchPages = (actorId: string, statementId: string, lineId: string) =>
  pages([...keyOf(actorId), statementId, "line", lineId, "history"], `${linePath(statementId, lineId)}/matches`, Match);

/**
 * The queryKey comes after the spread so that it takes precedence over one from recordQuery. It is
 * also the start of the keys of the statement's lines.
 */
export const statementQuery = (actorId: string, statementId: string) => ({
  ...recordQuery({ path: `${BASE}/${statementId}`, of: Statement }),
  queryKey: [...keyOf(actorId), statementId],
});

/** A line with the bookings that it may be about. */
export const lineQuery = (actorId: string, statementId: string, lineId: string) => ({
  ...recordQuery({ path: linePath(statementId, lineId), of: LineWithCandidates }),
  queryKey: [...keyOf(actorId), statementId, "line", lineId, "candidates"],
});

/**
 * Shared by preview and match, so both send a reference in the same form: " AB12 " goes out as
 * "AB12".
 */
const matchBody = ({ bookingType, bookingRef }: Pick<CommissionBooking, "bookingType" | "bookingRef">) => ({
  booking_type: bookingType,
  booking_ref: bookingRef.trim(),
});

interface MatchRequest {
  statementId: string;
  lineId: string;
  booking: Pick<CommissionBooking, "bookingType" | "bookingRef">;
}

/**
 * Takes no attempt, unlike matchLine, and returns the booking that the server found for the
 * reference.
 */
export const previewMatch = async ({ statementId, lineId, booking }: MatchRequest): Promise<CommissionBooking> =>
  readAnswer(Booking, await apiClient.post(`${linePath(statementId, lineId)}/match-preview`, matchBody(booking)));

export const matchLine = async (
  { statementId, lineId, booking }: MatchRequest,
  attempt: Attempt,
): Promise<MatchReceipt> =>
  readAnswer(MatchReceipt, await apiClient.post(`${linePath(statementId, lineId)}/match`, matchBody(booking), attempt));

/** A late answer never undoes a newer match. */
export const applyMatchReceipt = <Of extends Pick<CommissionLine, "match">>(line: Of, receipt: MatchReceipt): Of =>
  receipt.currentMatch && receipt.sequence > (line.match?.sequence ?? 0)
    ? { ...line, match: receipt.currentMatch }
    : line;

/** The address of the provider's file, which works once. */
export async function statementFile(uploadId: string): Promise<string> {
  // uploadId is optional on a statement, so a caller has to check that there is one first.
  const { data } = await apiClient.post<unknown>(`${BASE}/uploads/${uploadId}/download`, {});
  return toTrustedDownload(readRecord(contentOf(data)).url);
}

/**
 * A failure without a status is looked up as 0, which isn't in the table, and so ends as
 * "requestFailed" like any other unlisted status.
 */
export const statementFailure = (failure: unknown): string =>
  ({ 403: "accessDenied", 409: "conflict", 422: "invalidMatch" })[failureStatus(failure) ?? 0] ?? "requestFailed";

/** An id of the address: "" where there is none, undefined for what can't be one. */
export const pathId = (given = ""): string | undefined =>
  !given || (/^[1-9]\d*$/.test(given) && Number.isSafeInteger(Number(given))) ? given : undefined;
