import { Fragment } from "react";

/** Names beside their values; a name without a value is left out. */
export function FactList({ facts }: { facts: [name: string, value: string | undefined][] }) {
  return (
    <dl className="tw:grid tw:gap-x-5 tw:sm:grid-cols-[auto_1fr] tw:sm:gap-y-1.5">
      {facts
        .filter(([, value]) => value)
        .map(([name, value]) => (
          <Fragment key={name}>
            <dt className="tw:text-ink-soft">{name}</dt>
            <dd className="tw:font-medium tw:wrap-anywhere tw:max-sm:not-last:mb-2">{value}</dd>
          </Fragment>
        ))}
    </dl>
  );
}
