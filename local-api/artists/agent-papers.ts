// The files that agents send for their acts: what they say, and how that stands to what was agreed.
import { SECOND } from "../clock.ts";
import { asPlanned } from "../events/event-day.ts";
import { isDayOf } from "../events/event-rules.ts";
import { toIso } from "../times.ts";
import { amend, enter, noNumber, noText, workspaceTable, type WorkspaceRow } from "../workspace/collection.ts";
import { depositOf, isAgreed, offerTo } from "../venue-operations/offers.ts";
import type { UserRow, World } from "../world.ts";
import { advanceOf, proposeRider } from "./advance-answers.ts";
import { showDayOf } from "./advances.ts";
import { artists, restOf } from "./artists.ts";
import { termsIn, type Term, type Terms } from "./booking-terms.ts";
import { onDocumentRead } from "./document-files.ts";
import { documentFilings, documents } from "./documents.ts";
import { seedAgentPapers } from "./seed-papers.ts";
import { paperKindOf } from "./paper-reader.ts";

export const PAPER = "agent_paper";
export const PAPER_KINDS = ["contract", "invoice", "tech_rider", "hospitality_rider", "other"];

const TERMS: Term[] = ["fee", "deposit", "deposit_due_date", "balance", "balance_due_date", "show_date", "set_length"];

interface HistoryEntry {
  id: number;
  created_at: string;
  /** "read" or "change". */
  kind: string;
  from_status: string | null;
  to_status: string;
  /** "orin" or "user". */
  actor_kind: string;
}

/** What a rider says, for one field of the act's advance. */
interface AdvanceAnswer {
  id: number;
  section_key: string;
  field_key: string;
  value: string;
}

export const agentPaperFields = {
  talent_booking_id: noNumber,
  filename: "",
  kind: noText,
  suggested_kind: noText,
  /** "found", "confirmed", "applied" or "dismissed". */
  status: "found",
  /** "email" or "user". */
  source: "user",
  sender_name: noText,
  sender_email: noText,
  received_at: "",
  revision_no: 1,
  previous: null as { filename: string; changed: string[] } | null,
  /** "waiting", "reading", "read" or "failed". */
  facts_state: "waiting",
  /** What stands in it; null for a file that can't be read. */
  text: noText,
  /** Tells whether a file is the same as this one. */
  digest: "",
  file_url: "",
  signed_copy_url: noText,
  answers: [] as AdvanceAnswer[],
  /** The cost that its invoice became. */
  cost_id: noNumber,
  history: [] as HistoryEntry[],
};
export type PaperRow = WorkspaceRow & typeof agentPaperFields;

export const agentPapers = workspaceTable(agentPaperFields, seedAgentPapers);

export const isRider = (kind: string | null): boolean => !!kind?.endsWith("_rider");

const money = (amount_cents: number | null, currency: string | null) =>
  amount_cents ? { amount_cents, currency: currency ?? "GBP" } : null;

function bookingTerms(world: World, act: NonNullable<ReturnType<typeof actOf>>): Terms {
  return {
    // One of 0 is said, too, so that a fee can be waived.
    fee: { amount_cents: act.fee_amount_cents, currency: act.fee_currency ?? "GBP" },
    deposit: money(act.deposit_amount_cents, act.fee_currency),
    balance: money(act.balance_amount_cents, act.fee_currency),
    deposit_due_date: act.deposit_due_date,
    balance_due_date: act.balance_due_date,
    show_date: act.performance_date ?? (showDayOf(world, act.eventId) || null),
    set_length: act.set_duration_minutes,
  };
}

export const actOf = (world: World, id: number | null) => artists(world).find(id ?? 0);

export function offerTerms(world: World, eventId: string, bookingId: number | null): Terms | null {
  const offer = offerTo(world, bookingId);
  if (!offer || !isAgreed(offer)) return null;
  const { guarantee_cents: fee, currency, show_date } = offer;
  const deposit = depositOf(offer);
  return {
    fee: fee === null ? null : { amount_cents: fee, currency },
    deposit: money(deposit, currency),
    deposit_due_date: offer.deposit_due_on,
    // Without a deposit the offer leaves open how the fee is paid.
    balance: deposit ? money(restOf(fee ?? 0, deposit), currency) : null,
    balance_due_date: offer.balance_due_on,
    // When its event moves, an offer keeps the day that was agreed first.
    show_date: show_date && isDayOf(asPlanned(world.events.find(eventId)!), show_date) ? show_date : null,
    set_length: offer.set_length_minutes,
  };
}

const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other);

/** Where a booking says something else than these terms. */
export function differencesFrom(world: World, bookingId: number | null, terms: Terms | null) {
  const act = actOf(world, bookingId);
  const booking = act && bookingTerms(world, act);
  return TERMS.flatMap((field) => {
    const document = terms?.[field] ?? null;
    return !booking || document === null || isSame(booking[field], document)
      ? []
      : { field, booking: booking[field] ?? null, document };
  });
}

