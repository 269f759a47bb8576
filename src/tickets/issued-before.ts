export interface Holder {
  name: string;
  email: string;
}

const keyOf = ({ name, email }: Holder) => `${name.trim()} ${email.trim()}`.toLowerCase();

/** Those about to get something who have the same already, from an earlier list or a colleague. */
export function issuedBefore<Recipient>(
  recipients: readonly Recipient[],
  holderOf: (recipient: Recipient) => Holder,
  holders: readonly Holder[],
): Recipient[] {
  const known = new Set(holders.map(keyOf));
  return recipients.filter((recipient) => known.has(keyOf(holderOf(recipient))));
}

/** All but one of the rows that say the very same, as where two lists were put together. */
export function repeatedRows<Recipient>(recipients: readonly Recipient[]): Recipient[] {
  const rows = recipients.map((recipient) => JSON.stringify(recipient).toLowerCase());
  const lastPlaces = new Map(rows.map((row, place) => [row, place]));
  return recipients.filter((_, place) => lastPlaces.get(rows[place]!) !== place);
}
