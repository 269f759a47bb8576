import { buildApiAddress, type QueryParams } from "./address";
import { dashboardHeaders, keepSessionHeader } from "./headers";
import type { ApiErrorItem } from "./json-api";

/** A refused request of `apiFetch`: the server's error items and the answer's status. */
export class ApiErrorList extends Error {
  override name = "ApiErrorList";
  constructor(
    readonly errors: ApiErrorItem[],
    readonly status: number,
  ) {
    super(errors[0]?.details ?? errors[0]?.message ?? `The request failed (${status}).`);
  }
}

export const hasApiStatus = (failure: unknown, status: number): boolean =>
  failure instanceof ApiErrorList && failure.status === status;

interface FetchOptions {
  method?: string;
  body?: string;
  params?: QueryParams;
  signal?: AbortSignal;
}

export function apiFetch(path: string, options: FetchOptions & { parse: "raw" }): Promise<Response>;
export function apiFetch<Body>(path: string, options?: FetchOptions): Promise<Body>;
export async function apiFetch(path: string, options: FetchOptions & { parse?: "raw" } = {}): Promise<unknown> {
  const { params, parse, ...rest } = options;
  const answer = await fetch(buildApiAddress(path, params), {
    ...rest,
    credentials: "include",
    headers: dashboardHeaders(),
  });
  keepSessionHeader(answer);
  if (!answer.ok) {
    const body = (await answer.json().catch(() => null)) as { errors?: ApiErrorItem[] } | null;
    throw new ApiErrorList(body?.errors ?? [], answer.status);
  }
  if (parse === "raw") return answer;
  return answer.status === 204 ? undefined : answer.json();
}
