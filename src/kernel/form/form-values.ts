import type { Messages } from "@/kit/form/useForm";
import { versionConflict } from "../api/failures";
import { isObject, readRecord } from "../api/loose-values";
import { groupsOf, isSame, isSameOnceSaved, lists } from "./same-values";
import { noteComparison } from "./submitted-form";

export { isSame, isSameOnceSaved };

/** The values that differ from those before: what an update has to name. */
export function changesOf<Values extends object>(before: Values, after: Values): Partial<Values> {
  const changes: Partial<Values> = {};
  for (const name in after) {
    const isNewFile = after[name] instanceof Blob && after[name] !== before[name];
    if (isNewFile || !isSame(before[name], after[name])) changes[name] = after[name];
  }
  return changes;
}

/**
 * The saved values, with those of a lost `attempt` that the user has changed again since, as they may be saved by now.
 * What else a group of fields held then is still to be sent.
 */
export function withLost<Values extends object>(saved: Values, attempt: Values, latest: Values): Values {
  const lost = changesOf(latest, attempt);
  for (const name in lost) {
    const groups = groupsOf(saved[name], attempt[name], latest[name]);
    if (groups) lost[name] = withLost(...groups);
  }
  return { ...saved, ...lost };
}

/** Whether somebody else has changed a value since the user first saw it, and to something else than the user. */
export function isTaken(theirs: unknown, known: unknown, own: unknown): boolean {
  noteComparison();
  return !isSameOnceSaved(theirs, known) && !isSameOnceSaved(theirs, own);
}

/**
 * The user's values without the changes of what somebody else has changed too, or of another part of the same choice:
 * those are as before.
 */
export function withoutContested<Values extends object>(
  newer: Values,
  before: Values,
  after: Values,
  undivided: PropertyKey[][] = [],
): Values {
  const own = { ...after };
  const changes = changesOf(before, after);
  for (const names of lists.namedAsOne(newer, before, after, undivided) as (keyof Values)[][]) {
    const [theirs, known, chosen] = [newer, before, after].map((each) => names.map((name) => each[name]));
    if (names.some((name) => name in changes) && isTaken(theirs, known, chosen))
      for (const name of names) own[name] = before[name];
  }
  for (const name in changesOf(before, own)) {
    const [theirs, known, mine] = [newer[name], before[name], after[name]];
    const groups = groupsOf(theirs, known, mine);
    if (groups) own[name] = withoutContested(...groups);
    else if (isTaken(theirs, known, mine)) own[name] = known;
  }
  return own;
}

/** A newer copy with the changes on top, also within groups of fields; nothing where some are contested. */
function merge<Values extends object>(
  newer: Values,
  before: Values,
  after: Values,
  undivided?: PropertyKey[][],
): Values | undefined {
  if (!isSame(withoutContested(newer, before, after, undivided), after)) return undefined;
  const changes = changesOf(before, after);
  for (const name in changes) {
    const groups = groupsOf(newer[name], before[name], after[name]);
    if (groups) changes[name] = merge(...groups);
  }
  const merged = Object.entries({ ...newer, ...changes });
  return Object.fromEntries(merged.filter(([name]) => name in after || !(name in before))) as Values;
}

/**
 * Whether somebody else has changed something that the user has changed too, and otherwise. The names of each list in
 * `undivided` count as one thing.
 */
export const isContested = <Values extends object>(
  newer: Values,
  before: Values,
  after: Values,
  undivided?: Undivided<Values>,
): boolean => !merge(newer, before, after, undivided);

/** A save whose answer was lost, and the saved values that it was typed over. */
export type UnansweredSave<Values> = Record<"known" | "sent", Values>;

/** Whoever types on after a lost answer changes their own save, which shows only now. */
export function isOwnLostSave<Values extends object>(
  unanswered: UnansweredSave<Values> | undefined,
  current: Values,
  values: Values,
  undivided?: Undivided<Values>,
): boolean {
  if (!unanswered) return false;
  const { known, sent } = unanswered;
  const isThere = isSameOnceSaved(withEdits(current, known, sent, undivided), current);
  return isThere && !isContested(current, sent, values, undivided);
}

