export interface Holder {
  name: string;
  email: string;
  /** What they get, where a list gives out several things. */
  type?: string;
}

const keyOf = ({ name, email }: Holder) => `${name.trim()} ${email.trim()}`.toLowerCase();

/**
 * Those about to get something who have the same already, from an earlier list or a colleague. Whoever has no address is
 * known by name alone: what they have is listed with the address of whoever issued it.
 */
export function issuedBefore<Recipient>(
  recipients: readonly Recipient[],
  holderOf: (recipient: Recipient) => Holder,
  holders: readonly Holder[],
): Recipient[] {
  const named = holders.filter(({ name }) => name.trim()).map(({ name }) => ({ name, email: "" }));
  const known = new Set([...holders, ...named].map(keyOf));
  return recipients.filter((recipient) => known.has(keyOf(holderOf(recipient))));
}

/** All but the last of the rows that give somebody the same, as where two lists were put together. */
export function repeatedRows<Recipient>(
  recipients: readonly Recipient[],
  holderOf: (recipient: Recipient) => Holder,
): Recipient[] {
  const rows = recipients.map(holderOf).map((holder) => `${keyOf(holder)} ${holder.type}`);
  const lastPlaces = new Map(rows.map((row, place) => [row, place]));
  return recipients.filter((_, place) => lastPlaces.get(rows[place]!) !== place);
}
