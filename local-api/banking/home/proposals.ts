/*
 * Keeps a stored row for each thing that the records suggest doing, and lets people accept,
 * dismiss or undo it. Each request first goes through `proposalsOf`, which compares fresh findings
 * with the stored rows, so even a GET can add, reopen or automatically apply proposals. The three
 * decisions share `decision`, which finds the row, checks rights, status and version, and then
 * merges what the decision returns. A change to a stored row raises its version by one, so a
 * client that acts on an older view can be noticed. `leaveBudgets` changes rows from outside these
 * routes.
 */
import type { Context } from "hono";
import { readAttributes } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { table } from "../../table.ts";
import type { World } from "../../world.ts";
import { budgetSectionsAt } from "../../workspace/budget.ts";
import { BANK, bankFor, type Bank } from "../account.ts";
import { batches } from "../batches.ts";
import { beneficiaryName, beneficiaryOf } from "../beneficiaries.ts";
import { readMoney, toMoney } from "../money.ts";
import { paymentSettingsOf } from "../payment-settings.ts";
import { bankPage, bankRefusal, checkVersion } from "../wire.ts";
import { findingsOf, kindOf, type Finding, type Result } from "./proposal-kinds.ts";

interface ProposalRow extends Finding {
  brandId: string;
  version: number;
  /**
   * Rows that are "dismissed" or "undone" are passed over by `proposalsOf`, so neither is
   * refreshed or applied again.
   */
  status: "proposed" | "applied" | "dismissed" | "undone";
  /**
   * What applying returned. Undoing starts from it, so it is cleared only once the undoing has
   * run.
   */
  result?: Result;
  isAutomatic?: boolean;
}

const proposals = table<ProposalRow>();

/** Open proposals follow the records that they come from; decided ones stay as they were decided. */
function proposalsOf({ world, brand, user }: Bank): ProposalRow[] {
  const rows = proposals(world);
  const { automations } = paymentSettingsOf(world, brand.id);
  // A kind that is switched off yields no findings, which also hides its open rows; its decided
  // rows stay visible.
  const findings = findingsOf(world, brand.id).filter(({ kind }) => automations[kind] !== "off");
  for (const finding of findings) {
    // The finding's id ties it to its row, so a finding seen again meets the decision already made
    // on it and isn't proposed a second time.
    const row = rows.find(finding.id) ?? rows.add({ ...finding, brandId: brand.id, version: 1, status: "proposed" });
    const { type, id } = (row.status === "applied" && row.result) || {};
    // What a cancelled batch was to pay is still owed.
    if (type === "payout_batch" && batches(world).find(id)?.cancelled)
      Object.assign(row, { status: "proposed", result: undefined, version: row.version + 1 });
    if (row.status !== "proposed") continue;
    // When a deposit gets listed, 500.00 at version 1 becomes 250.00 at version 2. This also
    // restores the found amount after the undoing of an acceptance that had changed it.
    if (row.money.amount !== finding.money.amount) Object.assign(row, finding, { version: row.version + 1 });
    if (automations[row.kind] !== "auto") continue;
    // Applied in the name of whoever makes this request, as there is nobody else to attribute it
    // to.
    const result = kindOf(row).apply?.(world, { ...row, userId: user.id });
    Object.assign(row, { result, status: "applied", isAutomatic: true, version: row.version + 1 });
  }
  // An open row without a finding is hidden, not deleted. If the finding returns, the row
  // continues with its old version.
  const isCurrent = (row: ProposalRow) => row.status !== "proposed" || findings.some(({ id }) => id === row.id);
  return rows.all((row) => row.brandId === brand.id && isCurrent(row));
}

/**
 * Null when the row isn't applied, its kind has no undoing, or the kind finds that this result
 * can't be undone now.
 */
const undoingOf = (world: World, row: ProposalRow) =>
  (row.status === "applied" && kindOf(row).undoing?.(world, row.result!)) || null;

/** A card payment that turns out to be for another event, or for none, leaves the budget that it was added to. */
export function leaveBudgets(world: World, payment: { id: string; eventId?: string }, userId: string): void {
  // Expects the payment to carry its new event already. If p moves from 101 to 102, the applied
  // row budget_p_101 matches, because its own event differs from the payment's.
  const added = proposals(world).all(
    ({ id, status, eventId }) =>
      id === `budget_${payment.id}_${eventId}` && status === "applied" && eventId !== payment.eventId,
  );
  for (const row of added) {
    // Must run before the row is reset, since `undoingOf` needs the applied status and the result.
    undoingOf(world, row)?.(userId);
    Object.assign(row, { status: "proposed", result: undefined, version: row.version + 1 });
  }
}

