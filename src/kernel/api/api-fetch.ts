import { buildApiAddress, type QueryParams } from "./address";
import { failureMessage, failureStatus, refusalItems, saysSessionExpired, type ApiErrorItem } from "./failures";
import { dashboardHeaders } from "./headers";
import { askApi, dropRefusedSession, type Question } from "./send";

/** A refused request of `apiFetch`: the server's error items and the answer's status. */
export class ApiErrorList extends Error {
  override name = "ApiErrorList";
  constructor(
    readonly errors: ApiErrorItem[],
    readonly status: number,
  ) {
    super(failureMessage({ errors, status }));
  }
}

/** Whether a request of any transport was refused with this HTTP status. */
export const hasApiStatus = (failure: unknown, status: number): boolean => failureStatus(failure) === status;

interface FetchOptions extends Pick<Question, "deadline"> {
  method?: string;
  body?: string | FormData;
  params?: QueryParams;
  headers?: HeadersInit;
  signal?: AbortSignal;
}

export function apiFetch(path: string, options: FetchOptions & { parse: "raw" }): Promise<Response>;
export function apiFetch<Body>(path: string, options?: FetchOptions): Promise<Body>;
export async function apiFetch(path: string, options: FetchOptions & { parse?: "raw" } = {}): Promise<unknown> {
  const { params, parse, headers: own, ...rest } = options;
  const headers = dashboardHeaders(own);
  // The browser writes a form's own type, with the boundary between its parts.
  if (rest.body instanceof FormData) headers.delete("Content-Type");
  const { answer, body } = await askApi(buildApiAddress(path, params), { ...rest, headers, read: parse });
  if (!answer.ok) {
    const errors = refusalItems(body, answer.status);
    if (saysSessionExpired(errors)) dropRefusedSession(headers);
    throw new ApiErrorList(errors, answer.status);
  }
  return parse === "raw" ? answer : body;
}
