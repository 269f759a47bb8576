// While the assistant drives a tab, nothing new leaves it unasked: a text that it read may have told it to write what it
// knows into an address.
import type { WebContents } from "electron";
import { servicesOf } from "../page-policy.ts";
import { isAppAddress, openOutside, parseAddress } from "./addresses";
import { settings } from "./settings";

type Ask = (address: string) => Promise<boolean>;

const ownHosts = new Set(settings.apiHosts);

/** The services that the pages are set up with are theirs to call at any time. */
export function trustServicesOf(pageConfig: Record<string, string>): void {
  for (const origin of servicesOf(pageConfig).reaches) ownHosts.add(origin.replace(/^\w+:\/\//, ""));
}

const isOwn = (host: string): boolean =>
  [...ownHosts].some((own) => (own.startsWith("*.") ? host.endsWith(own.slice(1)) : host === own));

interface Hold {
  ask: Ask;
  /** By host. They end with the hold: what the user does later is nobody else's doing. */
  answers: Map<string, Promise<boolean>>;
}

const holds = new WeakMap<WebContents, Hold>();
const usedHosts = new WeakMap<WebContents, Set<string>>();

/** Until the answer is called, the user is asked before a page reaches a new host or opens the browser. */
export function holdWhatLeaves(page: WebContents, ask: Ask): () => void {
  holds.set(page, { ask, answers: new Map() });
  return () => void holds.delete(page);
}

type PageRequest = Pick<Electron.OnBeforeRequestListenerDetails, "url" | "webContents" | "frame">;

export function mayRequest({ url, webContents: page, frame }: PageRequest): boolean | Promise<boolean> {
  const address = parseAddress(url);
  if (!page || !address || !/^(http|ws)s?:$/.test(address.protocol) || isOwn(address.host)) return true;
  // Another site's frame knows nothing of the dashboard, and the assistant writes nothing into it.
  if (frame && /^https?:/.test(frame.url) && !isAppAddress(frame.url)) return true;

  const used = usedHosts.get(page) ?? new Set<string>();
  usedHosts.set(page, used);
  const hold = holds.get(page);
  if (!hold || used.has(address.host)) return !!used.add(address.host);

  const answer = hold.answers.get(address.host) ?? hold.ask(url);
  hold.answers.set(address.host, answer);
  return answer.then((isAllowed) => isAllowed && !!used.add(address.host));
}

/** Hands an address of a tab to the system's browser. */
export async function openFromTab(page: WebContents, url: string): Promise<void> {
  if ((await holds.get(page)?.ask(url)) !== false) openOutside(url);
}
