import { buildApiAddress, type QueryParams } from "./address";
import {
  failureMessage,
  fieldErrorsOf,
  refusalItems,
  saysSessionExpired,
  transportErrorDetails,
  type ApiErrorItem,
  type FieldErrors,
} from "./failures";
import { dashboardHeaders } from "./headers";
import { askApi, dropRefusedSession, type Question } from "./send";

/** The failure of a request: the server's own error items, or one of the transport's. */
class ApiError extends Error {
  override name = "ApiError";
  readonly errors: ApiErrorItem[];

  constructor(
    items: ApiErrorItem | ApiErrorItem[],
    /** The HTTP status, where an answer came. */
    readonly status?: number,
  ) {
    const errors = [items].flat();
    super(failureMessage({ errors, status }));
    this.errors = errors;
  }

  /** The messages by field that a form shows beside its fields; undefined when no field was refused. */
  get toFieldErrors(): FieldErrors | undefined {
    return fieldErrorsOf(this);
  }
}

export interface JsonApiResource<Attributes = Record<string, unknown>> {
  id: string;
  type: string;
  attributes: Attributes;
  relationships?: Record<string, { data?: ResourceLink | ResourceLink[] | null }>;
}
interface ResourceLink {
  id: string;
  type: string;
}

/** A resource with its attributes on the record itself, and the resource as received beside them. */
export type JsonApiRecord<Attributes = Record<string, unknown>> = Attributes & {
  id: string;
  type: string;
  $original: JsonApiResource<Attributes>;
  $relationships: Record<string, JsonApiResource[]>;
};

interface JsonApiDocument<Data> {
  data: Data;
  meta?: Record<string, unknown>;
  pagination?: { limit: number; offset: number; total: number };
}

interface JsonApiOptions extends Omit<Question, "body" | "read"> {
  body?: string;
  params?: QueryParams;
}

/** Sends a request to a path under the API base, such as "/api/tours"; nothing comes back of a 204 answer. */
export async function jsonApiRequest<Data = JsonApiRecord>(
  path: string,
  options?: JsonApiOptions | null,
): Promise<JsonApiDocument<Data>> {
  const { params, headers: own, ...rest } = options ?? {};
  const headers = dashboardHeaders(own);
  const { answer, body } = await askApi(buildApiAddress(path, params), { ...rest, headers }).catch(() => {
    throw new ApiError({ code: "request_failed", details: transportErrorDetails.request_failed });
  });
  if (!answer.ok) {
    const errors = refusalItems(body, answer.status);
    if (saysSessionExpired(errors)) dropRefusedSession(headers);
    throw new ApiError(errors, answer.status);
  }
  return deserializeJsonApi(body) as JsonApiDocument<Data>;
}

const isResource = (value: unknown): value is JsonApiResource =>
  typeof value === "object" && value !== null && "attributes" in value && "type" in value;

/** Turns a JSON:API document into plain records; whatever isn't one stays as it came. */
export function deserializeJsonApi(body: unknown): unknown {
  if (typeof body !== "object" || body === null || !("data" in body)) return body;
  const { data, included } = body as { data: unknown; included?: JsonApiResource[] };
  const known = new Map((included ?? []).map((each) => [`${each.type}/${each.id}`, each]));
  const convert = (value: unknown): unknown => (isResource(value) ? toRecord(value, known) : value);
  return { ...body, data: Array.isArray(data) ? data.map(convert) : convert(data) };
}

function toRecord(resource: JsonApiResource, included: Map<string, JsonApiResource>): JsonApiRecord {
  const related = Object.entries(resource.relationships ?? {}).map(([name, { data }]) => {
    const links = Array.isArray(data) ? data : data ? [data] : [];
    return [name, links.map((link) => included.get(`${link.type}/${link.id}`) ?? { attributes: {}, ...link })];
  });
  return {
    ...resource.attributes,
    id: resource.id,
    type: resource.type,
    $original: resource,
    $relationships: Object.fromEntries(related),
  };
}
