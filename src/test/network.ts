// The way between the pages and the local API in a screen test.
import { expect, onTestFinished, vi } from "vitest";
import { careOfSubmittedForm } from "@/kernel/form/submitted-form";
import { getCookie, SESSION_COOKIE, setCookie } from "@/kernel/api/cookies";
import { refuse, Refusal } from "../../local-api/answers.ts";
import { namedIn, strangeIn } from "../../local-api/named-requests.ts";
import { createApi } from "../../local-api/server.ts";
import type { World } from "../../local-api/world.ts";

/** A part of the method and address, such as "POST /api/events/101/notes", or a pattern for them. */
type Asked = string | RegExp;

export interface Failure {
  /** 0 is a lost connection. 500 when left out. */
  status?: Refusal["status"] | 0;
  message?: string;
  code?: string;
  /** Refused fields with their messages. */
  fields?: Record<string, string>;
  /** What else the refusal tells, such as whose link has closed. */
  data?: object;
  /** How many requests fail. A read is tried again once by itself, so it takes 2 to fail one with 0 or 5xx. */
  times?: number;
  /** The API carries the request out, and only its answer is lost. */
  isCarriedOut?: boolean;
}

export interface Network {
  /** Fails the next request of a kind, before it reaches the API. */
  failNext: (asked: Asked, failure?: Failure) => void;
  /** Answers requests of a kind with this body, as another server might. */
  answerWith: (asked: Asked, body: object) => void;
  /** Keeps requests of a kind waiting until the function that it answers is called. */
  hold: (asked: Asked) => () => void;
  /** The bodies of the requests of a kind so far, parsed where they are JSON. */
  sent: (asked: Asked) => unknown[];
}

const matches = (asked: Asked, line: string) => (typeof asked === "string" ? line.includes(asked) : asked.test(line));

/** What a form that changes a saved record lacks for two people who do so at once. */
function missingFor(method: string, body: unknown): string[] {
  const form = careOfSubmittedForm();
  // What it has just made is nobody else's yet.
  if (form && method === "POST") Object.assign(form, { looksFirst: true, findsInput: true });
  if (!form || !/PATCH|PUT/.test(method)) return [];
  const namesVersion = /"\w*(version|revision|updated_?at)"/i.test(JSON.stringify(body) ?? "");
  return [
    ...(form.looksFirst || namesVersion ? [] : ["its form lacks `now`"]),
    ...(form.findsInput ? [] : ["its form lacks `draftPlace`"]),
  ];
}

/** What an event's clocks show travels as "2027-02-01 10:00", not as a date field writes it. */
const fieldTimesIn = (value: unknown, name = "the body"): string[] =>
  typeof value === "object" && value
    ? Object.entries(value).flatMap(([key, each]) => fieldTimesIn(each, key))
    : /^\d{4}-\d\d-\d\dT[\d:.]+$/.test(String(value))
      ? [`${name} is "${String(value)}"`]
      : [];

/** As much of `EventSource` as the pages use. It doesn't connect again by itself. */
class EventStream extends EventTarget {
  #reader?: ReadableStreamDefaultReader<Uint8Array>;
  #isClosed = false;

  constructor(address: string) {
    super();
    this.#read(address).catch(() => this.dispatchEvent(new Event("error")));
  }

  close(): void {
    this.#isClosed = true;
    void this.#reader?.cancel();
  }

