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