function toAnswer(world: World, row: ProposalRow) {
  const event = world.events.find(row.eventId);
  return {
    proposal_id: row.id,
    kind: row.kind,
    status: row.status,
    version: row.version,
    facts: { ...row.facts, amount: toMoney(row.money) },
    working: row.working,
    sources: row.sources,
    result: row.result,
    event: event && { event_id: event.id, name: event.displayName },
    money_moving: !!kindOf(row).movesMoney,
    applied_automatically: !!row.isAutomatic,
    can_undo: !!undoingOf(world, row),
    confidence: row.facts.missing_inputs ? "low" : "high",
  };
}

interface Changes {
  amount?: { amount?: string; currency?: string };
  beneficiary_id?: string;
  section_key?: string;
  message?: string;
}

function withChanges(world: World, row: ProposalRow, changes: Changes) {
  // Nothing is written to the row here, so a failed acceptance leaves it as it was. An amount is
  // read in the row's own currency, and the currency sent along isn't used.
  const { amount, beneficiary_id: id, section_key: key, message } = changes;
  const section = key && budgetSectionsAt(world, row.eventId!).find((each) => each.key === key);
  return {
    money: amount ? readMoney(amount.amount, row.money.currency) : row.money,
    facts: {
      ...row.facts,
      ...(id && { beneficiary_id: id, recipient_name: beneficiaryName(beneficiaryOf(world, row.brandId, id)) }),
      ...(key && { section_key: key, section_label: section && section.label }),
      ...(message && { draft_message: message }),
    },
  };
}

export function addProposals({ app, world }: Api): void {
  app.get(`${BANK}/proposals`, (c) => {
    // A filter that is left out compares the row's field with itself and so lets every row
    // through.
    const { status, event_id: eventId, kind } = c.req.query();
    const found = proposalsOf(bankFor(c)).filter(
      (row) =>
        row.status === (status ?? row.status) &&
        row.kind === (kind ?? row.kind) &&
        (!eventId || row.eventId === eventId),
    );
    return c.json(bankPage(c, found, (row) => toAnswer(world, row)));
  });

  type Decide = (row: ProposalRow, userId: string, changes: Changes) => Partial<ProposalRow>;
  const decision = (from: ProposalRow["status"], decide: Decide) => async (c: Context) => {
    const bank = bankFor(c);
    const sent = await readAttributes<{ expected_version?: number; changes?: Changes }>(c);
    // Looked up after the body has been awaited. From here to the assignment nothing waits, so no
    // other request can slip in between the version check and the change.
    const row = proposalsOf(bank).find(({ id }) => id === c.req.param("proposalId"));
    if (!row) throw bankRefusal(410, "PROPOSAL_GONE", "This suggestion is no longer available");
    // Whether a manager is needed depends on the row's kind, so this second check can only follow
    // the lookup.
    if (kindOf(row).movesMoney || kindOf(row).needsManager) bankFor(c, "manage");
    // A row in the wrong status passes false instead of a version, which puts it through the same
    // check as an outdated one.
    checkVersion(row.status === from && sent.expected_version, toAnswer(world, row));
    Object.assign(row, decide(row, bank.user.id, sent.changes ?? {}), { version: row.version + 1 });
    return c.json({ item: toAnswer(world, row), result: row.result });
  };
  const path = `${BANK}/proposals/:proposalId`;

  app.post(
    `${path}/accept`,
    decision("proposed", (row, userId, changes) => {
      const changed = withChanges(world, row, changes);
      const result = kindOf(row).apply?.(world, { ...row, ...changed, userId });
      // Thrown before `decision` merges anything, so the row stays open with its version
      // unchanged.
      if (!result) throw bankRefusal(422, "NOT_ACTIONABLE", "There is nothing to accept");
      return { ...changed, result, status: "applied" };
    }),
  );
  app.post(
    `${path}/dismiss`,
    decision("proposed", () => ({ status: "dismissed" })),
  );
  app.post(
    `${path}/undo`,
    decision("applied", (row, userId) => {
      // Worked out again at this moment, because what `can_undo` said in an earlier answer may no
      // longer hold.
      const undo = undoingOf(world, row);
      if (!undo) throw bankRefusal(409, "VERSION_CONFLICT", "This can't be undone any more", toAnswer(world, row));
      undo(userId);
      // Orin would do it again at once.
      const isAuto = paymentSettingsOf(world, row.brandId).automations[row.kind] === "auto";
      return { status: isAuto ? "undone" : "proposed", result: undefined };
    }),
  );
}
