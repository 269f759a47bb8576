// The forms in which the bank's paths answer and refuse, which differ from those of the rest of the platform.
import type { Context } from "hono";
import type { ContentfulStatusCode } from "hono/utils/http-status";
import { Refusal, type Problems } from "../answers.ts";
import { pageOf } from "../paging.ts";
import { table } from "../table.ts";

/** A refusal with its code; `item` is the server's copy of the record that it is about. */
export const bankRefusal = (status: ContentfulStatusCode, code: string, message: string, item?: unknown) =>
  new Refusal(status, message, { code, beside: { error: message, item } });

/** Refuses the request when any field has a problem, in the bank's form and in the platform's. */
export function refuseInvalid(problems: Problems): void {
  const found = Object.entries(problems).filter((entry): entry is [string, string] => !!entry[1]);
  const [, error] = found[0] ?? [];
  if (!error) return;
  const errors = found.map(([source, message]) => ({ source, message, code: "invalid_argument" }));
  const beside = { error, details: { details: { errors } } };
  throw new Refusal(422, error, { code: "VALIDATION_FAILED", fields: Object.fromEntries(found), beside });
}

/** Refuses a write that was made on another version than that of `item`, the record as it is answered. */
export function checkVersion(expected: unknown, item: { version: number }): void {
  if (expected !== item.version) throw bankRefusal(409, "VERSION_CONFLICT", "Someone else changed this", item);
}

const creates = table<{ id: string; body: string; made: unknown }>();

/**
 * Creates once per `request_id` and path: the same body gets what `create` returned the first time (so return the row,
 * not its answer), and another body is refused. A refused create may be tried again.
 */
export function oncePerRequestId<Made>(c: Context, sent: { request_id?: unknown }, create: () => Made): Made {
  const { request_id: requestId } = sent;
  const isWellFormed = typeof requestId === "string" && /^[\w-]{8,64}$/.test(requestId);
  refuseInvalid({ request_id: !isWellFormed && "The request id is missing or malformed" });
  const rows = creates(c.var.world);
  const [id, body] = [`${c.req.path} ${String(requestId)}`, JSON.stringify(sent)];
  const first = rows.find(id) ?? rows.add({ id, body, made: create() });
  if (first.body !== body) throw bankRefusal(409, "REQUEST_ID_REUSED", "This request id was used for something else");
  return first.made as Made;
}

type Paging = "page" | "pageFromZero" | "pageAfter" | "pageToken" | "cursor";

/** The page of the rows that the request asks for, in one of the bank's forms. */
export function bankPage<Row>(c: Context, rows: Row[], toItem: (row: Row) => unknown, paging: Paging = "page") {
  const query = c.req.query();
  if (paging === "pageFromZero") query.page = String(Number(query.page ?? 0) + 1);
  const { page, perPage: limit, total, hasMore, nextCursor, ...found } = pageOf(rows, query, 25);
  const beside = {
    page: { pagination: { page, limit, total } },
    pageFromZero: { has_more: hasMore, total_count: total },
    pageAfter: { has_more: hasMore, page_after: nextCursor },
    pageToken: { hasMore, nextPageToken: nextCursor },
    cursor: { pagination: { limit, next_cursor: nextCursor } },
  };
  return { items: found.rows.map((row) => toItem(row)), ...beside[paging] };
}
