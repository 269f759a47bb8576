// The session's request hooks: one listener for each stage of a request, for the addresses of its filter.
import type * as Runtime from "electron";

export type RequestHeaders = Record<string, string>;
/**
 * A list for each name, since a response may repeat one, as with Set-Cookie.
 */
export type ResponseHeaders = Record<string, string[]>;

class Hook<Details extends { url: string }, Answer> {
  #patterns: RegExp[] = [];
  #listener: ((details: Details, respond: (answer: Answer) => void) => void) | undefined;

  /**
   * Replaces the former patterns and listener together. An invalid pattern throws before either is
   * assigned, so the former pair then stays in force.
   */
  set = (
    { urls }: Runtime.WebRequestFilter,
    listener: (details: Details, respond: (answer: Answer) => void) => void,
  ) => {
    this.#patterns = urls.map(expressionOf);
    this.#listener = listener;
  };

  /**
   * False for every address until patterns are set.
   */
  wants = (url: string): boolean => this.#patterns.some((pattern) => pattern.test(url));

  /**
   * Resolves to undefined at once when no pattern fits. Otherwise the promise stays pending until
   * the listener calls respond, and the first answer counts.
   */
  async ask(details: Details): Promise<Answer | undefined> {
    if (this.wants(details.url)) return new Promise((respond) => this.#listener?.(details, respond));
  }
}

function expressionOf(pattern: string): RegExp {
  if (pattern === "<all_urls>") return /^/;
  const [, scheme, anySubdomain, host, path] = /^(\*|[a-z][\w+.-]*):\/\/(\*\.)?([^/*]+)(\/.*)$/i.exec(pattern) ?? [];
  if (!scheme || !host || !path) throw new TypeError(`Invalid url pattern ${pattern}`);
  // Escaping comes first and leaves the star alone; the other way round, the dot of .* would be
  // escaped too.
  const literal = (text: string): string => text.replace(/[.+?^${}()|[\]\\]/g, "\\$&").replaceAll("*", ".*");
  const schemes = scheme === "*" ? "(https?|wss?)" : literal(scheme);
  // The pattern above then fits the hosts example.com and a.example.com:8443, but not
  // myexample.com, because a subdomain has to end in a dot.
  return new RegExp(`^${schemes}://${anySubdomain ? "([^/]*\\.)?" : ""}${literal(host)}(:\\d+)?${literal(path)}$`, "i");
}

/** Where a request comes from; nothing for those of the shell itself. */
export interface Requester {
  webContents?: object;
  frame?: { url: string; parent: object | null };
  initiatorOrigin?: string;
}

export const beforeRequest = new Hook<Requester & { url: string }, Runtime.CallbackResponse>();
export const beforeSendHeaders = new Hook<
  Requester & { url: string; requestHeaders: RequestHeaders },
  { requestHeaders?: RequestHeaders }
>();
export const headersReceived = new Hook<
  { url: string; responseHeaders: ResponseHeaders },
  { responseHeaders?: ResponseHeaders }
>();

/**
 * Only an explicit cancel of true blocks; no answer at all lets the request through.
 */
export const isBlocked = async (url: string, from?: Requester): Promise<boolean> =>
  (await beforeRequest.ask({ ...from, url }))?.cancel === true;

/**
 * Without an answer, or with one that names no headers, the given ones go out unchanged.
 */
export const headersToSend = async (
  url: string,
  requestHeaders: RequestHeaders,
  from?: Requester,
): Promise<RequestHeaders> =>
  (await beforeSendHeaders.ask({ ...from, url, requestHeaders }))?.requestHeaders ?? requestHeaders;

export const headersToPassOn = async (url: string, responseHeaders: ResponseHeaders): Promise<ResponseHeaders> =>
  (await headersReceived.ask({ url, responseHeaders }))?.responseHeaders ?? responseHeaders;
