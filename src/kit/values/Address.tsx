/**
 * Puts the parts of an address into one line of text, as a string or inside a span; `type` decides
 * which parts appear.
 */
type Part = string | number | null | undefined;

interface AddressFields {
  displayName?: Part;
  streetNumber?: Part;
  street?: Part;
  city?: Part;
  state?: Part;
  postalCode?: Part;
  country?: Part;
}

type AddressType = "simple" | "medium" | "full";

/**
 * Drops null, undefined, empty text and the number 0, so a missing part leaves no stray separator.
 */
const join = (separator: string, ...parts: Part[]) => parts.filter(Boolean).join(separator);

export function formatAddress(address: AddressFields, type: AddressType = "simple"): string {
  const { displayName, streetNumber, street, city, state, postalCode, country } = address;
  // Number 5, street "Main St" and city "Springfield" alone give "5 Main St, Springfield".
  if (type === "full") {
    return join(", ", displayName, join(" ", streetNumber, street), join(" ", city, state, postalCode), country);
  }
  if (type === "medium") return join(", ", displayName, streetNumber, postalCode, city);
  return join(", ", displayName, city);
}

export function Address({ type, className, ...address }: AddressFields & { type?: AddressType; className?: string }) {
  return <span className={className}>{formatAddress(address, type)}</span>;
}
