// A server record, written once and checked where it arrives. Only an id or a list can fail: any other field that is
// missing, null or of another type gets its fallback.
import * as v from "valibot";
import { wordOf } from "@/kit/values/word-of";
import { isBinaryFlagSet, isObject, readList, readRecord, readText, toFiniteNumber, toNumberOr } from "./loose-values";

export type Schema<Value> = v.GenericSchema<unknown, Value>;
export type Infer<Of extends Schema<unknown>> = v.InferOutput<Of>;

const READER = "reader";

/** A field with a reader of its own. */
export const field = <Value>(read: (value: unknown) => Value): Schema<Value> => ({
  ...(v.unknown() as Schema<unknown> as Schema<Value>),
  // One step in place of a pipe's five: a page reads thousands of fields before it is drawn.
  "~run"({ value: input }) {
    try {
      return { typed: true, value: read(input) };
    } catch (failure) {
      if (!(failure instanceof UnreadableAnswer)) throw failure;
      const { message } = failure;
      const issue = {
        kind: "transformation",
        type: READER,
        input,
        expected: null,
        received: "unknown",
        message,
      } as const;
      return { typed: false, value: input, issues: [issue] };
    }
  },
});

export const id: Schema<string> = v.pipe(field(readText), v.string(), v.nonEmpty());
export const text = field((value) => readText(value) ?? "");
export const flag = field((value) => value === "true" || isBinaryFlagSet(value));
export const number = field((value) => toNumberOr(value));
export type Version = string | number;
/** A number or a text of the server's own, which a write sends back as it came. */
export const version = field((value): Version => (typeof value === "string" ? value : toNumberOr(value)));
/** Money in minor units. */
export const amount = number;
/** A date as the API writes it (without a zone it is UTC); "" where there is none. */
export const moment = field((value) => (typeof value === "string" ? value : ""));

/** Reads one of some words, however the server writes it. */
function wordReader<Word extends string>(words: readonly Word[]) {
  const byWord = new Map(words.map((word) => [wordOf(word), word]));
  return (value: unknown): Word | undefined =>
    words.find((word) => word === value) ?? (typeof value === "string" ? byWord.get(wordOf(value)) : undefined);
}

/** One of some words; anything else counts as the first. */
export function oneOf<const Word extends string>(first: Word, ...others: Word[]) {
  const read = wordReader([first, ...others]);
  return field((value) => read(value) ?? first);
}

/** One of some words; anything else is null. */
export function oneOrNull<const Word extends string>(...words: Word[]) {
  const read = wordReader(words);
  return field((value) => read(value) ?? null);
}

function fitting<Value>(of: Schema<Value>, value: unknown): Value | undefined {
  if (value === undefined || value === null) return undefined;
  if ((of as Schema<unknown>) === number && toFiniteNumber(value) === null) return undefined;
  const read = v.safeParse(of, value);
  return read.success ? read.output : undefined;
}

const nullables = new WeakSet<Schema<unknown>>();

/** Null where the server gives nothing, or nothing that fits. */
export function optional<Value>(of: Schema<Value>): Schema<Value | null> {
  const schema = field((value) => fitting(of, value) ?? null);
  nullables.add(schema);
  return schema;
}

type Fields = Record<string, Schema<unknown>>;
type Omissible<Value> = Schema<Value> & { isOmissible: true };

/**
 * Fields without a fallback, for a record that comes in parts and is saved in parts: `record({ id, ...whereSent({…}) })`.
 * One that isn't sent is left out; one that is null or doesn't fit is undefined, or null if it is `optional`.
 */
export function whereSent<Of extends Fields>(fields: Of) {
  const omissible = (of: Schema<unknown>) => ({
    ...v.optional(nullables.has(of) ? of : field((value) => fitting(of, value))),
    isOmissible: true,
  });
  const entries = Object.entries(fields).map(([name, of]) => [name, omissible(of)]);
  return Object.fromEntries(entries) as { [Name in keyof Of]: Omissible<Infer<Of[Name]>> };
}

/** Without the rows that can't be read, such as one without its id. */
const readable = <Value>(of: Schema<Value>, rows: unknown[]): Value[] =>
  rows.flatMap((row) => {
    const read = row === null ? undefined : v.safeParse(of, row);
    return read?.success ? [read.output] : [];
  });

/** A list among other fields: nothing is an empty one. What isn't a list fails. */
export const list = <Value>(of: Schema<Value>): Schema<Value[]> =>
  v.pipe(
    field((value) => value ?? []),
    v.array(v.unknown()),
    v.transform((rows) => readable(of, rows)),
  );

/** The list that an answer is about: null is an empty one; to lack it, or to hold nothing readable in it, isn't. */
export const mainList = <Value>(of: Schema<Value>): Schema<Value[]> =>
  v.pipe(
    field((value) => (value === null ? [] : value)),
    v.array(v.unknown()),
    v.transform((sent) => ({ sent, rows: readable(of, sent) })),
    v.check(({ sent, rows }) => rows.length > 0 || !sent.some(isObject)),
    v.transform(({ rows }) => rows),
  );

