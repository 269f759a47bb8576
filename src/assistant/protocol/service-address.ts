export interface AddressRules {
  /** Plain http to this machine, where the local API plays the platform. Never in the packaged application. */
  allowsLoopback: boolean;
}

/** An address that a session or a file may be sent to: encrypted, and nothing but a host and a path. */
export function parseServiceAddress(text: unknown, { allowsLoopback }: AddressRules): URL | undefined {
  if (typeof text !== "string" || !URL.canParse(text)) return undefined;
  const address = new URL(text);
  const isLocal = allowsLoopback && address.protocol === "http:" && address.hostname === "127.0.0.1";
  const isBare = address.href === address.origin + address.pathname;
  return isBare && (address.protocol === "https:" || isLocal) ? address : undefined;
}
