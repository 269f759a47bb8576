import { buildApiAddress, type QueryParams } from "./address";
import { getCookie, SESSION_COOKIE } from "./cookies";
import { noteFirstRead } from "./early-answers";
import { failureMessage, failureStatus } from "./failures";
import { dashboardHeaders, mediaTypeOf, plainHeaders } from "./headers";
import { keepLetter } from "./letters";
import { isVersionName, readRecord } from "./loose-values";
import { withRequestKey } from "./request-key";
import { asksForSecondFactor, awaitsSecondFactor, namesSignedIn, tellSecondFactor } from "./second-factor";
import { askApi, dropRefusedSession, NetworkError, type Question } from "./send";

export interface ClientAnswer<Data> {
  data: Data;
  status: number;
  headers: Headers;
}

/** A request that was refused (with the server's answer under `response`) or never answered (without). */
export class ClientError extends Error {
  override name = "ClientError";
  /** As in `NetworkError`. */
  readonly isHarmless: boolean;
  /** An earlier try of the same letter lost its answer. */
  readonly isSentAgain: boolean;
  /** The write said which version of its record it goes by, so that a 409 tells of a newer one. */
  readonly namesVersion: boolean;
  constructor(
    message: string,
    readonly response?: ClientAnswer<unknown>,
    {
      isHarmless = false,
      isSentAgain = false,
      namesVersion = false,
      ...options
    }: ErrorOptions & { isHarmless?: boolean; isSentAgain?: boolean; namesVersion?: boolean } = {},
  ) {
    super(message, options);
    this.isHarmless = isHarmless;
    this.isSentAgain = isSentAgain;
    this.namesVersion = namesVersion;
  }

  get code(): "request_failed" | undefined {
    return this.response ? undefined : "request_failed";
  }
}

export interface ClientOptions extends Pick<Question, "deadline" | "keepalive"> {
  params?: QueryParams;
  headers?: HeadersInit;
  signal?: AbortSignal;
  /** Keeps a 401 answer, which is then the caller's own failure, from ending the session. */
  skipUnauthorizedRedirect?: boolean;
  responseType?: "json" | "blob" | "text";
  /** It sends somebody an email or a text (letters.ts). */
  isLetter?: boolean;
  /** For a letter that the server writes: what it tells of, such as the times of shifts. */
  tells?: unknown;
  /** A POST that has a request key carries it as `request_key`, too. What goes by a link does so unless this is false. */
  keyInBody?: boolean;
}

type Sender = "user" | "link";

/** In its address, or in its body: a document has the fields in `data`, among its attributes or beside them. */
function namesVersion(address: string, body: unknown): boolean {
  const asked = Object.fromEntries(new URLSearchParams(address.split("?")[1]));
  const fields = body instanceof FormData ? Object.fromEntries(body) : readRecord(body);
  const data = readRecord(fields.data);
  return Object.entries({ ...asked, ...fields, ...data, ...readRecord(data.attributes) }).some(
    ([name, value]) => isVersionName(name) && value !== null && value !== undefined,
  );
}

function contentOf(body: unknown): BodyInit | undefined {
  const isReady = body === undefined || typeof body === "string" || body instanceof FormData || body instanceof Blob;
  return isReady ? body : JSON.stringify(body);
}

