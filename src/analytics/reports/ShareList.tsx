/*
 * Lists names with their figures and a thin bar for comparison. The bar is hidden from screen
 * readers, which get the figure as text.
 */
import { ProgressBar } from "@/kit/status/ProgressBar";

interface Share {
  name: string;
  value: number;
  /** The value in words. */
  figure: string;
  note?: string | null;
}

/** Named amounts, each with a bar that is measured against the largest. */
export function ShareList({ shares }: { shares: readonly Share[] }) {
  // At least 1, so that an empty list or nothing but zeros doesn't divide by zero. Values 40 and
  // 10 give bars of 100 and 25 percent.
  const largest = Math.max(1, ...shares.map(({ value }) => value));
  return (
    <ul className="tw:flex tw:flex-col tw:gap-3">
      {shares.map(({ name, value, figure, note }, place) => (
        <li key={place}>
          <div className="tw:mb-1 tw:flex tw:items-baseline tw:gap-x-3 tw:text-sm">
            <span className="tw:min-w-0 tw:grow">
              <span className="tw:mr-1 tw:font-medium tw:wrap-anywhere">{name}</span>{" "}
              {note && <span className="tw:inline-block tw:text-ink-faint">{note}</span>}
            </span>
            <span className="tw:shrink-0 tw:tabular-nums">{figure}</span>
          </div>
          <div aria-hidden>
            <ProgressBar value={(100 * value) / largest} size="thin" hasDotAtZero={false} />
          </div>
        </li>
      ))}
    </ul>
  );
}
