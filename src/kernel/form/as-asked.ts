import { versionConflict } from "../api/failures";
import { queryClient } from "../cache/query-client";
import { lookBefore } from "./check-unchanged";
import { fingerprint } from "./useWrite";

type Fields = Record<string, unknown>;

const isObject = (value: unknown): value is Fields => typeof value === "object" && value !== null;
/** Some records have no id of their own, but name whom they are about. */
const idOf = (one: Fields): unknown =>
  one.id ??
  Object.keys(one)
    .filter((name) => name.endsWith("Id"))
    .map((name) => one[name])
    .join();

/** A record among what a query holds, such as in one of its pages. */
function findIn(held: unknown, isIt: (one: Fields) => boolean, depth = 5): Fields | undefined {
  if (!isObject(held) || !depth) return undefined;
  if (isIt(held)) return held;
  for (const part of Object.values(held)) {
    const found = findIn(part, isIt, depth - 1);
    if (found) return found;
  }
  return undefined;
}

/** Reads a record of the page again. Anything else gives undefined, and so does one that is gone: the server says so. */
async function byNow(shown: unknown): Promise<Fields | undefined> {
  const id = isObject(shown) && idOf(shown);
  if (!id) return undefined;
  const fields = Object.keys(shown).join();
  const isIt = (one: Fields) => idOf(one) === id && Object.keys(one).join() === fields;
  const query = queryClient
    .getQueryCache()
    .findAll({ type: "active", predicate: ({ meta }) => !meta?.isLongLoad })
    .find(({ state }) => findIn(state.data, isIt));
  return query && findIn(await lookBefore(query.fetch(), true), isIt);
}

const statesOf = (one: Fields) => Object.entries(one).filter(([name]) => /(status|state|token)$/i.test(name));

/** Without its figures, such as how many were sold: they change while nobody does anything. */
const withoutFigures = (text: unknown) => typeof text === "string" && text.replace(/\d+/g, "");

/** What users have been told of: a screen that still holds the record as it was doesn't keep them from going on. */
const told = new Set<string>();

/**
 * For the answer to a question about a record of the page, or about several: reads them again. Where a colleague has
 * changed their status, or the question would be another one by now, the user looks again, and nothing is sent. Nobody
 * waits long for it, and a desk goes on offline: what costs money does `checkUnchanged` besides.
 */
export async function checkAsAsked<Input>(input: Input, wordsOf: (input: Input) => unknown[]): Promise<void> {
  if (!isObject(input)) return;
  const itself = await byNow(input);
  const parts = itself ? [] : Object.entries(input).map(async ([name, part]) => [name, await byNow(part)] as const);
  const read = (await Promise.all(parts)).filter(([, now]) => now);
  const goesBy = (about: Input & Fields) =>
    fingerprint([
      wordsOf(about).map(withoutFigures),
      (itself ? [about] : read.map(([name]) => about[name] as Fields)).map((one) => [idOf(one), statesOf(one)]),
    ]);
  const copy = Array.isArray(input) ? [...(input as unknown[])] : { ...input };
  const now = goesBy(Object.assign(copy, itself ?? Object.fromEntries(read)) as typeof input);
  if (now === goesBy(input) || told.has(now)) return;
  told.add(now);
  throw versionConflict({});
}
