/** The normalised address, or null when the text isn't one absolute address of an allowed protocol. */
export function toWebAddress(text: string, protocols: readonly string[] = ["https:", "http:"]): string | null {
  const trimmed = text.trim();
  if (!trimmed || /\s/.test(trimmed) || !URL.canParse(trimmed)) return null;
  const address = new URL(trimmed);
  return protocols.includes(address.protocol) ? address.href : null;
}

export const toSecureWebAddress = (text: string): string | null => toWebAddress(text, ["https:"]);

/** Opens only secure addresses, and tells whether it did. */
export function openWebAddress(text: string): boolean {
  const address = toSecureWebAddress(text);
  if (!address) return false;
  window.open(address, "_blank", "noopener,noreferrer");
  return true;
}