  async #read(address: string): Promise<void> {
    const { ok, body } = await fetch(address, { headers: { [SESSION_COOKIE]: getCookie(SESSION_COOKIE) ?? "" } });
    if (!ok || !body) throw new Error("The stream was refused");
    const reader = (this.#reader = body.getReader());
    if (this.#isClosed) return reader.cancel();
    this.dispatchEvent(new Event("open"));
    for (let chunk = await reader.read(); !chunk.done; chunk = await reader.read())
      for (const [, name, data] of new TextDecoder().decode(chunk.value).matchAll(/event: (.*)\ndata: (.*)/g))
        this.dispatchEvent(new MessageEvent(name!, { data }));
  }
}

export interface NetworkOptions {
  /** Answers without the fields that only the local API has. */
  sendsNamedOnly?: boolean;
  /** Carries writes out and answers them without a body. */
  answersWritesEmpty?: boolean;
}

export function connectLocalApi(world: World, { sendsNamedOnly, answersWritesEmpty }: NetworkOptions = {}): Network {
  const api = createApi(world);
  const requests: { line: string; body: unknown }[] = [];
  const failures: (Failure & { asked: Asked; times: number })[] = [];
  const otherAnswers: { asked: Asked; body: object }[] = [];
  const holds: { asked: Asked; released: Promise<void> }[] = [];
  const strange: string[] = [];

  async function answer(address: string | URL, init: RequestInit = {}): Promise<Response> {
    const url = new URL(address, location.href);
    const line = `${init.method?.toUpperCase() ?? "GET"} ${url.pathname}${url.search}`;
    requests.push({ line, body: init.body });
    const headers = new Headers(init.headers);
    const [type, body] =
      init.body instanceof FormData
        ? ["multipart/form-data", Object.fromEntries(init.body)]
        : [headers.get("Content-Type") ?? headers.get("Accept"), parsed(init.body)];
    const method = line.split(" ")[0]!;
    const found = [...strangeIn(method, url, type, body), ...missingFor(method, body), ...fieldTimesIn(body)];
    strange.push(...found.map((name) => `${line}: ${name}`));
    for (const { asked, released } of holds) if (matches(asked, line)) await released;
    init.signal?.throwIfAborted();

    const failure = failures.find(({ asked, times }) => times > 0 && matches(asked, line));
    if (failure) {
      failure.times--;
      if (failure.isCarriedOut) await api.request(url.href, init);
      return fail(failure);
    }
    const other = otherAnswers.find(({ asked }) => matches(asked, line));
    if (other) return Response.json(other.body);
    const response = await api.request(url.href, init);
    // happy-dom keeps no cookies of an answer that it didn't fetch itself.
    const session = response.headers.get(SESSION_COOKIE);
    if (session) setCookie(SESSION_COOKIE, session);
    if (answersWritesEmpty && method !== "GET" && response.ok) return new Response(null, { status: 204 });
    if (!sendsNamedOnly || !response.headers.get("Content-Type")?.includes("json")) return response;
    return Response.json(namedIn(method, url, await response.json()), response);
  }

  vi.stubGlobal("fetch", answer);
  vi.stubGlobal("EventSource", EventStream);
  vi.stubGlobal("XMLHttpRequest", UploadRequest);
  onTestFinished(() => expect(strange, "what the platform wouldn't understand, or would lose").toEqual([]));
  return {
    failNext: (asked, failure) => void failures.push({ asked, times: 1, ...failure }),
    answerWith: (asked, body) => void otherAnswers.push({ asked, body }),
    hold(asked) {
      let release = () => {};
      holds.push({ asked, released: new Promise((resolve) => (release = resolve)) });
      return release;
    },
    sent: (asked) => requests.filter(({ line }) => matches(asked, line)).map(({ body }) => parsed(body)),
  };
}

function fail({ status = 500, message = "The server failed", code, fields, data }: Failure): Response {
  if (status === 0) throw new TypeError("Failed to fetch");
  const context = { json: (body: unknown) => Response.json(body, { status }) };
  return refuse(context as Parameters<typeof refuse>[0], new Refusal(status, message, { code, fields, data }));
}

const parsed = (body: unknown): unknown => (typeof body === "string" && /^[[{]/.test(body) ? JSON.parse(body) : body);

/** As much of XMLHttpRequest as an upload uses. */
class UploadRequest {
  upload = {};
  status = 0;
  onload = () => {};
  onerror = () => {};
  onabort = () => {};
  #to = { method: "", url: "" };

  open(method: string, url: string): void {
    this.#to = { method, url };
  }
  send(body: FormData): void {
    fetch(this.#to.url, { method: this.#to.method, body }).then(({ status }) => {
      this.status = status;
      this.onload();
    }, this.onerror);
  }
  abort(): void {
    this.onabort();
  }
}
