import { buildApiAddress, type QueryParams } from "./address";
import { dashboardHeaders, keepSessionHeader } from "./headers";

export interface ApiErrorItem {
  code?: string;
  details?: string;
  message?: string;
  status?: number | string;
  meta?: Record<string, unknown>;
}

export const transportErrorDetails = {
  request_failed: "We couldn't reach the server. Please check your connection and try again.",
  unexpected: "Something isn't quite right. Please try again.",
} as const;

export type FieldErrors = Record<string, string>;

/** The failure of a request: the server's own error items, or one of the transport's. */
export class ApiError extends Error {
  override name = "ApiError";
  readonly errors: ApiErrorItem[];

  constructor(errors: ApiErrorItem | ApiErrorItem[]) {
    const list = Array.isArray(errors) ? errors : [errors];
    super(list[0]?.details ?? list[0]?.message ?? transportErrorDetails.unexpected);
    this.errors = list;
  }

  static fromResponse(body: { errors?: ApiErrorItem[] }): ApiError {
    return new ApiError(body.errors ?? []);
  }

  /** The messages by field that a form shows beside its fields; undefined when no field was refused. */
  get toFieldErrors(): FieldErrors | undefined {
    const found = this.errors.flatMap((item) => {
      const field = item.meta?.field;
      return typeof field === "string" && item.details ? [[field, item.details] as const] : [];
    });
    return found.length ? Object.fromEntries(found) : undefined;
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

export interface JsonApiDocument<Data> {
  data: Data;
  meta?: Record<string, unknown>;
}

export interface JsonApiOptions extends Omit<RequestInit, "body"> {
  body?: string;
  params?: QueryParams;
}

/** Sends a request to a path under the API base, such as "/api/tours"; nothing comes back of a 204 answer. */
export async function jsonApiRequest<Data = JsonApiRecord>(
  path: string,
  options?: JsonApiOptions | null,
): Promise<JsonApiDocument<Data>> {
  const { params, headers, ...rest } = options ?? {};
  const answer = await fetch(buildApiAddress(path, params), {
    credentials: "include",
    ...rest,
    headers: dashboardHeaders(headers),
  }).catch(() => {
    throw new ApiError({ code: "request_failed", details: transportErrorDetails.request_failed });
  });
  keepSessionHeader(answer);
  if (!answer.ok) throw await failureOf(answer);
  const body: unknown = answer.status === 204 ? undefined : await answer.json();
  return deserializeJsonApi(body) as JsonApiDocument<Data>;
}

async function failureOf(answer: Response): Promise<ApiError> {
  try {
    return ApiError.fromResponse((await answer.json()) as { errors?: ApiErrorItem[] });
  } catch {
    return new ApiError({ status: answer.status, code: "unexpected", details: transportErrorDetails.unexpected });
  }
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
