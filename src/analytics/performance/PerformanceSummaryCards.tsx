import { StatStrip } from "@/kit/display/StatStrip";
import type { IconName } from "@/kit/icons/Icon";

interface SummaryItem {
  key: string;
  title: string;
  value: string;
  iconName?: IconName;
}

/** The totals above a table; those without a value are left out. */
export function PerformanceSummaryCards({ items }: { items: readonly SummaryItem[] }) {
  const shown = items.filter(({ value }) => value).map(({ title, ...item }) => ({ ...item, label: title }));
  return shown.length > 0 && <StatStrip items={shown} />;
}
