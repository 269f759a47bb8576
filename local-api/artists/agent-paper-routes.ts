/*
 * Serves the paperwork of an event: a list with an entry for each act, and the steps that take a
 * paper from found to confirmed and on to applied, or to dismissed. Papers come in by upload here
 * or from the mailbox. Confirming fixes a paper's kind and act, and the later steps insist on a
 * confirmed paper of the fitting kind before they pass its contents to an advance, enter a cost or
 * take a signed copy. Action handlers return the fields to change, while the plain routes write
 * through amend or takePaper themselves.
 */
import type { Context } from "hono";
import { readAttributes, Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { eventFor, may, userFor } from "../rights.ts";
import { showRecord } from "../workspace/changes.ts";
import { addCollection, amend, enter } from "../workspace/collection.ts";
import type { UserRow, World } from "../world.ts";
import { addAgentMail, attachmentOf, knownPaper, readMailbox } from "./agent-mail.ts";
import {
  actOf,
  advanceAnswersOf,
  agentPapers,
  comparisonOf,
  differencesFrom,
  earlierOf,
  isRider,
  offerTerms,
  PAPER,
  PAPER_KINDS,
  paperStep,
  readLater,
  revisionOf,
  sendToAdvance,
  takePaper,
  type PaperRow,
} from "./agent-papers.ts";
import { advances } from "./advances.ts";
import { artists } from "./artists.ts";
import { termsIn, toBooking, type Term } from "./booking-terms.ts";
import { contracts } from "./contracts.ts";
import { costFields, costs } from "./deals.ts";
import { offerTo } from "../venue-operations/offers.ts";
import { isOfferSettled } from "../venue-operations/settlements/settlements.ts";
import { fileIn, keepFile, takeDocument } from "./document-files.ts";
import { hasMailbox } from "./mail/mailboxes.ts";
import { payablesAt, type Payable } from "./payables.ts";

const READERS = "event.finances";

const refusal = (code: string, status: 400 | 404 | 409 = 400) => new Refusal(status, "This can't be done", { code });

/**
 * Each entry is an action's name or false, and the filter leaves the names. A confirmed invoice,
 * for one, gives dismiss and add_invoice. The dismiss action checks this same list, so a change
 * here also changes what the server accepts.
 */
function allowedActions(world: World, { eventId, status, kind }: PaperRow, user: UserRow): string[] {
  if (!may(world, user, "event.edit", eventId)) return [];
  const isConfirmed = status === "confirmed";
  return [
    /^(found|confirmed)$/.test(status) && "dismiss",
    isConfirmed && kind === "contract" && "upload_signed_copy",
    isConfirmed && isRider(kind) && "prepare_changes",
    isConfirmed && kind === "invoice" && "add_invoice",
  ].filter((action) => typeof action === "string");
}

/** In the order of the checklist. */
const CHECKLIST = ["contract", "invoice", "tech_rider", "hospitality_rider"];
/**
 * Ordered from furthest to least far, because checklistOf takes the first state that some paper
 * has: with one contract found and another confirmed, the contract counts as confirmed. Dismissed
 * is left out, so such a paper counts as absent.
 */
const STATES = ["applied", "confirmed", "found"];

/** One file often holds both riders. */
const isOfKind = ({ kind, suggested_kind, text }: PaperRow, wanted: string) =>
  (kind ?? suggested_kind) === wanted ||
  (isRider(wanted) && isRider(kind ?? suggested_kind) && new RegExp(`^${wanted.slice(0, 4)}`, "im").test(text ?? ""));

const signedFee = (world: World, bookingId: number | null) =>
  contracts(world)
    .all(({ talent_booking_id, status }) => talent_booking_id === bookingId && status === "fully_signed")
    .at(-1)?.fee_cents;

/** What no file is needed for any more: a contract signed here, a fee that is paid, an advance that is agreed. */
function settledAt(world: World, eventId: string) {
  const payables = payablesAt(world, eventId);
  const isFee = ({ payable_kind }: Payable) => /^(deposit|balance|fee)$/.test(payable_kind);
  return (bookingId: number | null): string[] => {
    const fee = payables.filter((payable) => isFee(payable) && payable.payable_id === bookingId);
    const isSigned = contracts(world).all(
      (contract) => contract.talent_booking_id === bookingId && contract.status === "fully_signed",
    ).length;
    const [advance] = advances(world).all((each) => each.talent_booking_id === bookingId);
    // The fee needs the length check because every is true for an empty list, which would call the
    // invoice settled for an act with no fee payables. Without an advance, the optional call gives
    // undefined and neither rider is settled.
    return [
      ...(isSigned ? ["contract"] : []),
      ...(fee.length && fee.every(({ state }) => state === "paid") ? ["invoice"] : []),
      ...(advance?.sections.every(({ status }) => status === "confirmed") ? ["tech_rider", "hospitality_rider"] : []),
    ];
  };
}

function checklistOf(papers: PaperRow[], settled: string[]) {
  // What is settled counts only when no paper has a state of its own: an invoice that is merely
  // found shows as found even if the fee is paid.
  const stateOf = (wanted: string) =>
    STATES.find((state) => papers.some((paper) => paper.status === state && isOfKind(paper, wanted))) ??
    (settled.includes(wanted) ? "applied" : "waiting");
  return Object.fromEntries(CHECKLIST.map((kind) => [kind, stateOf(kind)]));
}

export function addAgentPaperRoutes(api: Api): void {
  const { app, world } = api;
  const path = "/api/event/:eventId/paperwork";
  addAgentMail(api);

  // Derived from the row and its booking, not stored on the paper. The suggested kind stands in
  // until one is confirmed, so a contract can be compared before that. The booking's version is
  // what booking-values expects back as expected_version.
  const also = (_: World, row: PaperRow, user: UserRow) => {
    const act = actOf(world, row.talent_booking_id);
    const kind = row.kind ?? row.suggested_kind;
    return {
      allowed_actions: allowedActions(world, row, user),
      has_signed_copy: !!row.signed_copy_url,
      comparison: kind === "contract" ? comparisonOf(world, row) : [],
      advance_answers: advanceAnswersOf(world, row),
      booking: act ? { talent_booking_id: Number(act.id), version: act.version } : null,
      booking_differences: differencesFrom(world, row.talent_booking_id, termsIn(row.text)),
      // What the form of its invoice starts with.
      invoice_terms: kind === "invoice" ? termsIn(row.text) : null,
    };
  };
  const { addAction, rowFor } = addCollection<PaperRow>(api, {
    path: "paperwork/papers",
    kind: PAPER,
    table: agentPapers,
    readers: READERS,
    only: ["read"],
    also,
  });

  app.get(path, (c) => {
    const event = eventFor(c, READERS);
    const user = userFor(c, "signedIn");
    const papers = agentPapers(world).all(({ eventId }) => eventId === event.id);
    const settledFor = settledAt(world, event.id);
    const entryOf = (bookingId: number | null, performer_name: string | null, own: PaperRow[]) => {
      const offer = offerTo(world, bookingId);
      const answers = own.flatMap((paper) => advanceAnswersOf(world, paper));
      const booked = actOf(world, bookingId)?.fee_amount_cents;
      // A booking with the fee that both have signed, or that the settlement came to, is right, whatever the offer says.
      const isRight =
        (offer?.history.at(-1)?.kind === "contracted" && signedFee(world, bookingId) === booked) ||
        (!!offer && isOfferSettled(world, offer));
      return {
        key: `act-${bookingId ?? "none"}`,
        talent_booking_id: bookingId,
        performer_name,
        papers: own.toReversed().map((paper) => showRecord(world, user, paper, PAPER)),
        offer: offer ? { id: Number(offer.id), status: offer.status, reply_suggestion: offer.reply_suggestion } : null,
        advance_answers_waiting: answers.filter(({ status }) => status === "pending").length,
        offer_differences: isRight ? [] : differencesFrom(world, bookingId, offerTerms(world, event.id, bookingId)),
        checklist: checklistOf(own, settledFor(bookingId)),
      };
    };
    const acts = artists(world)
      .all(({ eventId }) => eventId === event.id)
      .map((act) => {
        const id = Number(act.id);
        return entryOf(
          id,
          act.display_name,
          papers.filter((paper) => paper.talent_booking_id === id),
        );
      });
    // A paper whose booking is gone or was never set would match none of the acts above. These
    // papers share one entry, act-none, placed first.
    const lost = papers.filter(({ talent_booking_id }) => !actOf(world, talent_booking_id));
    const all = lost.length ? [entryOf(null, null, lost), ...acts] : acts;
    return c.json({ data: { acts: all, mailbox_connected: hasMailbox(world, event.ownerId), truncated: false } });
  });

  app.post(`${path}/check-inbox`, (c) => {
    const event = eventFor(c, "event.edit");
    const mailbox_connected = hasMailbox(world, event.ownerId);
    // Reading marks the mail as read, so a repeated request that read again would report zeros.
    // That is why it goes through oncePerRequestKey.
    const read = () => (mailbox_connected ? readMailbox(world, event.id) : { files_found: 0, replies_read: 0 });
    const found = oncePerRequestKey(c, world, read);
    return c.json({ data: { mailbox_connected, ...found } });
  });

  const shown = (c: Context, row: PaperRow, status: 200 | 201 = 200) =>
    c.json({ data: showRecord(world, userFor(c, "signedIn"), row, PAPER) }, status);

  app.post(`${path}/papers`, async (c) => {
    const { id: eventId } = eventFor(c, "event.edit");
    const user = userFor(c, "signedIn");
    const { talent_booking_id, kind = null } = await c.req.parseBody<{ talent_booking_id?: string; kind?: string }>();
    const act = actOf(world, Number(talent_booking_id));
    if (act?.eventId !== eventId) throw refusal("choose_act");
    const { file, text, digest } = await attachmentOf(await fileIn(c));
    // Has no await, so no other request can slip in between the lookup of the digest and the new
    // paper.
    const add = () => {
      const known = knownPaper(world, eventId, digest);
      if (known)
        throw new Refusal(409, "This file is already here", {
          code: "already_added",
          data: showRecord(world, user, known, PAPER),
        });
      const { download_url } = takeDocument(world, { eventId, file, text, artistId: Number(act.id) }, user);
      const own = { eventId, talent_booking_id: Number(act.id), filename: file.name, text: text ?? null, digest };
      // Someone who names the kind has in effect confirmed the paper. Without a kind no status is
      // passed, and takePaper settles it.
      return takePaper(world, { ...own, kind, ...(kind && { status: "confirmed" }), file_url: download_url! }, user);
    };
    return shown(c, oncePerRequestKey(c, world, add, { name: file.name, size: file.size }), 201);
  });

  addAction("confirm", (row, { sent }) => {
    if (!PAPER_KINDS.includes(String(sent.kind))) throw refusal("choose_kind");
    const talent_booking_id = Number(sent.talent_booking_id ?? row.talent_booking_id) || null;
    if (!talent_booking_id) throw refusal("choose_act");
    const decided = { ...paperStep(world, row, "confirmed"), kind: String(sent.kind), talent_booking_id };
    // Under the same act the revision number and the previous paper stay. Under another they go
    // back to 1 and null first, and whatever revisionOf returns for the new act is laid over that.
    if (talent_booking_id === row.talent_booking_id) return decided;
    // Another act's file is no earlier version of it.
    return { ...decided, revision_no: 1, previous: null, ...revisionOf(world, { ...row, ...decided }) };
  });
  addAction("dismiss", (row, { user }) => {
    if (!allowedActions(world, row, user).includes("dismiss")) throw refusal("invalid");
    return paperStep(world, row, "dismissed");
  });
  addAction("read-again", (row) => {
    readLater(world, row);
    // Holds send-to-advance back, which refuses a paper until its facts are read.
    return { facts_state: "waiting" };
  });

  const checkReady = (row: PaperRow, isMeant: boolean, code: string) => {
    if (row.status !== "confirmed" || !isMeant) throw refusal(code);
  };
  addAction("send-to-advance", (row) => {
    checkReady(row, isRider(row.kind), "not_a_rider");
    if (row.facts_state !== "read") throw refusal("not_read_yet");
    // Done before the step to applied, so a booking without an advance leaves the paper confirmed.
    const answers = sendToAdvance(world, row);
    if (!answers) throw refusal("no_advance");
    return { ...paperStep(world, row, "applied"), answers };
  });

  addAction("invoice", (row, { sent, user }) => {
    checkReady(row, row.kind === "invoice", "not_an_invoice");
    const { part, amount_cents, currency, due_date, number, issuer } = sent as Record<string, string | undefined>;
    const act = actOf(world, row.talent_booking_id);
    if (!act) throw refusal("choose_act");
    // A booking split into parts is invoiced by part. With a deposit of 32,500 and a balance of
    // 32,500 the sum is above zero, so fee is refused as a part.
    const hasParts = act.deposit_amount_cents + act.balance_amount_cents > 0;
    const parts = ["deposit", "balance", ...(hasParts ? [] : ["fee"]), "per_diem", "backline", "other"];
    if (!parts.includes(part ?? "")) throw refusal("choose_part");
    if (!/^[A-Z]{3}$/.test(currency ?? "")) throw refusal("choose_currency");
    // Written as a negation because a missing or unreadable amount becomes NaN, which is not above
    // 0 and is refused; a test for <= 0 would let it pass.
    if (!(Number(amount_cents) > 0)) throw refusal("invalid_amount");
    const payee = issuer ?? "";
    const invoice = {
      amount_cents: Number(amount_cents),
      currency: currency!,
      due_date: due_date ?? null,
      invoice_number: number ?? "",
    };
    const standing = costs(world).all(
      (each) => each.talent_booking_id === Number(act.id) && each.what === part && !each.void_reason,
    );
    const isOfFee = /^(deposit|balance|fee)$/.test(part!);
    // Costs entered from earlier versions of this paper, found through the cost_id that the end of
    // this action stores.
    const replaced = earlierOf(world, row).map(({ cost_id }) => cost_id);
    // What was paid of the invoice that this one corrects goes on counting.
    let cost = standing.findLast((each) => !isOfFee && each.payee === payee && replaced.includes(Number(each.id)));
    // Parts of the fee never take this branch, and a cost is corrected only when its payee is the
    // same and an earlier version of this paper made it. Amending keeps the cost's id, to which
    // payments refer: 60,000 paid on 60,000 leaves 5,000 owed once the invoice says 65,000.
    if (cost) amend(world, "booking_cost", cost, invoice, user);
    else {
      // A newer invoice for the same part of the fee takes the earlier one's place.
      for (const each of isOfFee ? standing : [])
        amend(world, "booking_cost", each, { void_reason: "Replaced by a newer invoice" }, user);
      const about = { eventId: row.eventId, talent_booking_id: Number(act.id), what: part!, payee };
      const { fee_amount_cents: fee, fee_currency } = act;
      // True for an invoice of 65,000 GBP against a fee of 65,000 GBP, false for 60,000 or for
      // euros, as sums in different currencies can't be compared. A booking without a currency
      // counts as GBP.
      const is_whole_fee = isOfFee && fee > 0 && currency === (fee_currency ?? "GBP") && invoice.amount_cents >= fee;
      cost = enter(world, "booking_cost", costs, { ...costFields, ...about, ...invoice, is_whole_fee }, user);
    }
    return { ...paperStep(world, row, "applied"), cost_id: Number(cost.id) };
  });

  app.post(`${path}/papers/:id/signed-copy`, async (c) => {
    const row = await rowFor(c, "event.edit");
    const { expected_version } = await c.req.parseBody<{ expected_version?: string }>();
    const { file, digest } = await attachmentOf(await fileIn(c));
    const sign = () => {
      // Compared here, after the upload has been awaited, so that a change made to the row in the
      // meantime is noticed.
      if (Number(expected_version) !== row.version)
        throw new Refusal(409, "Somebody else has changed this", {
          data: showRecord(world, userFor(c, "signedIn"), row, PAPER),
        });
      checkReady(row, row.kind === "contract", "not_a_contract");
      if (digest === row.digest) throw refusal("same_file");
      // The file is kept only once the checks above have passed. file_url stays as it was, so both
      // files can be fetched.
      const changes = { ...paperStep(world, row, "applied"), signed_copy_url: keepFile(world, file) };
      amend(world, PAPER, row, changes, userFor(c, "signedIn"));
      return row;
    };
    return shown(c, oncePerRequestKey(c, world, sign, { name: file.name, size: file.size }));
  });

  app.get(`${path}/papers/:id/file`, async (c) => {
    const row = await rowFor(c);
    const url = c.req.query("which") === "signed_copy" ? row.signed_copy_url : row.file_url;
    if (!url) throw refusal("not_found", 404);
    return c.json({ data: { url } });
  });

  app.post(`${path}/booking-values`, async (c) => {
    const { id: eventId } = eventFor(c, "event.edit");
    const sent = await readAttributes<{
      talent_booking_id: number;
      source: string;
      paper_id?: number;
      fields?: Term[];
      expected_version: number;
    }>(c);
    const act = actOf(world, sent.talent_booking_id);
    if (act?.eventId !== eventId) throw refusal("not_found", 404);
    if (act.version !== sent.expected_version) throw new Refusal(409, "Somebody else has changed this");
    const paper = agentPapers(world).find(sent.paper_id);
    // Also stops a paper that doesn't exist, since undefined differs from the act's id; paper! in
    // the next line relies on this.
    if (sent.source === "paper" && paper?.talent_booking_id !== Number(act.id)) throw refusal("not_this_act");
    const terms = sent.source === "paper" ? termsIn(paper!.text) : offerTerms(world, eventId, Number(act.id));
    if (!terms) throw refusal("no_accepted_offer");
    // Fields that the terms have no value for are dropped silently. If nothing is left to write,
    // the request is refused further down and the booking stays untouched.
    const chosen = (sent.fields ?? []).filter((field) => terms[field]);
    const values = toBooking(Object.fromEntries(chosen.map((field) => [field, terms[field]])), act);
    if (!Object.keys(values).length) throw refusal("nothing_to_use");
    amend(world, "talent_booking", act, values, userFor(c, "signedIn"));
    return c.json({ data: showRecord(world, userFor(c, "signedIn"), act, "talent_booking") });
  });
}
