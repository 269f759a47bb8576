// Handing out passes and meals. An action comes by itself, or with others that have waited for a connection.
import { readAttributes, Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { eventDayAt } from "../artists/programme.ts";
import { foodNeedsOf, recordFoodNeeds, type SaidNeeds } from "../people/food-needs.ts";
import { searchIn } from "../paging.ts";
import { recordInduction } from "../people/inductions-done.ts";
import { passes } from "../people/passes.ts";
import { onceFor } from "../request-keys.ts";
import { mealsGiven } from "../site/meals-given.ts";
import { toIso } from "../times.ts";
import { amend } from "../workspace/collection.ts";
import type { World } from "../world.ts";
import { addDeskRoute, type Desk } from "./desks.ts";
import { handOvers } from "./hand-overs.ts";
import {
  blockersOf,
  dietaryOf,
  handOversOf,
  hasCode,
  holderOf,
  mealsLeftOn,
  mealsOn,
  passFor,
  showPassCard,
  type PassRow,
} from "./pass-card.ts";

/**
 * Hands out passes and meals, takes both back, and notes inductions and food needs. Single
 * actions, waiting ones and group hand-overs all meet in carryOut, which finds the pass, settles
 * the time and runs the handler from ACTIONS once per request key. Handlers say no by throwing a
 * Refusal, and each route turns that into what its caller needs: an error with the present card, a
 * refused entry among the results, or a skipped pass. Undoing a hand-over has its own route, open
 * to hand_out desks alone.
 */
interface Action {
  request_key: string;
  action: string;
  pass_id?: string;
  code?: string;
  /** Only of what has waited. */
  at?: string;
  /**
   * The pass version the desk last saw. Without it, handOver doesn't compare versions.
   */
  expected_version?: number;
  collected_by_name?: string;
  override_reason?: string;
  reason?: string;
}

const refuse = (code: string, status: 403 | 409 | 422 = 422) => new Refusal(status, "The desk can't do this", { code });

/**
 * Checks run from what no supervisor can overrule to what one can, and nothing is written until
 * all have passed.
 */
function handOver(world: World, desk: Desk, pass: PassRow, sent: Action, at: string): void {
  // Stops an old hand-over from bringing back one that was undone later: one made at 10:00 and
  // sent at 10:10 is refused if an undo was recorded at 10:05. The times are compared as text, so
  // sent.at has to be in the form toIso writes.
  const isUndoneSince = handOversOf(world, pass).some(({ undone }) => sent.at && undone && undone.at > sent.at);
  if (isUndoneSince) throw refuse("changed_since_offline", 409);
  if (pass.handed_over_at) throw refuse("already_handed_over", 409);
  // What has waited is handed out already, whatever else has changed in the record since.
  if (!sent.at && sent.expected_version && sent.expected_version !== pass.version)
    throw refuse("version_conflict", 409);
  const blockers = blockersOf(world, pass).map(({ code }) => code);
  // These two can't be overridden. What is left, a missing induction or photo, lets a supervisor
  // go on with a reason.
  const stop = blockers.find((code) => /^(awaiting_approval|not_issued)$/.test(code));
  if (stop) throw refuse(stop);
  if (blockers.length && !desk.canOverride) throw refuse("override_not_allowed", 403);
  if (blockers.length && !sent.override_reason?.trim()) throw refuse("override_reason_required");
  const { collected_by_name: collectedBy = null, override_reason: overrideReason = null } = sent;
  // The record keeps who collected and why it was allowed, while handed_over_at on the pass is
  // what later checks read. Both have to be written together.
  handOvers(world).create({ passId: pass.id, at, by: desk.who.name, collectedBy, overrideReason });
  amend(world, "pass", pass, { handed_over_at: at }, desk.who.user);
}

/**
 * Clears handed_over_at so that the pass can be handed out again, but keeps the record with a
 * mark, which handOver needs to recognise actions older than the undo.
 */
function undoHandOver(world: World, desk: Desk, pass: PassRow, reason: string | undefined): void {
  if (!pass.handed_over_at) throw refuse("not_handed_over", 409);
  if (!reason?.trim()) throw refuse("reason_required");
  const last = handOversOf(world, pass).at(-1);
  // A pass can be marked as handed over without a record of it, and then only its date is cleared.
  if (last) last.undone = { at: toIso(world.now()), by: desk.who.name, reason };
  amend(world, "pass", pass, { handed_over_at: null }, desk.who.user);
}

function giveMeal(world: World, desk: Desk, pass: PassRow, sent: Action, at: string): void {
  if (pass.status !== "issued") throw refuse("not_issued");
  const { override_reason: overrideReason = null } = sent;
  // The day follows the time of giving, not of arrival, so a meal that waited overnight counts
  // against the day it was eaten.
  const day = eventDayAt(world, desk.event, Date.parse(at));
  // With two meals a day and two given, left is 0 and a third needs both a reason and a
  // supervisor. Where the act has no limit, left stays at 1 on the pass's days.
  const isBeyond = !mealsLeftOn(world, pass, day).left;
  if (isBeyond && !overrideReason) throw refuse("no_meals_left", 409);
  if (isBeyond && !desk.canOverride) throw refuse("override_not_allowed", 403);
  mealsGiven(world).create({ passId: pass.id, day, at, by: desk.who.name, overrideReason });
}

function undoMeal(world: World, desk: Desk, pass: PassRow, { reason }: Action, at: string): void {
  // mealsOn leaves out meals already taken back, so a second undo reaches the one before. The day
  // comes from at, so an undo touches meals of its own day only.
  const meal = mealsOn(world, pass, eventDayAt(world, desk.event, Date.parse(at))).at(-1);
  if (!meal) throw refuse("nothing_to_undo", 409);
  meal.undone = { at, by: desk.who.name, reason: reason ?? null };
}

/**
 * The names a device may send as action; carryOut refuses others as invalid. The handlers share
 * one list of parameters, so each can be called the same way.
 */
const ACTIONS = { hand_over: handOver, give_meal: giveMeal, undo_meal: undoMeal };

/** Once per key, also when the same action comes alone first and then among those that have waited. */
function carryOut(world: World, desk: Desk, sent: Action): PassRow {
  const { request_key, action, pass_id, code, collected_by_name, override_reason, reason } = sent;
  if (!request_key) throw refuse("request_key_required");
  const pass = passFor(world, desk.event, sent);
  const act = ACTIONS[action as keyof typeof ACTIONS];
  if (!act) throw refuse("invalid");
  // Used when the device sends no time or one that can't be read, and as the upper limit: a device
  // saying 12:05 when it is 12:00 here gets 12:00.
  const now = world.now().getTime();
  // A device's clock may be ahead.
  const at = toIso(Math.min(Date.parse(sent.at ?? "") || now, now));
  // Leaves out at and expected_version, since the same action may come alone without a time and
  // later with one, and must still match its key.
  const content = { action, pass_id, code, collected_by_name, override_reason, reason };
  onceFor(world, `${desk.who.id} desk ${request_key}`, () => void act(world, desk, pass, sent, at), content);
  return pass;
}

export function addPassDesk(api: Api): void {
  const { world } = api;
  const kinds = ["hand_out", "meal_point"];

  addDeskRoute(api, ["GET", "passes"], kinds, ({ event }, c) => {
    const search = (c.req.query("search") ?? "").trim().toLowerCase();
    const own = passes(world).all(({ eventId }) => eventId === event.id);
    // A full code wins and is shown alone. Otherwise names and organisations are searched, and at
    // most 50 cards come back.
    const exact = own.find((pass) => hasCode(pass, search));
    const named = searchIn(own, { search }, (pass) => [pass.person_name, pass.organisation]).slice(0, 50);
    return { exact: !!exact, matches: (exact ? [exact] : named).map((pass) => showPassCard(world, event, pass)) };
  });

  /** A refusal brings the pass as it is by now. */
  function withCard(desk: Desk, pass: PassRow, act: () => void) {
    try {
      act();
    } catch (failure) {
      // Only a conflict means that the desk's picture is out of date, so a 403 or 422 goes on
      // unchanged. The card is built after the failure, and the refusal's own code is kept beside
      // it.
      if (!(failure instanceof Refusal) || failure.status !== 409) throw failure;
      throw new Refusal(409, failure.message, { ...failure.more, data: showPassCard(world, desk.event, pass) });
    }
    return showPassCard(world, desk.event, pass);
  }

  addDeskRoute(api, ["POST", "actions"], kinds, async (desk, c) => {
    const sent = await readAttributes<Action>(c);
    return withCard(desk, passFor(world, desk.event, sent), () => carryOut(world, desk, sent));
  });

  addDeskRoute(api, ["POST", "sync"], kinds, async (desk, c) => {
    const { actions = [] } = await readAttributes<{ actions?: Action[] }>(c);
    // Carried out one after another in the order sent, so a later action meets what an earlier one
    // did. A refusal fills its own place in the results and the rest go on, but any other failure
    // ends the whole request.
    const results = actions.map((action) => {
      const { request_key } = action;
      try {
        return { request_key, status: "done", pass: showPassCard(world, desk.event, carryOut(world, desk, action)) };
      } catch (failure) {
        if (!(failure instanceof Refusal)) throw failure;
        // passFor refuses without a code, which is how an unknown pass comes to be not_found.
        const { code = "not_found" } = failure.more;
        const isMeant = (pass: PassRow) => pass.id === action.pass_id || hasCode(pass, action.code);
        // Looked up by hand, because passFor would throw again for a pass that isn't there. The
        // name lets the desk say whose action was refused.
        const person_name = passes(world).all((pass) => pass.eventId === desk.event.id && isMeant(pass))[0]
          ?.person_name;
        return { request_key, status: "refused", code, pass: person_name ? { person_name } : null };
      }
    });
    return { results };
  });

  addDeskRoute(api, ["POST", "passes/:passId/undo-hand-over"], ["hand_out"], async (desk, c) => {
    const sent = await readAttributes<Action>(c);
    const pass = passFor(world, desk.event, { pass_id: c.req.param("passId") });
    const undo = () => undoHandOver(world, desk, pass, sent.reason);
    const content = { pass: pass.id, reason: sent.reason };
    // The word undo in the key keeps it apart from the desk keys of carryOut.
    return withCard(desk, pass, () => onceFor(world, `${desk.who.id} undo ${sent.request_key}`, undo, content));
  });

  addDeskRoute(api, ["POST", "group-hand-over"], ["hand_out"], async (desk, c) => {
    const { pass_ids = [], ...sent } = await readAttributes<Action & { pass_ids?: string[] }>(c);
    if (!pass_ids.length) throw refuse("nothing_to_hand_over");
    if (pass_ids.length > 200) throw refuse("too_many");
    if (!sent.collected_by_name?.trim()) throw refuse("collector_required");
    // One id from another event refuses the whole group, and so does a second group on the next
    // line. Both come before the first pass is handed over.
    const chosen = pass_ids.map((pass_id) => passFor(world, desk.event, { pass_id }));
    if (new Set(chosen.map(({ group_id }) => group_id)).size > 1) throw refuse("one_group_only");
    const skipped: { id: number; code: string }[] = [];
    const handed_over = chosen.flatMap((pass) => {
      // Each pass needs its own key, or the second would count as a repeat of the first. Key k1
      // with passes 7 and 8 becomes "k1 7" and "k1 8", so a repeated request matches pass by pass.
      const action = { ...sent, action: "hand_over", pass_id: pass.id, request_key: `${sent.request_key} ${pass.id}` };
      try {
        return showPassCard(world, desk.event, carryOut(world, desk, action));
      } catch (failure) {
        if (!(failure instanceof Refusal)) throw failure;
        skipped.push({ id: Number(pass.id), code: failure.more.code ?? "invalid" });
        return [];
      }
    });
    return { handed_over, skipped };
  });

  addDeskRoute(api, ["POST", "passes/:passId/induction"], kinds, (desk, c) => {
    const pass = passFor(world, desk.event, { pass_id: c.req.param("passId") });
    // Noted for the person behind the pass, whom blockersOf asks about, not for the pass itself.
    recordInduction(world, pass.eventId, holderOf(pass), desk.who.name);
    return showPassCard(world, desk.event, pass);
  });

  addDeskRoute(api, ["POST", "passes/:passId/food-needs"], kinds, async (desk, c) => {
    const sent = await readAttributes<SaidNeeds & { expected_version?: number }>(c);
    const pass = passFor(world, desk.event, { pass_id: c.req.param("passId") });
    const known = foodNeedsOf(world, holderOf(pass));
    // Nothing written yet counts as version 0, so the first to write has to send 0. Leaving the
    // version out is refused, and the answer brings the present needs with their version.
    if ((known?.version ?? 0) !== sent.expected_version)
      throw new Refusal(409, "Somebody else wrote this down first", { data: dietaryOf(world, pass) });
    recordFoodNeeds(world, pass.eventId, holderOf(pass), sent, { user: desk.who.user });
    return dietaryOf(world, pass);
  });
}