async function send<Data>(
  sender: Sender,
  method: string,
  path: string,
  body: unknown,
  options: ClientOptions = {},
): Promise<ClientAnswer<Data>> {
  const { params, headers, signal, skipUnauthorizedRedirect, responseType, deadline, keepalive, tells } = options;
  const type = body instanceof FormData ? "application/json" : mediaTypeOf(method, path);
  const sent = (sender === "user" ? dashboardHeaders : plainHeaders)(headers, type);
  const isRead = method === "GET";
  const isKeyed = method === "POST" && (options.keyInBody ?? sender === "link") && sent.has("Idempotency-Key");
  // The browser writes a form's own type, with the boundary between its parts.
  if (body instanceof FormData || (body === undefined && !isKeyed)) sent.delete("Content-Type");
  const address = buildApiAddress(`/api/${path.replace(/^\//, "")}`, params);
  if (isRead && sender === "user" && !headers) noteFirstRead(address);
  const letter = method === "POST" && options.isLetter ? keepLetter(path, sent, body, tells) : undefined;
  // A letter may have got its earlier key back.
  const content = contentOf(isKeyed ? withRequestKey(body, sent.get("Idempotency-Key")!) : body);
  const { answer, body: data } = await askApi(address, {
    method,
    headers: sent,
    credentials: sender === "user" ? "include" : "omit",
    // Browsers keep a 410 for good, but a form that was closed may be open again.
    cache: sender === "link" ? "no-cache" : undefined,
    signal,
    deadline,
    keepalive,
    read: responseType,
    body: content,
  }).catch((cause: unknown) => {
    if (!(cause instanceof NetworkError)) throw cause;
    throw new ClientError(cause.message, undefined, { cause, isHarmless: cause.isHarmless });
  });
  const response = { status: answer.status, headers: answer.headers, data: data as Data };
  if (answer.ok) {
    letter?.settle();
    return response;
  }
  const mayHaveEnded = answer.status === 401 || (answer.status === 403 && asksForSecondFactor(response));
  const awaitsCode = mayHaveEnded && sender === "user" && !skipUnauthorizedRedirect && (await dropEndedSession(sent));
  const refusal = new ClientError(failureMessage({ response }), response, {
    isHarmless: isRead,
    isSentAgain: letter?.isSentAgain,
    namesVersion: !isRead && namesVersion(address, body),
  });
  // The page for the code opens, and says what is missing.
  if (awaitsCode) refusal.name = "AbortError";
  letter?.settle(refusal);
  throw refusal;
}

const clientOf = (sender: Sender) => ({
  get: <Data>(path: string, options?: ClientOptions) => send<Data>(sender, "GET", path, undefined, options),
  post: <Data>(path: string, body?: unknown, options?: ClientOptions) =>
    send<Data>(sender, "POST", path, body, options),
  put: <Data>(path: string, body?: unknown, options?: ClientOptions) => send<Data>(sender, "PUT", path, body, options),
  patch: <Data>(path: string, body?: unknown, options?: ClientOptions) =>
    send<Data>(sender, "PATCH", path, body, options),
  delete: <Data>(path: string, options: ClientOptions & { data?: unknown } = {}) =>
    send<Data>(sender, "DELETE", path, options.data, options),
});

/** The HTTP client for paths relative to the API, with or without a leading slash: "me/walkthroughs". */
export const apiClient = clientOf("user");

/**
 * The same for pages that a link opens. Whoever is signed in on this device stays out of it: no request carries their
 * session or an affiliate, and a 401 ends nothing.
 */
export const linkClient = clientOf("link");

/** What has become of each session, while that is being asked: a page may have many requests refused at once. */
const asked = new Map<string | null, Promise<"ended" | "awaitsCode" | false>>();

/**
 * A 401 may also mean that the user may not do just this. A session that has ended can't even tell whose it is, and one
 * that awaits its second factor stays. Returns whether it does.
 */
export async function dropEndedSession(sent: Headers): Promise<boolean> {
  const session = sent.get(SESSION_COOKIE);
  if (session !== getCookie(SESSION_COOKIE)) return false;
  const ask = () =>
    apiClient
      .get("auth", { skipUnauthorizedRedirect: true })
      .then(
        (answer) => {
          if (namesSignedIn(answer)) return false;
          return asksForSecondFactor(answer) ? "awaitsCode" : readRecord(answer.data).data === null && "ended";
        },
        (refusal: unknown) => (awaitsSecondFactor(refusal) ? "awaitsCode" : failureStatus(refusal) === 401 && "ended"),
      )
      .finally(() => asked.delete(session));
  if (!asked.has(session)) asked.set(session, ask());
  const state = await asked.get(session);
  if (state === "ended") dropRefusedSession(sent);
  if (state === "awaitsCode") tellSecondFactor();
  return state === "awaitsCode";
}
