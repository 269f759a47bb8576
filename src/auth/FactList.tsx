import { Fragment } from "react";

/** Names beside their values; a name without a value is left out. */
export function FactList({ facts }: { facts: [name: string, value: string | undefined][] }) {
  return (
    <dl className="tw:grid tw:grid-cols-[auto_1fr] tw:gap-x-5 tw:gap-y-1.5">
      {facts
        .filter(([, value]) => value)
        .map(([name, value]) => (
          <Fragment key={name}>
            <dt className="tw:text-ink-soft">{name}</dt>
            <dd className="tw:font-medium tw:wrap-anywhere">{value}</dd>
          </Fragment>
        ))}
    </dl>
  );
}