const pageLists = new WeakSet<Schema<unknown>>();

/**
 * A list that a page is about, where the server may have its own name for it: a record without it takes the only list
 * that it doesn't know, or the answer itself where that is a list. With none at all, the page isn't taken for an empty
 * one.
 */
export function pageList<Value>(of: Schema<Value>): Schema<Value[]> {
  const isSent = v.check((rows: unknown) => rows !== undefined);
  const schema = v.pipe(v.unknown(), isSent, list(of));
  pageLists.add(schema);
  return schema;
}

/** The list under a name of its own, such as `{ transfers: […] }`, where there is but one. */
export function onlyList(fields: Record<string, unknown>): unknown {
  const lists = Object.values(fields).filter((value) => Array.isArray(value) && value.every(isObject));
  return lists.length === 1 && lists[0];
}

/** Values by names that the server chooses, such as currencies. */
export const dictionary = <Value>(of: Schema<Value>): Schema<Record<string, Value>> =>
  v.pipe(field(readRecord), v.record(v.string(), of));

const snakeCase = (name: string) => name.replaceAll(/([a-z\d])([A-Z])/g, "$1_$2").toLowerCase();

/** The same values under the names that a snake-case path takes; nested ones stay as they are. */
export const toSnakeCase = (values: object): Record<string, unknown> =>
  Object.fromEntries(Object.entries(values).map(([name, value]) => [snakeCase(name), value]));

/** A JSON:API resource's attributes and relationships count as its own fields. */
function fieldsOf(value: unknown): Record<string, unknown> {
  const own = readRecord(value);
  const { attributes, relationships } = own;
  if (!attributes && !relationships) return own;
  const related = Object.entries(readRecord(relationships)).map(([name, link]) => [name, readRecord(link).data]);
  return { ...own, ...Object.fromEntries(related), ...readRecord(attributes), ...("id" in own && { id: own.id }) };
}

type OtherNames<Of extends Fields = Fields> = { readonly [Name in keyof Of]?: string };
/** What a record shows of itself. One with a reader of its own shows nothing. */
type Shape = { fields?: Fields; otherNames?: OtherNames };

const wireNames = (name: string) => [name, snakeCase(name)] as const;
const namesOf = (name: string, otherNames: OtherNames = {}) => [name, otherNames[name] ?? name].flatMap(wireNames);
const isSent = (sent: object, name: string, otherNames?: OtherNames) =>
  namesOf(name, otherNames).some((each) => each in sent);

const valueIn = (sent: Record<string, unknown>, [name, wireName]: readonly [string, string]): unknown =>
  sent[name] ?? (wireName in sent ? sent[wireName] : sent[name]);

/** The name of what a field such as `ticketTypeName` names, where that comes as a record of its own. */
function nameOf(value: unknown): unknown {
  const { name, displayName, display_name } = fieldsOf(value);
  return name ?? displayName ?? display_name;
}

const pageListsIn = (fields: Fields) => Object.keys(fields).filter((name) => pageLists.has(fields[name]!));

function withPageLists(input: unknown, fields: Fields, otherNames: OtherNames): Record<string, unknown> {
  const lists = pageListsIn(fields);
  if (Array.isArray(input) && lists.length === 1) return { [lists[0]!]: input };
  const sent = fieldsOf(input);
  const missing = lists.filter((name) => !isSent(sent, name, otherNames));
  if (!missing.length) return sent;
  const known = Object.keys(fields).flatMap((name) => namesOf(name, otherNames));
  const others = Object.fromEntries(Object.entries(sent).filter(([name]) => !known.includes(name)));
  // Of several lists, an empty one may be left out.
  const found = (missing.length === 1 && onlyList(others)) || (missing.length < lists.length ? [] : undefined);
  return { ...sent, ...Object.fromEntries(missing.map((name) => [name, found])) };
}

type Flat<Value> = { [Name in keyof Value]: Value[Name] };
type RecordOf<Of extends Fields> = Flat<
  { [Name in keyof Of as Of[Name] extends Omissible<unknown> ? never : Name]: Infer<Of[Name]> } & {
    [Name in keyof Of as Of[Name] extends Omissible<unknown> ? Name : never]?: Infer<Of[Name]>;
  }
>;

/**
 * A field `createdAt` is also found as `created_at`, and one that isn't sent under its other name:
 * `record({ timeZone: text }, { otherNames: { timeZone: "timezone" } })`. A field `venueName` may also be the name of a
 * record `venue`. Extend a record with `record({ ...Other.fields, more })`; its `otherNames` don't come along by themselves.
 * Fields that it doesn't name are dropped; `keepsOthers` passes them on unchecked.
 */
