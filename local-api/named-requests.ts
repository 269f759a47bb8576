// What the platform understands, its requests with their parameters, members and media types; and what it answers with.
import fields from "./named-fields.json" with { type: "json" };
import table from "./named-requests.json" with { type: "json" };

interface Named {
  method: string;
  /** `{…}` stands for any text. Where two paths fit, the one with fewer of them counts. */
  path: string;
  /** The names that may stand in the address; null where any may. */
  query: string[] | null;
  /** The members that may be sent, each with all below it and for every element of a list; null where any may. */
  body: string[] | null;
  /** The body's media type, or that of `Accept` where there is no body. */
  type: string | null;
}

const PAGING = ["page", "per_page", "limit", "offset"];
const pattern = (name: string, any: string) =>
  new RegExp(`^${name.replace(/[[\]]/g, "\\$&").replace(/\{\w+\}/g, any)}$`);
const rows = (table as Named[])
  .map((row) => ({ ...row, is: pattern(row.path.replace(/\/$/, ""), "[^/]+"), open: row.path.split("{").length }))
  .toSorted((one, other) => one.open - other.open);

function membersOf(value: unknown, at = ""): string[] {
  if (value === null || value === undefined) return [];
  if (typeof value !== "object") return [at];
  if (Array.isArray(value)) return value.flatMap((each) => membersOf(each, at));
  return Object.entries(value).flatMap(([name, part]) => membersOf(part, at ? `${at}.${name}` : name));
}

function rowsFor(method: string, url: URL) {
  const path = url.pathname.replace(/\/$/, "");
  const fitting = rows.filter((row) => row.method === method && row.is.test(path));
  return fitting.filter(({ open }) => open === fitting[0]!.open);
}

/** What the platform wouldn't understand; nothing for a path that isn't named. */
export function strangeIn(method: string, url: URL, type?: string | null, body?: unknown): string[] {
  const named = rowsFor(method, url);
  if (!named.length) return [];
  const namesOf = (at: "query" | "body") => (named.some((row) => !row[at]) ? null : named.flatMap((row) => row[at]!));
  const [query, members] = [namesOf("query"), namesOf("body")];
  const isKnown = (name: string) => query!.some((one) => pattern(one, ".+").test(name) || `${one}[]` === name);
  const sent = [...new Set(url.searchParams.keys())];
  // Further names for the page may stand beside a named one.
  const isPaged = !!query && sent.some((name) => PAGING.includes(name) && isKnown(name));
  const wanted = named.find((row) => row.type)?.type;
  return [
    ...(named.some((row) => row.path.endsWith("/") === url.pathname.endsWith("/")) ? [] : ["the last slash"]),
    ...(wanted && type?.includes("json") && !type.startsWith(wanted) ? [`${type} instead of ${wanted}`] : []),
    ...(query ? sent.filter((name) => !isKnown(name) && !(isPaged && PAGING.includes(name))) : []),
    ...(members ? membersOf(body).filter((name) => !members.some((one) => `${name}.`.startsWith(`${one}.`))) : []),
  ];
}

/** `po_number` and `poNumber` are one name. */
const plain = (name: string) => name.replaceAll("_", "").toLowerCase();
const known = new Set(fields.map(plain));
/** Unlike an id, a day or a currency. */
const isField = (key: string) => /^[a-z]+([A-Z_][A-Za-z\d]*)*$/.test(key);

function knownPartOf(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(knownPartOf);
  if (value === null || typeof value !== "object") return value;
  const sent = Object.entries(value).filter(([name]) => known.has(plain(name)) || !isField(name));
  return Object.fromEntries(sent.map(([name, part]) => [name, knownPartOf(part)]));
}

/** An answer without the fields that only the local API has; the whole of it for a path that isn't named. */
export const namedIn = (method: string, url: URL, answer: unknown): unknown =>
  rowsFor(method, url).length ? knownPartOf(answer) : answer;
