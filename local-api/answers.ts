import type { Context } from "hono";
import type { ContentfulStatusCode } from "hono/utils/http-status";

/** A request that the API refuses; thrown by a route, answered in the form that every client of the pages reads. */
export class Refusal extends Error {
  constructor(
    readonly status: ContentfulStatusCode,
    message: string,
    readonly more: {
      code?: string;
      /** Refused fields with their messages. */
      fields?: Record<string, string>;
      /** The server's current copy, where somebody else changed the record. */
      data?: unknown;
      /** Further fields of the body. */
      beside?: Record<string, unknown>;
    } = {},
  ) {
    super(message);
  }
}

/** The language that the user's browser asks for first, such as "de-AT". */
export const languageFor = (c: Context): string =>
  /^[a-z]{2,3}(-[A-Z]{2})?\b/.exec(c.req.header("Accept-Language") ?? "")?.[0] ?? "en-GB";

/** Each field's message, or nothing where the field is good. */
export type Problems = Record<string, string | false | null | undefined>;

/** Refuses the request when any field has a problem. */
export function refuseFields(problems: Problems): void {
  const found = Object.entries(problems).filter((entry): entry is [string, string] => !!entry[1]);
  if (found.length) throw new Refusal(422, "Validation failed", { fields: Object.fromEntries(found) });
}

export function refuse(c: Context, { status, message, more }: Refusal): Response {
  const { code = codes[status] ?? "error", fields, data, beside } = more;
  const items = Object.entries(fields ?? {}).map(([field, details]) => ({
    code: "validation_failed",
    status,
    details,
    meta: { field },
  }));
  const general = { code, status, details: message, meta: { message, status, error: code, data } };
  return c.json(
    { message, code, ...(data !== undefined && { data }), ...beside, errors: items.length ? items : [general] },
    status,
  );
}

const codes: Partial<Record<number, string>> = {
  401: "unauthorized",
  403: "forbidden",
  404: "not_found",
  409: "version_conflict",
  422: "validation_failed",
  429: "rate_limited",
};

export interface Resource {
  type: string;
  id: string;
  attributes: Record<string, unknown>;
  relationships?: Record<string, { data: unknown }>;
}

/** A record as a JSON:API resource. */
export function toResource(type: string, row: { id: string }, relationships?: Resource["relationships"]): Resource {
  const { id, ...attributes } = row;
  return { type, id, attributes, ...(relationships && { relationships }) };
}

/** The attributes of a JSON:API body, or the body itself where a plain object was sent. */
export async function readAttributes<Values = Record<string, unknown>>(c: Context): Promise<Values> {
  // Read as text, a form's files are broken for whoever reads them next.
  const isForm = c.req.header("Content-Type")?.startsWith("multipart/");
  const body = (isForm ? {} : await c.req.json().catch(() => ({}))) as Record<string, unknown>;
  const data = (body.data ?? body) as Record<string, unknown>;
  return (data.attributes ?? data) as Values;
}