export function record<Of extends Fields>(
  fields: Of,
  { keepsOthers = false, otherNames = {} }: { keepsOthers?: boolean; otherNames?: OtherNames<NoInfer<Of>> } = {},
) {
  const names = Object.entries(fields).map(([name, of]) => {
    const otherName = otherNames[name];
    const [, named] = /^(.+)Name$/.exec(name) ?? [];
    return {
      key: name,
      own: wireNames(name),
      other: otherName && wireNames(otherName),
      named: named && wireNames(named),
      of,
      isOmissible: "isOmissible" in of,
    };
  });
  const isPage = pageListsIn(fields).length > 0;
  const schema: Schema<unknown> = {
    ...v.unknown(),
    "~run"({ value: input }, config) {
      const sent = isPage ? withPageLists(input, fields, otherNames) : fieldsOf(input);
      const { attributes: _attributes, relationships: _relationships, ...others } = keepsOthers ? sent : {};
      const read: Record<string, unknown> = others;
      for (const { key, own, other, named, of, isOmissible } of names) {
        let value = valueIn(sent, own);
        if (value === undefined && other) value = valueIn(sent, other);
        if (value === undefined && named) value = nameOf(valueIn(sent, named));
        if (value === undefined && isOmissible) continue;
        const found = of["~run"]({ value }, config);
        if (found.issues) {
          const [{ path = [], ...issue }] = found.issues;
          const step = { type: "object", origin: "value", input: sent, key, value } as const;
          return { typed: false, value: input, issues: [{ ...issue, path: [step, ...path] }] };
        }
        read[key] = found.value;
      }
      return { typed: true, value: read };
    },
  };
  return { ...(schema as Schema<RecordOf<Of>>), fields, otherNames };
}

/** An answer that isn't what its path promises. It has no words for the user. */
export class UnreadableAnswer extends TypeError {
  override name = "UnreadableAnswer";
}

export function parse<Value>(of: Schema<Value>, value: unknown): Value {
  const read = v.safeParse(of, value);
  if (read.success) return read.output;
  const [issue] = read.issues;
  // A field's own reader says itself what is wrong.
  const isTold = issue.type === READER;
  throw new UnreadableAnswer(isTold ? issue.message : `The answer can't be read at "${v.getDotPath(issue) ?? ""}".`);
}

/** What a body carries, out of its `data` envelope and with a JSON:API document's included resources in their places. */
export function contentOf(body: unknown): unknown {
  if (!isObject(body) || !("data" in body) || "id" in body) return body;
  if (!Array.isArray(body.included)) return body.data;
  const keyOf = (link: unknown) => `${readText(readRecord(link).type)}/${readText(readRecord(link).id)}`;
  const included = new Map(readList(body.included).map((resource) => [keyOf(resource), resource]));
  const each = (data: unknown, change: (one: unknown) => unknown) =>
    Array.isArray(data) ? data.map(change) : data && change(data);
  return each(body.data, (resource) => {
    const links = Object.entries(readRecord(readRecord(resource).relationships)).map(([name, link]) => [
      name,
      { data: each(readRecord(link).data, (one) => included.get(keyOf(one)) ?? one) },
    ]);
    return { ...readRecord(resource), relationships: Object.fromEntries(links) };
  });
}

/** What may be the record in an envelope of its kind, such as `{ product: {…} }`. A record without its id is none. */
function heldIn(content: unknown): Record<string, unknown>[] {
  const { item, ...fields } = readRecord(content);
  if (isObject(item)) return [item];
  const size = Object.keys(fields).length;
  return Object.values(fields)
    .map(readRecord)
    .filter((record) => Object.keys(record).length >= size);
}

/** Whether any of the record's fields is there: an envelope can be read, too, where all of them have fallbacks. */
function holdsAnyOf(of: Schema<unknown>, content: object): boolean {
  const { fields, otherNames } = of as Shape;
  // A record with a reader of its own, such as a post, doesn't name them.
  if (!fields) return JSON.stringify(readable(of, [content])) !== JSON.stringify(readable(of, [{}]));
  if (pageListsIn(fields).length) return v.is(of, content);
  const sent = fieldsOf(content);
  return Object.keys(fields).some((name) => isSent(sent, name, otherNames));
}

/** The record in the HTTP client's answer: `readAnswer(Note, await apiClient.post(…))`. */
export function readAnswer<Value>(of: Schema<Value>, { data: body }: { data: unknown }): Value {
  const content = contentOf(body);
  if (!isObject(content)) throw new UnreadableAnswer("The answer holds no record.");
  const held = heldIn(content).filter((one) => holdsAnyOf(of, one));
  const itself = held.length && !holdsAnyOf(of, content) ? [] : readable(of, [content]);
  const [read, ...others] = itself.length ? itself : readable(of, held);
  return read === undefined || others.length ? parse(of, content) : read;
}

/** The record in a write's answer, or `wanted` where the answer brings none: what is answered so is saved all the same. */
export function readSaved<Value, Wanted>(of: Schema<Value>, answer: { data: unknown }, wanted: Wanted): Value | Wanted {
  const content = contentOf(answer.data);
  const { fields, otherNames } = of as Shape;
  // A status or a message alone may be the answer's own. Only what has no id is known by its other fields.
  const isThere = [content, ...heldIn(content)].some((each) =>
    fields && !("id" in fields) ? isObject(each) && holdsAnyOf(of, each) : isSent(fieldsOf(each), "id", otherNames),
  );
  return isThere ? readAnswer(of, answer) : wanted;
}