/** How a contract's terms stand to those of the accepted offer. */
export function comparisonOf(world: World, { eventId, talent_booking_id, text, facts_state }: PaperRow) {
  const agreed = offerTerms(world, eventId, talent_booking_id);
  const own = termsIn(text);
  return TERMS.filter((term) => agreed?.[term]).map((term) => {
    const [contract, offer] = [own[term] ?? null, agreed![term]!];
    const state =
      (facts_state !== "read" && "unknown") ||
      (contract === null && "not_in_contract") ||
      (isSame(contract, offer) ? "same" : "different");
    return { term, state, contract, offer };
  });
}

/** A rider's answers, as the team has decided on them in the advance. */
export const advanceAnswersOf = (world: World, { answers, talent_booking_id }: PaperRow) =>
  answers.map(({ section_key: _, ...answer }) => {
    const known = advanceOf(world, talent_booking_id)?.answers.find(({ id }) => id === answer.id);
    return { ...answer, status: known?.status ?? "rejected" };
  });

/** Lays what a rider asks for before the team, in the act's advance; nothing where the act has none. */
export function sendToAdvance(
  world: World,
  { talent_booking_id, filename, text }: PaperRow,
): AdvanceAnswer[] | undefined {
  const advance = advanceOf(world, talent_booking_id);
  return (
    advance &&
    proposeRider(world, advance, filename, text ?? "").map(({ id, section_key, field_key, value }) => {
      return { id, section_key, field_key, value };
    })
  );
}

/** What changes in a paper that comes to this status, or that is read. */
export function paperStep(world: World, row: PaperRow, to_status: string, actor_kind = "user"): Partial<PaperRow> {
  const entry: HistoryEntry = {
    id: row.history.length + 1,
    created_at: toIso(world.now()),
    kind: actor_kind === "orin" ? "read" : "change",
    from_status: row.status,
    to_status,
    actor_kind,
  };
  return { status: to_status, history: [...row.history, entry] };
}

/** What a file is called in all its versions. */
const plainName = (filename: string) =>
  filename
    .toLowerCase()
    .replace(/\.\w+$/, "")
    .replaceAll("_", " ")
    .replaceAll(/\b(v\d+|version \d+|revised|final|new|copy)\b|\(\d+\)|[^\p{L}\p{M}\p{N}]/gu, "");

/** The papers that a file replaces: of one kind, and for invoices also of one name. The latest comes last. */
export const earlierOf = (world: World, paper: PaperRow): PaperRow[] =>
  agentPapers(world).all(
    (other) =>
      other.talent_booking_id === paper.talent_booking_id &&
      other.eventId === paper.eventId &&
      other.status !== "dismissed" &&
      Number(other.id) < Number(paper.id) &&
      (other.kind ?? other.suggested_kind) === (paper.kind ?? paper.suggested_kind) &&
      (/contract|rider/.test(other.kind ?? other.suggested_kind ?? "") ||
        plainName(other.filename) === plainName(paper.filename)),
  );

/** What a file has changed since the one that it replaces; nothing for a first one. */
export function revisionOf(world: World, paper: PaperRow): Partial<PaperRow> {
  const earlier = earlierOf(world, paper).at(-1);
  if (!earlier) return {};
  const [before, now] = [termsIn(earlier.text), termsIn(paper.text)];
  const changed = TERMS.filter((term) => !isSame(before[term], now[term]));
  return { revision_no: earlier.revision_no + 1, previous: { filename: earlier.filename, changed } };
}

/** Has Orin read a paper, by the world's clock. */
export function readLater(world: World, paper: PaperRow): void {
  const become = (seconds: number, next: () => Partial<PaperRow>) =>
    world.clock.after(seconds * SECOND, () => amend(world, PAPER, paper, next()));
  become(1, () => ({ facts_state: "reading" }));
  become(4, () => {
    if (paper.text === null) return { facts_state: "failed" };
    const suggested_kind = paperKindOf(paper.filename, paper.text);
    return {
      ...paperStep(world, paper, paper.status, "orin"),
      facts_state: "read",
      suggested_kind,
      ...revisionOf(world, { ...paper, suggested_kind }),
    };
  });
}

type Arrival = Pick<PaperRow, "eventId" | "talent_booking_id" | "filename" | "text" | "digest" | "file_url"> &
  Partial<typeof agentPaperFields>;

export function takePaper(world: World, arrival: Arrival, user?: UserRow): PaperRow {
  const received_at = toIso(world.now());
  const row = enter(world, PAPER, agentPapers, { ...agentPaperFields, received_at, ...arrival }, user);
  readLater(world, row);
  return row;
}

/** The newer version of a document takes its place among the papers too, for what is still to be done with it. */
onDocumentRead((world, { id }, text) => {
  const [older] = documentFilings(world).all((filing) => filing.replaced_by_document_id === Number(id));
  const [was, is] = [older?.document_id, id].map((each) => documents(world).find(each ?? ""));
  const [paper] = agentPapers(world).all((each) => each.file_url === was?.download_url && each.status !== "dismissed");
  if (!paper || !is) return;
  const file = { filename: is.original_filename, file_url: is.download_url!, text, digest: "" };
  const arrival = { ...file, source: "user", received_at: is.created_at };
  amend(world, PAPER, paper, { ...paperStep(world, paper, paper.kind ? "confirmed" : "found"), ...arrival });
  readLater(world, paper);
});
