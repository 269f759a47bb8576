import { tabStorage } from "../../kit/browser/stored";
import { isBootLoaderPresent } from "../boot-loader";
import { buildApiAddress } from "./address";
import { dashboardHeaders, mediaTypeOf } from "./headers";
import { SESSION_COOKIE } from "./session-cookie";

/** How long a request may take, its answer included, unless it sends or fetches a file or a stream. */
export const DEADLINE_MS = 30_000;
/** An answer that nobody has read by then is out of date. */
const KEPT_MS = 10_000;

interface EarlyAnswer {
  session: string | null;
  askedAt: number;
  answer: Promise<Response>;
}

// The boot page asks, with a copy of this module, long before the code that reads the answers has arrived.
const page: typeof globalThis & { __ksrEarlyAnswers?: Map<string, EarlyAnswer> } = globalThis;

/** Asks for what the page will surely read: the same request as `apiClient.get` sends. */
export function askEarly(path: string): void {
  const answers = (page.__ksrEarlyAnswers ??= new Map());
  const address = buildApiAddress(path);
  if (answers.has(address)) return;
  const headers = dashboardHeaders({}, mediaTypeOf("GET", path));
  headers.delete("Content-Type");
  const answer = fetch(address, { credentials: "include", headers, signal: AbortSignal.timeout(DEADLINE_MS) });
  answers.set(address, { session: headers.get(SESSION_COOKIE), askedAt: Date.now(), answer });
  // Whoever comes after a failure asks again.
  const forget = () => answers.delete(address);
  answer.then(({ ok }) => ok || forget(), forget);
}

/** The answer to a question that was asked early: once, and only as long as nothing can have changed it. */
export function takeEarlyAnswer(address: string, { method = "GET", headers }: RequestInit) {
  const answers = page.__ksrEarlyAnswers;
  const early = answers?.get(address);
  if (method === "GET") answers?.delete(address);
  else {
    answers?.clear();
    isStarting = false;
  }
  const isSame = method === "GET" && new Headers(headers).get(SESSION_COOKIE) === early?.session;
  return isSame && Date.now() - early.askedAt < KEPT_MS ? early.answer : undefined;
}

const FIRST_READS = "ks-first-reads";
const firstReads = new Set<string>();
let isStarting = false;

/**
 * Notes from now on what the page reads before it shows anything: loaded anew, it will read the same. What follows a
 * change is asked after it then too.
 */
export const noteFirstReads = (): void => void (isStarting = true);

export function noteFirstRead(address: string): void {
  if (!isStarting || !isBootLoaderPresent()) return;
  firstReads.add(address.replace(buildApiAddress(""), "/"));
  tabStorage.write(FIRST_READS, JSON.stringify([location.pathname, ...firstReads]));
}

/** They may name whom its user has searched for. */
export const forgetFirstReads = (): void => tabStorage.remove(FIRST_READS);

/** Asks early for what this page read at its last start in this tab. */
export function askFirstReads(): void {
  const noted = tabStorage.readJson(FIRST_READS);
  const [pathname, ...paths] = Array.isArray(noted) ? noted.map(String) : [];
  if (pathname === location.pathname) paths.forEach(askEarly);
}