/** Somebody else was first. The form settles it with their copy, which is in its own terms. */
export const collisionWith = (newer: object): Error => Object.assign(versionConflict(newer), { newerValues: newer });

type Check<Values> = (values: Values) => object | undefined;

/** The values, unless the form's rules object to them: two people's changes may each be sound, but not together. */
export function soundOr<Values extends object>(newer: Values, merged: Values, check?: Check<Values>): Values {
  if (Object.keys(flatMessages(check?.(merged))).length) throw collisionWith(newer);
  return merged;
}

/**
 * A newer copy with the user's changes on top: field by field, also in groups of fields. Where somebody else has changed
 * the same, or the form's rules object to the outcome, it throws a conflict, which the form settles with the newer copy.
 */
export function layOver<Values extends object>(
  newer: Values,
  before: Values,
  after: Values,
  check?: Check<Values>,
  undivided?: Undivided<Values>,
): Values {
  const merged = merge(newer, before, after, undivided);
  if (!merged) throw collisionWith(newer);
  return soundOr(newer, merged, check);
}

/** What such a conflict brings: unlike a server's copy, it is in the form's own terms. */
export const newerValuesOf = <Values>(failure: unknown) => readRecord(failure).newerValues as Values | undefined;

/** Lists of names that are one choice, of the form's fields or of those of its rows. */
export type Undivided<Values> = (keyof Values | RowField<Values[keyof Values]>)[][];
type RowField<List> = List extends readonly (infer Row extends object)[] ? keyof Row : never;

/**
 * The user's changes on top of newer values, whatever somebody else has changed. The names of each list in `undivided`
 * are one choice: where the user has changed any of them, all are the user's.
 */
export function withEdits<Values extends object>(
  newer: Values,
  before: Values,
  after: Values,
  undivided: PropertyKey[][] = [],
): Values {
  noteComparison();
  const edits = changesOf(before, after);
  const chosen = lists
    .namedAsOne(newer, before, after, undivided)
    .filter((names) => names.some((name) => name in edits))
    .flat() as (keyof Values)[];
  for (const name of chosen) edits[name] = after[name];
  for (const name in edits) {
    if (chosen.includes(name)) continue;
    const [theirs, known, own] = [newer[name], before[name], after[name]];
    const groups = groupsOf(theirs, known, own);
    edits[name] = groups
      ? (merge(...groups) ?? withEdits(...groups))
      : (lists.merge(theirs, known, own, (...rows) => withEdits(...rows, undivided)) as Values[typeof name]);
  }
  return { ...newer, ...edits, ...lists.movedPeriods(newer, before, after) };
}

/** The messages of a check's answer, which may be nested and have gaps, by the fields' whole names. */
export function flatMessages(found: unknown, path = ""): Messages {
  if (typeof found === "string") return found ? { [path]: found } : {};
  const inner = Object.entries(isObject(found) ? found : {});
  return Object.assign({}, ...inner.map(([key, each]) => flatMessages(each, path ? `${path}.${key}` : key)));
}

const bare = (name: string) => name.toLowerCase().replaceAll(/[^a-z\d]/g, "");

/** The server's "rows[0].unit_price" is the form's "rows.0.unitPrice". */
export const underFieldNames = (messages: Messages, names: string[]): Messages =>
  Object.fromEntries(
    Object.entries(messages).map(([said, text]) => [names.find((name) => bare(name) === bare(said)) ?? said, text]),
  );

/** Tells one form's draft from another's, without giving away what it holds. */
export function draftNameOf(place: string, saved: object): string {
  const about = "id" in saved && saved.id ? [saved.id, Object.keys(saved)] : saved;
  let hash = 0;
  for (const sign of JSON.stringify(about)) hash = (hash * 31 + sign.charCodeAt(0)) | 0;
  return `${place}:${hash}`;
}
