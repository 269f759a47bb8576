/*
 * Shows one formatted amount per entry of `totals`, keyed by currency, so a currency must not
 * occur twice; an empty list shows `emptyText`.
 */
import { formatBankingMoney, type Money } from "../../money/amounts";

export function BatchTotals({ totals, emptyText = "—" }: { totals: readonly Money[]; emptyText?: string }) {
  if (!totals.length) return <span className="tw:text-ink-soft">{emptyText}</span>;
  return (
    <span className="tw:inline-flex tw:flex-wrap tw:gap-x-4 tw:text-lg tw:font-semibold tw:tabular-nums">
      {totals.map((total) => (
        <span key={total.currency}>{formatBankingMoney(total)}</span>
      ))}
    </span>
  );
}
