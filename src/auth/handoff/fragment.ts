/** The parts of the window that a capture reads and rewrites. */
export interface PageAddress {
  location?: Pick<Location, "pathname" | "search" | "hash">;
  hash?: string;
  history?: Pick<History, "state" | "replaceState">;
}

export const HEX_TOKEN = /^[0-9a-f]{64}$/;
/** A token in a form of the server's own, which is only ever sent back to it. */
export const LINK_TOKEN = /^[!-~]{8,4096}$/;

export const readFragment = (hash: string): URLSearchParams => new URLSearchParams(hash.replace(/^#/, ""));

export const toAddress = ({ pathname, search }: Pick<URL, "pathname" | "search">, fragment: URLSearchParams): string =>
  pathname + search + (fragment.size ? `#${fragment}` : "");

/** Takes a parameter out of the address's fragment and gives its value; null when it isn't there. */
export function takeFromFragment(name: string, address: PageAddress = {}): string | null {
  const { location = window.location, hash = location.hash, history = window.history } = address;
  const fragment = readFragment(hash);
  const value = fragment.get(name);
  if (value === null) return null;
  fragment.delete(name);
  replaceAddress(toAddress(location, fragment), history);
  return value;
}

export function replaceAddress(address: string, history: NonNullable<PageAddress["history"]> = window.history): void {
  try {
    history.replaceState(history.state, "", address);
  } catch {
    // A sandboxed page keeps its address; the token is still good for its one use.
  }
}
