/*
 * Adds up labelled values and shows them as a ring chart next to a table. `sharesOf` merges and
 * orders the parts, and `ShareTable` builds on that order when it cuts the ring's slices. The ring
 * may fold small parts into one slice, while the table gets the shares in full.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { useColumn } from "@/kernel/lists/columns";
import { sum } from "@/kit/charts/figures";
import { DonutPieChart } from "@/kit/charts/DonutPieChart";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { groupBy } from "@/kit/values/group-by";
import { shareOf } from "./groups";

/**
 * The slice for the rest counts towards this limit: eight shares are drawn as they are, but nine
 * become the seven largest and one slice with the sum of the eighth and ninth.
 */
const MOST_SLICES = 8;

interface Share {
  label: string;
  value: number;
}

/** Adds up what has the same label; the largest first. */
export const sharesOf = (parts: readonly Share[]): Share[] =>
  groupBy(parts, ({ label }) => label)
    .map(([label, same]) => ({ label, value: sum(same.map(({ value }) => value)) }))
    .sort((a, b) => b.value - a.value);

interface ShareTableProps {
  /**
   * Has to come largest first and with each label once, as from `sharesOf`: the ring keeps the
   * leading entries, and the table takes the label as row id.
   */
  shares: readonly Share[];
  /** The first column's. */
  title: string;
  countTitle: string;
  /** What is counted, in the ring's hint. */
  unit: (count: number) => string;
  /** The name of the slice for all the small parts. */
  restLabel?: string;
}

/** Parts of a whole, as a ring beside their table. */
export function ShareTable({ shares, title, countTitle, unit, restLabel }: ShareTableProps) {
  const { t } = useTranslation("events");
  const format = useFormat();
  const column = useColumn<Share>();
  const totalOf = (some: readonly Share[]) => sum(some.map(({ value }) => value));
  const total = totalOf(shares);
  const percentOf = ({ value }: Share) => format.percent(shareOf(value, total), { minimumFractionDigits: 1 });
  // Worked out in any case, but drawn only when there are more than eight shares.
  const rest = { label: restLabel ?? t("devices.other"), value: totalOf(shares.slice(MOST_SLICES - 1)) };
  const slices = shares.length > MOST_SLICES ? [...shares.slice(0, MOST_SLICES - 1), rest] : shares;

  const columns: DataTableColumn<Share>[] = [
    { key: "label", title, sortable: true, width: "minmax(90px, 1fr)" },
    column.count("value", countTitle, { width: "minmax(90px, 150px)" }),
    {
      key: "percentage",
      title: t("devices.percentOfTotal"),
      width: "minmax(80px, 120px)",
      align: "right",
      sortable: true,
      // A share has no `percentage` member to sort by. As each row is divided by the same total,
      // comparing the values gives the order of the percentages.
      sortFn: (a, b) => a.value - b.value,
      render: percentOf,
      copyValueNormalizer: percentOf,
    },
  ];

  return (
    <div className="tw:grid tw:grid-cols-1 tw:items-start tw:gap-6 tw:lg:grid-cols-[2fr_3fr]">
      <DonutPieChart data={slices} hintLabel={unit} showPercentage />
      <DataTable
        variant="embedded"
        tableHeader={{ title: t("devices.total", { figure: format.number(total) }), isCopyAction: true }}
        aria-label={title}
        columns={columns}
        data={shares}
        getRowId={({ label }) => label}
        initialSort={{ key: "value", direction: "desc" }}
        isMobileView={false}
        isPaginationEnabled={shares.length > 10}
        initialPageSize={10}
        pageSizeOptions={[10, 20, 50, "all"]}
      />
    </div>
  );
}
