/*
 * Decides who must approve a pass, by an ordered list of rules for each event. `ruleFor` goes
 * through them by `place` and returns the first whose conditions all fit, and its steps become
 * those of the request. The routes offer the values a condition can name, renumber the rules and,
 * through the shared collection, edit them. Because the first match wins, `place` carries meaning:
 * moving a rule can change who is asked.
 */
import { readAttributes } from "../answers.ts";
import type { Api } from "../api.ts";
import { organisations } from "../people/organisations.ts";
import { passGroups, passTypes } from "../people/passes.ts";
import { eventFor, userFor } from "../rights.ts";
import type { World } from "../world.ts";
import { seedApprovalRules } from "./approval-seed.ts";
import { addCollection, amend, workspaceTable, type WorkspaceRow } from "./collection.ts";

/**
 * `customer_id` is a number here while user ids are strings, so comparisons elsewhere convert one
 * of them.
 */
export interface Person {
  customer_id: number;
  name: string;
}

/** Those who are asked together; any of them decides. */
export interface ApprovalStep {
  label: string | null;
  approvers: Person[];
}

/** What the rules look at. */
export interface PassFacts {
  /**
   * A fact that is null or absent fails each condition that names something.
   */
  organisation_id?: number | null;
  pass_group_id?: number | null;
  credential_id?: number | null;
}

export const approvalRuleFields = {
  place: 0,
  // A pass must match each of these that names anything.
  organisation_kinds: [] as string[],
  organisation_ids: [] as number[],
  pass_group_ids: [] as number[],
  credential_ids: [] as number[],
  steps: [] as ApprovalStep[],
};

export const approvalRules = workspaceTable(approvalRuleFields, seedApprovalRules);

/**
 * The sort is stable, so rules with the same place stay in the order of the table.
 */
const rulesOf = (world: World, eventId: string) =>
  approvalRules(world)
    .all((rule) => rule.eventId === eventId)
    .toSorted((one, other) => one.place - other.place);

/** The first rule that matches decides. */
export const ruleFor = (world: World, eventId: string, pass: PassFacts) =>
  rulesOf(world, eventId).find((rule) => {
    // An empty list asks for nothing and fits every pass. A list of [3] fits the value 3, but
    // neither 4 nor null.
    const fits = <Value>(wanted: Value[], value: Value | null | undefined) =>
      !wanted.length || (!!value && wanted.includes(value));
    // All four must hold. A rule with four empty lists therefore takes every pass, and those after
    // it are never reached.
    return (
      fits(rule.organisation_kinds, organisations(world).find(pass.organisation_id ?? "")?.kind) &&
      fits(rule.organisation_ids, pass.organisation_id) &&
      fits(rule.pass_group_ids, pass.pass_group_id) &&
      fits(rule.credential_ids, pass.credential_id)
    );
  });

export function addApprovalRuleRoutes(api: Api): void {
  const { app, world } = api;
  const path = "/api/event/:eventId/approval-rules";

  /** What a rule can be about. */
  app.get(`${path}/conditions`, (c) => {
    const { id: eventId } = eventFor(c, "event.edit");
    const named = (rows: (WorkspaceRow & { name: string })[]) =>
      rows.filter((row) => row.eventId === eventId).map(({ id, name }) => ({ id: Number(id), name }));
    const known = organisations(world).all((row) => row.eventId === eventId);
    // The set keeps the four usual kinds first and drops repeats among those the event's
    // organisations add. Pass types go by `credential_id`, which is what a rule compares, so those
    // without one are left out.
    return c.json({
      data: {
        organisation_kinds: [
          ...new Set(["press", "contractor", "supplier", "partner", ...known.map(({ kind }) => kind)]),
        ],
        organisations: named(known),
        pass_groups: named(passGroups(world).all()),
        pass_types: passTypes(world)
          .all((row) => row.eventId === eventId && !!row.credential_id)
          .map(({ credential_id: id, name }) => ({ id, name })),
      },
    });
  });

  app.put(`${path}/order`, async (c) => {
    const { id: eventId } = eventFor(c, "event.edit");
    const user = userFor(c, "signedIn");
    const { ids = [] } = await readAttributes<{ ids: number[] }>(c);
    // Rules that aren't named go to the end in their present order. With rules 1, 2, 3 and ids
    // [3], the places are 1, 1 and 0, which gives 3, 1, 2.
    const placeOf = ({ id }: WorkspaceRow) => (ids.includes(Number(id)) ? ids.indexOf(Number(id)) : ids.length);
    const inOrder = rulesOf(world, eventId).toSorted((one, other) => placeOf(one) - placeOf(other));
    // Rules that already stand in their place aren't amended.
    for (const [place, rule] of inOrder.entries())
      if (rule.place !== place) amend(world, "approval_rule", rule, { place }, user);
    return c.json({ data: {} });
  });

  // `place` is kept out of the fields handed to the collection: it is set on creation and by the
  // order route.
  const { place: _, ...fields } = approvalRuleFields;
  addCollection(api, {
    path: "approval-rules",
    kind: "approval_rule",
    table: approvalRules,
    fields,
    readers: "event.edit",
    // The event is learned from the first row, so an empty list has to be caught.
    arrange: ([first]) => (first ? rulesOf(world, first.eventId) : []),
    // `askForApproval` takes the first step for granted, and a step without approvers could be
    // decided by nobody who was asked.
    check: ({ steps }) => ({
      steps: (!steps.length || steps.some(({ approvers }) => !approvers?.length)) && "Choose who approves",
    }),
    // A new rule goes last: after places 0 and 1 it gets 2.
    onCreate: ({ eventId }) => ({ place: rulesOf(world, eventId).length }),
  });
}
