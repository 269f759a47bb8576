import { buildApiAddress, type QueryParams } from "./address";
import { failureMessage, transportErrorDetails } from "./failures";
import { dashboardHeaders } from "./headers";
import { dropRefusedSession, sendToApi } from "./send";

export interface ClientAnswer<Data> {
  data: Data;
  status: number;
  headers: Headers;
}

/** A request that was refused (with the server's answer under `response`) or never answered (without). */
export class ClientError extends Error {
  override name = "ClientError";
  constructor(
    message: string,
    readonly response?: ClientAnswer<unknown>,
    options?: ErrorOptions,
  ) {
    super(message, options);
  }

  get code(): "request_failed" | undefined {
    return this.response ? undefined : "request_failed";
  }
}

export interface ClientOptions {
  params?: QueryParams;
  headers?: HeadersInit;
  signal?: AbortSignal;
  /** Keeps a 401 answer, which is then the caller's own failure, from ending the session. */
  skipUnauthorizedRedirect?: boolean;
  responseType?: "json" | "blob" | "text";
}

const JSON_TYPE = "application/json";

async function send<Data>(
  method: string,
  path: string,
  body: unknown,
  { params, headers, signal, skipUnauthorizedRedirect, responseType = "json" }: ClientOptions = {},
): Promise<ClientAnswer<Data>> {
  const sent = dashboardHeaders(headers, JSON_TYPE);
  const ready = body === undefined || typeof body === "string" || body instanceof FormData || body instanceof Blob;
  // The browser writes a form's own type, with the boundary between its parts.
  if (body instanceof FormData || body === undefined) sent.delete("Content-Type");
  const answer = await sendToApi(buildApiAddress(`/api/${path.replace(/^\//, "")}`, params), {
    method,
    headers: sent,
    signal,
    body: ready ? body : JSON.stringify(body),
  }).catch((cause: unknown) => {
    if (signal?.aborted) throw cause;
    throw new ClientError(transportErrorDetails.request_failed, undefined, { cause });
  });
  const result = { status: answer.status, headers: answer.headers };
  if (!answer.ok) {
    if (answer.status === 401 && !skipUnauthorizedRedirect) dropRefusedSession(sent);
    // A refusal is read as JSON even where a file was asked for.
    const response = { ...result, data: await read(answer) };
    throw new ClientError(failureMessage({ response }), response);
  }
  return { ...result, data: (await read(answer, responseType)) as Data };
}

async function read(answer: Response, type = "json"): Promise<unknown> {
  if (type === "blob") return answer.blob();
  const text = await answer.text();
  if (type === "text" || !text) return text || undefined;
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}

/** The HTTP client for paths relative to the API, with or without a leading slash: "me/walkthroughs". */
export const apiClient = {
  get: <Data>(path: string, options?: ClientOptions) => send<Data>("GET", path, undefined, options),
  post: <Data>(path: string, body?: unknown, options?: ClientOptions) => send<Data>("POST", path, body, options),
  put: <Data>(path: string, body?: unknown, options?: ClientOptions) => send<Data>("PUT", path, body, options),
  patch: <Data>(path: string, body?: unknown, options?: ClientOptions) => send<Data>("PATCH", path, body, options),
  delete: <Data>(path: string, options: ClientOptions & { data?: unknown } = {}) =>
    send<Data>("DELETE", path, options.data, options),
};
