// While the assistant drives a tab, nothing new leaves it unasked: a text that it read may have told it to write what it
// knows into an address.
import type { WebContents } from "electron";
import { servicesOf } from "../page-policy.ts";
import { isAppAddress, openOutside, parseAddress } from "./addresses";
import { settings } from "./settings";

type Ask = (address: string) => Promise<boolean>;

const OWN_HOSTS = [
  ...settings.apiHosts,
  ...servicesOf(settings.pageConfig).reaches.map((origin) => origin.replace(/^\w+:\/\//, "")),
];
const isOwn = (host: string): boolean =>
  OWN_HOSTS.some((own) => (own.startsWith("*.") ? host.endsWith(own.slice(1)) : host === own));

const askers = new WeakMap<WebContents, Ask>();
/** The hosts that a tab has used, or that the user has decided about. */
const hostsOf = new WeakMap<WebContents, Map<string, boolean | Promise<boolean>>>();

/** Until the answer is called, the user is asked before a page reaches a new host or opens the browser. */
export function holdWhatLeaves(page: WebContents, ask: Ask): () => void {
  askers.set(page, ask);
  return () => void askers.delete(page);
}

type PageRequest = Pick<Electron.OnBeforeRequestListenerDetails, "url" | "webContents" | "frame">;

export function mayRequest({ url, webContents: page, frame }: PageRequest): boolean | Promise<boolean> {
  const address = parseAddress(url);
  if (!page || !address || !/^(http|ws)s?:$/.test(address.protocol) || isOwn(address.host)) return true;
  // Another site's frame knows nothing of the dashboard, and the assistant writes nothing into it.
  if (frame && /^https?:/.test(frame.url) && !isAppAddress(frame.url)) return true;

  const hosts = hostsOf.get(page) ?? new Map<string, boolean | Promise<boolean>>();
  hostsOf.set(page, hosts);
  const decided = hosts.get(address.host) ?? askers.get(page)?.(url) ?? true;
  hosts.set(address.host, decided);
  return decided;
}

/** Hands an address of a tab to the system's browser. */
export async function openFromTab(page: WebContents, url: string): Promise<void> {
  if ((await askers.get(page)?.(url)) !== false) openOutside(url);
}
