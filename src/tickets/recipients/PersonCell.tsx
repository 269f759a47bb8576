/** A name in a table, with the email address beneath it. */
export const PersonCell = ({ name, email }: { name: string; email: string }) => (
  <div className="tw:min-w-0">
    <div className="tw:truncate tw:font-medium tw:text-ink">{name}</div>
    {email && <div className="tw:truncate tw:text-sm tw:text-ink-soft">{email}</div>}
  </div>
);
