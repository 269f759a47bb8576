/*
 * Checks the pure rules behind the banking home without rendering anything: task deadlines,
 * amounts, payout steps, proposals, automation modes and the order of balances. Inputs are mostly
 * parsed from the field names that the bank sends, so the record definitions are exercised along
 * with the rules. Time is passed in as a fixed `NOW`, which keeps the deadline cases exact.
 */
import type { TFunction } from "i18next";
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { BankingEvent } from "../events/banking-event";
import { Balance } from "../money/wallet";
import { actionTaskSlaState, formatDecimalAmount } from "./action-centre/task";
import { payoutTimelineSteps, shownPayoutState } from "./events/event-money";
import { inOrderOfSize } from "./overview/balance-order";
import { BankingProposal } from "./proposals/proposal";
import {
  automationRows,
  buildChanges,
  canUndoProposal,
  proposalChangeDefaults,
  proposalView,
} from "./proposals/proposal-rules";

/**
 * Returns the key itself, so expectations name text keys and don't depend on any wording.
 */
const t = ((key: string) => key) as TFunction;
const NOW = Date.parse("2027-03-01T12:00:00Z");
const after = (seconds: number) => new Date(NOW + seconds * 1000).toISOString();
/**
 * Gives just the fields that a case is about and leaves the rest to what `parse` makes of missing
 * ones.
 */
const proposalOf = (fields: object) => parse(BankingProposal, { proposal_id: "1", ...fields });

// The cases sit on the boundaries: with 60 seconds left a task is urgent, with 61 it isn't. A
// deadline of exactly now is overdue for an open task, yet a task resolved at that very moment is
// on time. An unreadable date counts as no deadline.
test.each([
  ["open", after(60), "", "urgent"],
  ["open", after(61), "", "on_track"],
  ["open", after(0), "", "overdue"],
  ["open", "soon", "", "no_deadline"],
  ["resolved", after(0), after(0), "resolved_on_time"],
  ["resolved", after(0), after(1), "resolved_late"],
  ["resolved", after(0), "", "resolved"],
])("a task that is %s, due %s and resolved %s is %s", (status, dueAt, resolvedAt, state) => {
  expect(actionTaskSlaState({ status, dueAt, resolvedAt, slaSeconds: 240 }, NOW)).toBe(state);
});

test("the queue's amounts keep their digits, and what is no amount stays as it is", () => {
  // The zero at the end and all the digits survive; just the separators follow the locale.
  expect(formatDecimalAmount("-1234567.50", "EUR", "de")).toBe("EUR -1.234.567,50");
  expect(formatDecimalAmount("12 EUR", "EUR", "de")).toBe("EUR 12 EUR");
});

test.each([
  ["direct", "direct ends"],
  ["not_applicable", "ends none"],
  ["paid_in_advance", "advance ends window pending"],
  ["paid", "ends window paid"],
  ["on_hold", "ends window hold"],
  ["something_new", "ends window pending"],
])("a payout that is %s has the steps %s", (state, steps) => {
  // The payout has nothing but a state, so `paid_in_advance` must yield its first step without an
  // amount.
  const event = parse(BankingEvent, { event_id: "1", payout: { state } });
  expect(payoutTimelineSteps(event, t).map(({ key }) => key)).toEqual(steps.split(" "));
});

// `NOW` is noon UTC on 1 March: a last day of 28 February ended twelve hours earlier, while 1
// March is still running. An empty day sets no limit, and a payout on hold keeps its state.
test.each([
  ["expected", "2027-02-28", "late"],
  ["expected", "2027-03-01", "expected"],
  ["expected", "", "expected"],
  ["on_hold", "2027-02-28", "on_hold"],
])("a payout that is %s until %s shows as %s", (state, expected_to, shown) => {
  expect(shownPayoutState(parse(BankingEvent, { event_id: "1", payout: { state, expected_to } }).payout, NOW)).toBe(
    shown,
  );
});

// An explicit `can_undo` outweighs the other fields. Where it is missing, the kind decides between
// the two proposals that were applied automatically.
test.each([
  [{ can_undo: false, applied_automatically: true, kind: "card_spend" }, false],
  [{ applied_automatically: true, kind: "card_spend" }, true],
  [{ applied_automatically: true, kind: "payout_batch" }, false],
  [{ can_undo: true, status: "proposed" }, false],
])("undoing %o is possible: %s", (fields, expected) => {
  expect(canUndoProposal(proposalOf({ status: "applied", ...fields }))).toBe(expected);
});

test("an unknown kind offers nothing, and only safe addresses become links", () => {
  // A script address and one that begins with two slashes lose their link, since the second would
  // lead to another host. A path within the app keeps it.
  const sources = ["javascript:alert(1)", "//elsewhere.example", "/event/1"].map((link) => ({ link }));
  const view = proposalView(proposalOf({ kind: "new_kind", sources, facts: { missing_inputs: ["other"] } }), t);
  expect(view).toMatchObject({ title: "kinds.unknown.title", acceptLabel: null, unsureDetail: null });
  expect(view.sources.map(({ href }) => href)).toEqual([null, null, "/event/1"]);
});

test("only real changes are sent", () => {
  const proposal = proposalOf({ facts: { amount: { amount: "840.00", currency: "GBP" }, draft_message: "Hello" } });
  const values = proposalChangeDefaults(proposal);
  // "840" equals the proposed "840.00", and the spaces around the message don't count, so nothing
  // is left to send. A changed amount goes out with two decimals and the proposal's currency.
  expect(buildChanges(proposal, { ...values, amount: "840", message: " Hello " })).toEqual({});
  expect(buildChanges(proposal, { ...values, amount: "800" })).toEqual({
    amount: { amount: "800.00", currency: "GBP" },
  });
});

test("a mode that the kind doesn't allow shows as a suggestion", () => {
  // `payout_batch` is set to `auto` but comes back as a suggestion, as does the mode `always` on
  // `low_balance`. `deposit_link` gets no row at all.
  const rows = automationRows({
    payout_batch: "auto",
    card_spend: "auto",
    low_balance: "always",
    deposit_link: "always",
  });
  expect(rows.filter(({ mode }) => mode !== "suggest").map(({ kind }) => kind)).toEqual(["card_spend"]);
  expect(rows.map(({ kind }) => kind)).not.toContain("deposit_link");
});

// The estimates are compared as numbers: as text, "5.00" would stand before "10". A currency
// without an estimate goes last and is reported, but if none has one, the order received stays and
// nothing is reported.
test.each([
  [{ GBP: "5.00", BDT: null, USD: "90.00", JPY: "10" }, "USD JPY GBP BDT", "BDT"],
  [{ GBP: null, USD: null }, "GBP USD", ""],
])("balances estimated at %o stand in the order %s", (estimates, order, uncompared) => {
  const sent = Object.entries(estimates).map(([currency, estimated_amount]) => ({ currency, estimated_amount }));
  const ordered = inOrderOfSize(sent.map((each) => parse(Balance, each)));
  expect(ordered.balances.map(({ currency }) => currency).join(" ")).toBe(order);
  expect(ordered.uncompared.join(" ")).toBe(uncompared);
});
