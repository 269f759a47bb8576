// A server record, written once and checked where it arrives. Only an id or a list can fail: any other field that is
// missing, null or of another type gets its fallback.
import * as v from "valibot";
import { isBinaryFlagSet, isObject, readList, readRecord, readText, toNumberOr } from "./loose-values";

export type Schema<Value> = v.GenericSchema<unknown, Value>;
export type Infer<Of extends Schema<unknown>> = v.InferOutput<Of>;

/** A field with a reader of its own. */
export const field = <Value>(read: (value: unknown) => Value): Schema<Value> => v.pipe(v.unknown(), v.transform(read));

export const id: Schema<string> = v.pipe(field(readText), v.string(), v.nonEmpty());
export const text = field((value) => readText(value) ?? "");
export const flag = field((value) => value === "true" || isBinaryFlagSet(value));
export const number = field((value) => toNumberOr(value));
/** Money in minor units. */
export const amount = number;
/** A date as the API writes it (without a zone it is UTC); "" where there is none. */
export const moment = field((value) => (typeof value === "string" ? value : ""));

/** One of some words; anything else counts as the first. */
export const oneOf = <const Word extends string>(first: Word, ...others: Word[]) =>
  field((value) => others.find((word) => word === value) ?? first);

/** Null where the server gives nothing, or nothing that fits. */
export const optional = <Value>(of: Schema<Value>) =>
  field((value) => {
    const read = value === undefined || value === null ? undefined : v.safeParse(of, value);
    return read?.success ? read.output : null;
  });

/** Nothing is an empty list and nulls in it are left out; what isn't a list fails. */
export const list = <Value>(of: Schema<Value>): Schema<Value[]> =>
  v.pipe(
    field((value) => (Array.isArray(value) ? value.filter((each) => each !== null) : (value ?? []))),
    v.array(of),
  );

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
  const related = Object.entries(readRecord(own.relationships)).map(([name, link]) => [name, readRecord(link).data]);
  return { ...own, ...Object.fromEntries(related), ...readRecord(own.attributes), ...("id" in own && { id: own.id }) };
}

/** A field `createdAt` is also found as `created_at`. Extend a record with `record({ ...Other.fields, more })`. */
export function record<Fields extends Record<string, Schema<unknown>>>(fields: Fields) {
  const names = Object.keys(fields).map((name) => [name, snakeCase(name)] as const);
  const named = field((value) => {
    const sent = fieldsOf(value);
    return Object.fromEntries(names.map(([name, wireName]) => [name, sent[name] ?? sent[wireName]]));
  });
  const schema = v.pipe(named as Schema<unknown>, v.object(fields) as Schema<unknown>);
  return { ...(schema as Schema<{ [Name in keyof Fields]: Infer<Fields[Name]> }>), fields };
}

/** An answer that isn't what its path promises. It has no words for the user. */
export class UnreadableAnswer extends TypeError {
  override name = "UnreadableAnswer";
}

export function parse<Value>(of: Schema<Value>, value: unknown): Value {
  const read = v.safeParse(of, value);
  if (read.success) return read.output;
  throw new UnreadableAnswer(`The answer can't be read at "${v.getDotPath(read.issues[0]) ?? ""}".`);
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

/** The record in the HTTP client's answer: `readAnswer(Note, await apiClient.post(…))`. */
export function readAnswer<Value>(of: Schema<Value>, { data: body }: { data: unknown }): Value {
  const content = contentOf(body);
  if (!isObject(content)) throw new UnreadableAnswer("The answer holds no record.");
  return parse(of, content);
}
