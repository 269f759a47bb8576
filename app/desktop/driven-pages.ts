// While the assistant drives a tab, nothing new leaves it unasked: a text that it read may have told it to write what it
// knows into an address.
import type { WebContents } from "electron";
import { completeAddress } from "../../src/kit/values/web-address";
import { servicesOf } from "../page-policy.ts";
import { isAppAddress, openOutside, parseAddress } from "./addresses";
import { settings } from "./settings";

type Ask = (address: string) => Promise<boolean>;

const ownHosts = new Set([...settings.apiHosts, new URL(settings.webOrigin).host]);

/** The services that the pages are set up with are theirs to call at any time. */
export function trustServicesOf(pageConfig: Record<string, string>): void {
  const { reaches, players } = servicesOf(pageConfig);
  for (const origin of [...reaches, ...players]) ownHosts.add(origin.replace(/^\w+:\/\//, ""));
}

const isOwn = (host: string): boolean =>
  [...ownHosts].some((own) => (own.startsWith("*.") ? host.endsWith(own.slice(1)) : host === own));

interface OutsideAddress {
  host: string;
  /** Without its fragment, which no server hears of, and without signs at its end, which may be the text's around it. */
  href: string;
}

function outsideAddress(url: string): OutsideAddress | undefined {
  const address = parseAddress(url);
  if (!address || !/^(http|ws)s?:$/.test(address.protocol) || isAppAddress(url) || isOwn(address.host))
    return undefined;
  return { host: address.host, href: address.href.replace(/#.*/, "").replace(/\p{P}+$/u, "") };
}

/** Pages complete an address that names no scheme, such as "elsewhere.example/cover.png" or "//elsewhere.example/a". */
const ADDRESS =
  /(?:https?:|(?<![\p{L}\p{N}_@./\\:-])[/\\]*(?:[\p{L}\p{N}-]+\.)+\p{L}{2,}(?::\d+)?[/\\?])[^\s"'<>`]+/giu;

/** Those in a text, and what a page makes of each whole line: "24/7" is an address too. */
const addressesIn = (text: string): OutsideAddress[] =>
  text.split(/[\r\n]+/).flatMap((line) => {
    const whole = outsideAddress(completeAddress(line));
    const found = (line.match(ADDRESS) ?? []).flatMap((part) => outsideAddress(completeAddress(part)) ?? []);
    return whole && tellsMoreThanHost(whole) ? [whole, ...found] : found;
  });

const tellsMoreThanHost = ({ href }: OutsideAddress): boolean => /^\w+:\/\/[^/]+\/./.test(href);
/** Not "24/7" or "and/or", which are asked about only when a page loads them after all. */
const namesSite = ({ host }: OutsideAddress): boolean => /\.[a-z][a-z\d-]*(:\d+)?$/.test(host);

interface Hold {
  ask: Ask;
  /** Addresses in the user's own message, which need no question. */
  given: OutsideAddress[];
  /** Addresses that the assistant has written into the page. */
  written: OutsideAddress[];
  /** Settles once it is known what the assistant is writing. */
  writing: Promise<void>;
  /** The last answer for each host. One question waits for the other, since a refusal holds for the whole host. */
  answers: Map<string, Promise<boolean>>;
}

const holds = new WeakMap<WebContents, Hold>();
/** The addresses that each tab has reached, by host. */
const reached = new WeakMap<WebContents, Map<string, Set<string>>>();
/** What was refused in each tab. While that is open no other tab reaches it either. */
const refused = new Map<WebContents, Set<string>>();

/** What a field held before the assistant wrote into it, and what it holds now. */
export interface WrittenText {
  before: string;
  now: string;
}

/** Until `letGo`, the user is asked before a page reaches a new host, or an address that the assistant has written. */
export function holdWhatLeaves(page: WebContents, prompt: string, ask: Ask) {
  const given = addressesIn(prompt);
  const hold: Hold = { ask, given, written: [], writing: Promise.resolve(), answers: new Map() };
  holds.set(page, hold);
  return {
    letGo: () => void holds.delete(page),
    /** What the page loads waits until the answer is called. That asks about new addresses, and tells if all may be reached. */
    startWriting() {
      let endWriting = (): void => undefined;
      hold.writing = new Promise((resolve) => (endWriting = resolve));
      // A key may load the page anew. That tells nothing before all it loads has come.
      page.once("did-navigate", endWriting);
      return async (texts: WrittenText[]): Promise<boolean> => {
        if (!page.isDestroyed()) page.off("did-navigate", endWriting);
        const added = texts.flatMap(({ before, now }) => {
          const earlier = addressesIn(before).map(({ href }) => href);
          return addressesIn(now).filter(({ href }) => !earlier.includes(href));
        });
        hold.written.push(...added);
        endWriting();
        const leading = added.filter((address) => namesSite(address) || reached.get(page)?.has(address.host));
        const answers = await Promise.all(leading.map((address) => mayReach(page, hold, address)));
        return answers.every(Boolean);
      };
    },
  };
}

export const isDriven = (page: WebContents): boolean => holds.has(page);

type PageRequest = Pick<Electron.OnBeforeRequestListenerDetails, "url" | "webContents" | "frame">;

export function mayRequest({ url, webContents: page, frame }: PageRequest): boolean | Promise<boolean> {
  const address = outsideAddress(url);
  if (!page || !address) return true;
  // Another site's frame knows nothing of the dashboard, and the assistant writes nothing into it.
  if (frame && /^https?:/.test(frame.url) && !isAppAddress(frame.url)) return true;
  if ([...refused.values()].some((addresses) => addresses.has(address.href))) return false;

  const hold = holds.get(page);
  if (hold) return hold.writing.then(() => mayReach(page, hold, address));
  remember(page, address);
  return true;
}

async function mayReach(page: WebContents, hold: Hold, wanted: OutsideAddress): Promise<boolean> {
  if (reached.get(page)?.get(wanted.host)?.has(wanted.href)) return true;
  // A page may load an address piece by piece while it is typed, which gives away no more than the whole.
  const address = hold.written.find(({ href }) => href.startsWith(wanted.href)) ?? wanted;
  const { host, href } = address;
  const isWritten = hold.written.some((each) => each.host === host);

  function isKnown(): boolean {
    const known = reached.get(page)?.get(host);
    if (!isWritten) return known !== undefined;
    return known?.has(href) || hold.given.some((each) => each.href.startsWith(href));
  }
  async function decide(isHostAllowed: boolean): Promise<boolean> {
    const isAllowed = isKnown() || (isHostAllowed && (await hold.ask(href)));
    if (isAllowed) remember(page, address);
    // The end of a run refuses what the assistant wrote, but not what a page wanted by itself.
    else if (isWritten || holds.get(page) === hold) refuse(page, address);
    return isAllowed;
  }
  if (isKnown()) return decide(true);
  const answer = (hold.answers.get(host) ?? Promise.resolve(true)).then(decide);
  hold.answers.set(host, answer);
  return answer;
}

function remember(page: WebContents, { host, href }: OutsideAddress): void {
  // It may have been refused in an earlier run.
  for (const addresses of refused.values()) addresses.delete(href);
  const hosts = reached.get(page) ?? new Map<string, Set<string>>();
  reached.set(page, hosts.set(host, (hosts.get(host) ?? new Set()).add(href)));
}

function refuse(page: WebContents, { href }: OutsideAddress): void {
  if (page.isDestroyed()) return;
  if (!refused.has(page)) page.once("destroyed", () => refused.delete(page));
  refused.set(page, (refused.get(page) ?? new Set()).add(href));
}

/** Hands an address of a tab to the system's browser. */
export async function openFromTab(page: WebContents, url: string): Promise<void> {
  if ((await holds.get(page)?.ask(url)) !== false) openOutside(url);
}
