/*
 * Takes a request for approval from the asking to its outcome. `askForApproval` copies the steps
 * of the matching rule into a row and writes to the first approvers. `decideApproval` then either
 * moves the row to its next step or settles it and runs what `onApprovalSettled` has registered
 * for that kind of subject. Who may decide is checked in `decideAs`, and whether the request can
 * still be decided in `decideApproval`, so a new caller of the latter must check the person
 * itself.
 */
import { readAttributes, Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { DAY, HOUR } from "../clock.ts";
import { hasEnded } from "../events/event-day.ts";
import { nameOf } from "../names.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { eventFor, may, userFor } from "../rights.ts";
import { toIso } from "../times.ts";
import type { UserRow, World } from "../world.ts";
import { seedApprovals } from "./approval-seed.ts";
import { ruleFor, type ApprovalStep, type PassFacts, type Person } from "./approval-rules.ts";
import { isOnTeam, writeToApprovers } from "./approver-links.ts";
import { showRecord } from "./changes.ts";
import { addTile } from "./tiles.ts";
import { addCollection, amend, enter, noNumber, noText, workspaceTable, type WorkspaceRow } from "./collection.ts";

interface ApprovalDecision {
  /**
   * The step that was decided, counted from 1 like the row's own.
   */
  step: number;
  decision: "approve" | "decline";
  by: Person;
  /** Those in whose place it was made. */
  instead_of?: string[];
  /**
   * Null is possible just for an approval by somebody who was asked. A decision to decline, or one
   * made in another's place, needs a reason.
   */
  reason: string | null;
  at: string;
}

export const approvalFields = {
  /** "pending", "approved", "declined" or "withdrawn". */
  status: "pending",
  subject_kind: "pass",
  /** The record that waits, such as a pass. */
  subject_id: noNumber,
  subject: { name: "", detail: noText },
  /** What helps to decide, such as how many passes a group has left. */
  facts: [] as { key: string; tone: string; count?: number }[],
  needed_by: noText,
  requested_by: noText,
  /** From 1. */
  step: 1,
  steps: [] as ApprovalStep[],
  requested_at: "",
  step_started_at: noText,
  decisions: [] as ApprovalDecision[],
};

export type ApprovalRow = WorkspaceRow & typeof approvalFields;

export const approvals = workspaceTable(approvalFields, seedApprovals);

/**
 * Steps count from 1 and the array from 0. `steps[step]` is therefore the next step, which
 * `decideApproval` makes use of.
 */
const currentStep = ({ steps, step }: ApprovalRow) => steps[step - 1];

/**
 * Those of a later step don't count until it is reached, and somebody who has left the team no
 * longer counts at all.
 */
export const waitsFor = (world: World, row: ApprovalRow, customerId: string): boolean =>
  row.status === "pending" &&
  !!currentStep(row)?.approvers.some(({ customer_id: id }) => String(id) === customerId) &&
  isOnTeam(world, row.eventId, customerId);

/**
 * A near deadline goes before a long wait when both apply, and an event that has ended makes
 * nothing urgent.
 */
function urgencyOf(world: World, { eventId, needed_by, step_started_at, requested_at }: ApprovalRow): string | null {
  const now = world.now().getTime();
  if (hasEnded(world, world.events.find(eventId)!)) return null;
  // A deadline 30 hours away is soon, as is one already past, since the difference is then
  // negative.
  if (needed_by && Date.parse(needed_by) - now < 2 * DAY) return "deadline_soon";
  // The wait counts from the start of the current step, so each approval begins it anew. Exactly
  // 72 hours isn't long yet.
  return now - Date.parse(step_started_at ?? requested_at) > 72 * HOUR ? "waiting_long" : null;
}

/** A request as its approvers see it. */
export function showApproval(world: World, row: ApprovalRow) {
  const { id, version, status, subject_kind, subject, facts, step, steps, step_started_at, requested_at } = row;
  // A request that is settled or withdrawn is never urgent.
  const reason = status === "pending" ? urgencyOf(world, row) : null;
  return {
    id: Number(id),
    version,
    status,
    subject_kind,
    subject,
    facts,
    urgent: !!reason,
    urgent_reason: reason,
    step,
    steps: steps.length,
    step_label: currentStep(row)?.label ?? null,
    step_started_at,
    requested_at,
  };
}

/** What hangs on the requests about one kind of thing, such as the issue of a pass. */
type OnSettled = (world: World, row: ApprovalRow) => void;
/**
 * One callback for each kind of subject: registering a second for the same kind replaces the
 * first. The map belongs to the module and not to a world, so the callback is handed the world.
 */
const settled = new Map<string, OnSettled>();

/** Has an area hear how the requests about its records end. */
export const onApprovalSettled = (subjectKind: string, run: OnSettled): void => void settled.set(subjectKind, run);

/** What an outside team reads of how its request ended: not why somebody has decided in a colleague's place. */
export function reasonForTeam({ decisions }: ApprovalRow): string | null {
  const last = decisions.at(-1);
  return last && !last.instead_of ? last.reason : null;
}

/**
 * `about` serves to find the rule and isn't stored. `subject_id` may come as a string and is
 * stored as a number.
 */
type ApprovalWish = Pick<ApprovalRow, "subject_kind" | "subject" | "requested_by"> &
  Partial<Pick<ApprovalRow, "facts" | "needed_by">> & { subject_id: number | string; about: PassFacts };

/**
 * Asks those whom the event's first matching rule names, in place of what was asked about the record before. Without
 * such a rule there is nothing to wait for, and no request.
 */
export function askForApproval(world: World, eventId: string, wish: ApprovalWish): ApprovalRow | undefined {
  const { about, subject_id, ...request } = wish;
  // Comes before the rule is looked up, so that the older request ends even if no rule matches the
  // record now.
  withdrawApproval(world, eventId, wish);
  const steps = ruleFor(world, eventId, about)?.steps;
  if (!steps) return undefined;
  const now = toIso(world.now());
  // The clones keep the row from sharing lists with the defaults or the rule. A rule that is
  // edited later leaves the steps of requests under way as they were.
  const row = enter(world, "approval", approvals, {
    ...structuredClone(approvalFields),
    ...request,
    subject_id: Number(subject_id),
    steps: structuredClone(steps),
    requested_at: now,
    step_started_at: now,
    eventId,
  });
  // Relies on a rule having at least one step, which the check on saving rules sees to.
  writeToApprovers(world, row, steps[0]!.approvers);
  return row;
}

type Subject = Pick<ApprovalWish, "subject_kind" | "subject_id">;

/**
 * A record can have several requests over time. The last in the table is the one that counts, and
 * the id is made a number to match what is stored.
 */
const lastApproval = (world: World, eventId: string, { subject_kind: kind, subject_id: id }: Subject) =>
  approvals(world)
    .all((row) => row.eventId === eventId && row.subject_kind === kind && row.subject_id === Number(id))
    .at(-1);

/** For a record that needs no decision any more. */
export function withdrawApproval(world: World, eventId: string, subject: Subject): void {
  const row = lastApproval(world, eventId, subject);
  // A request that was decided keeps its outcome. The callback for settled requests isn't run for
  // a withdrawal.
  if (row?.status === "pending") amend(world, "approval", row, { status: "withdrawn" });
}

/** For a record that reads otherwise by now. Nobody agrees to it as they have read it before. */
export function retellApproval(world: World, eventId: string, subject: Subject, detail: string): void {
  const row = lastApproval(world, eventId, subject);
  // Without a difference in the detail the row isn't amended, and a request that has ended keeps
  // the wording it was decided on.
  if (row?.status === "pending" && row.subject.detail !== detail)
    amend(world, "approval", row, { subject: { ...row.subject, detail } });
}

/** The last request about a record, as the record itself shows it to a user. */
export function approvalOf(world: World, eventId: string, subject: Subject, user: UserRow) {
  const row = lastApproval(world, eventId, subject);
  // To the record, a withdrawn request is as good as none, while approved and declined ones still
  // show.
  if (!row || row.status === "withdrawn") return null;
  const { id, version, step, status } = row;
  return { approval_id: Number(id), version, step, status, ...standing(world, row, user) };
}

const isEditor = (world: World, user: UserRow, { eventId }: ApprovalRow) => may(world, user, "event.edit", eventId);

/** Whose word a request waits for, and whether this user may give it. */
function standing(world: World, row: ApprovalRow, user: UserRow) {
  // The two permissions exclude each other: who is asked decides, and an editor who isn't asked
  // may override. Once the request is no longer pending both are false and nobody is waited for.
  const isPending = row.status === "pending";
  const isAsked = waitsFor(world, row, user.id);
  return {
    can_decide: isAsked,
    can_override: isPending && !isAsked && isEditor(world, user, row),
    waiting_for: isPending ? (currentStep(row)?.approvers.map(({ name }) => name) ?? []) : [],
  };
}

export interface SentDecision {
  decision?: string;
  reason?: string | null;
  version?: number;
  step?: number;
}

/** One approver's word: the first to decline ends the request, and the last step's approval settles it. */
export function decideApproval(
  world: World,
  row: ApprovalRow,
  by: Person,
  sent: SentDecision,
  isInstead = false,
): void {
  // A version or step that isn't sent counts as the current one, so the check for changes made
  // meanwhile works just for callers who send them.
  const { decision, version = row.version, step = row.step } = sent;
  // A reason of nothing but spaces counts as none.
  const reason = sent.reason?.trim() || null;
  // Checked before the version, so that a late decision hears that the matter is decided and not
  // that the request has changed.
  if (row.status !== "pending") throw new Refusal(409, "This was already decided", { code: "already_decided" });
  // The answer carries the request as it stands now, for the approver to look at again.
  if (version !== row.version || step !== row.step)
    throw new Refusal(409, "Somebody else has changed this request", { data: showApproval(world, row) });
  if (decision !== "approve" && decision !== "decline") throw new Refusal(422, "Approve or decline");
  if (!reason && (isInstead || decision === "decline"))
    throw new Refusal(422, "Enter a reason", { code: "reason_required" });

  const at = toIso(world.now());
  // At step 1 of 2 this is `steps[1]`, the second step. At step 2 of 2 it is undefined, which
  // settles the request, and so does declining at any step.
  const next = decision === "approve" ? row.steps[row.step] : undefined;
  // Has to be read before the row is amended, while the current step is still the one being
  // decided.
  const instead = isInstead && { instead_of: currentStep(row)?.approvers.map(({ name }) => name) };
  const changes = {
    decisions: [...row.decisions, { step: row.step, decision, by, ...instead, reason, at }],
    ...(next
      ? { step: row.step + 1, step_started_at: at }
      : { status: decision === "approve" ? "approved" : "declined" }),
  };
  amend(world, "approval", row, changes, world.users.find(by.customer_id));
  // Follows the amendment, so that approvers and callbacks get the row with its new step or
  // status.
  if (next) writeToApprovers(world, row, next.approvers);
  else settled.get(row.subject_kind)?.(world, row);
}

export function addApprovalRoutes(api: Api): void {
  const { app, world } = api;
  const path = "/api/event/:eventId/approvals";

  function decideAs(user: UserRow, row: ApprovalRow | undefined, eventId: string, sent: SentDecision): ApprovalRow {
    // A request of another event is answered like one that doesn't exist.
    if (row?.eventId !== eventId) throw new Refusal(404, "This request doesn't exist any more");
    const isAsked = waitsFor(world, row, user.id);
    // `waitsFor` is false for a settled request too. A former approver who is no editor is
    // therefore refused here with 403, while an editor goes on and gets "already decided".
    if (!isAsked && !isEditor(world, user, row)) throw new Refusal(403, "This waits for somebody else");
    // An editor who wasn't asked decides in the approvers' place, which makes a reason compulsory.
    decideApproval(world, row, { customer_id: Number(user.id), name: nameOf(user) }, sent, !isAsked);
    return row;
  }

  app.get(`${path}/summary`, (c) => {
    const event = eventFor(c, "event.workspace");
    const { id } = userFor(c, "signedIn");
    const waiting = approvals(world).all(
      (row) => row.eventId === event.id && waitsFor(world, row, id) && !hasEnded(world, event),
    );
    // The deadline is blanked because it would otherwise hide a long wait. What `urgencyOf` can
    // still return is then "waiting_long" or null.
    const isLong = (row: ApprovalRow) => urgencyOf(world, { ...row, needed_by: null }) !== null;
    return c.json({ data: { waiting_for_you: waiting.length, waiting_long_for_you: waiting.filter(isLong).length } });
  });

  app.post(`${path}/:id/decision`, async (c) => {
    const { id: eventId } = eventFor(c, "event.workspace");
    const user = userFor(c, "signedIn");
    const sent = await readAttributes<SentDecision>(c);
    // Wrapped in a function so that `oncePerRequestKey` determines whether it runs.
    const decide = () => decideAs(user, approvals(world).find(c.req.param("id")), eventId, sent);
    return c.json({ data: showRecord(world, user, oncePerRequestKey(c, world, decide, sent), "approval") });
  });

  // One that can't be decided doesn't keep back the others.
  app.post(`${path}/decisions`, async (c) => {
    const { id: eventId } = eventFor(c, "event.workspace");
    const user = userFor(c, "signedIn");
    const sent = await readAttributes<SentDecision & { approvals: (SentDecision & { id: number })[] }>(c);
    function decide({ id, version, step }: SentDecision & { id: number }) {
      try {
        // The decision and the reason are shared by the whole batch, while version and step are
        // those of each request.
        decideAs(user, approvals(world).find(id), eventId, { ...sent, version, step });
        return { id, error: null };
      } catch (refusal) {
        // Refusals become results, but other errors end the whole batch.
        if (!(refusal instanceof Refusal)) throw refusal;
        // A refusal with its own code keeps it, such as "already_decided". A 409 without one is a
        // version conflict, and the rest, such as 403 or 404, reads "not_decided".
        return { id, error: refusal.more.code ?? (refusal.status === 409 ? "version_conflict" : "not_decided") };
      }
    }
    // One key covers the whole batch, with the errors of single requests among the results.
    const results = oncePerRequestKey(c, world, () => (sent.approvals ?? []).map(decide), sent);
    return c.json({ data: { results } });
  });

  addTile("approvals", (_, id) => {
    // Withdrawn requests count as done, like those approved or declined.
    const ofEvent = approvals(world).all(({ eventId }) => eventId === id);
    return { total: ofEvent.length, done: ofEvent.filter(({ status }) => status !== "pending").length };
  });

  addCollection(api, {
    path: "approvals",
    kind: "approval",
    table: approvals,
    only: ["list", "read"],
    // `steps` from `showApproval` is just a number, so `plan` adds who is asked at each step, by
    // name and without ids.
    also: (_, row, user) => ({
      ...showApproval(world, row),
      ...standing(world, row, user),
      plan: row.steps.map(({ label, approvers }) => ({ label, names: approvers.map(({ name }) => name) })),
    }),
    // Wider than `waitsFor`: approvers of every step may read the request, before their turn and
    // after it.
    mayRead: (user, row) =>
      isEditor(world, user, row) ||
      row.steps.some(({ approvers }) => approvers.some(({ customer_id: id }) => String(id) === user.id)),
  });
}
