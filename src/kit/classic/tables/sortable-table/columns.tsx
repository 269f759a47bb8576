import { getI18n } from "react-i18next";
import type { ReactNode } from "react";
import { currencyFractionDigits } from "../../../values/currency-digits";
import { asNode } from "../../../table/cell-content";
import { sortableTableUtils } from "./cell-formats";
import type { RowContext } from "./rows";

/** One column as a screen declares it. */
export interface SortableColumnSpec<Row> {
  /** The row's field; a dotted path reaches into nested records. */
  key: string;
  /** The key by default; null leaves the header empty. */
  label?: string | null;
  labelComponent?: ReactNode;
  isSortable?: boolean;
  normalizer?(value: unknown, row: Row, index: number, context?: Omit<RowContext<Row>, "actions">): ReactNode;
  /** Takes over the ordering by this column, on the server for instance. */
  sort?(column: SortableColumn<Row>): void;
  className?: string;
  /** Pixels, or a grid track. */
  width?: number | string;
  align?: "left" | "center" | "right";
  enableItemCopy?: boolean;
  disableNormalizerOnCopy?: boolean;
  /** On the status column: its formatted value instead of the row's flags. */
  showStatusName?: boolean;
  hideColumn?: boolean;
  formatTo?: Intl.DateTimeFormatOptions;
}

export interface SortableColumn<Row> extends SortableColumnSpec<Row> {
  label: string;
  isSortable: boolean;
  normalizer(value: unknown, row: Row, index: number, context?: Omit<RowContext<Row>, "actions">): ReactNode;
}

const DATE_KEYS = new Set(
  "date slotStartDate slotEndDate startDate endDate createdAt updatedAt expirationDate readAt order_date".split(" "),
);

function defaultFormat(key: string, currency: string, formatTo?: Intl.DateTimeFormatOptions) {
  if (DATE_KEYS.has(key)) return (value: unknown) => sortableTableUtils.date(value, formatTo);
  const money = sortableTableUtils.money(currency);
  if (key === "amountItem") return money;
  if (["faceValue", "price", "groupItemPrice"].includes(key))
    return (value: unknown) => money(Number(value) / 10 ** currencyFractionDigits(currency));
  return (value: unknown) => asNode(value) ?? "";
}

/** The columns of a `SortableTable`, with the formats that their keys imply; null for none. */
export function buildSortableColumns<Row>(
  specs: readonly (string | SortableColumnSpec<Row>)[],
  currency = "",
): SortableColumn<Row>[] | null {
  if (specs.length === 0) return null;
  return specs
    .map((spec): SortableColumnSpec<Row> => (typeof spec === "string" ? { key: spec } : spec))
    .filter(({ hideColumn }) => !hideColumn)
    .map((spec) => ({
      labelComponent: null,
      className: "",
      enableItemCopy: false,
      disableNormalizerOnCopy: false,
      showStatusName: false,
      ...spec,
      label: spec.label === null ? "" : (spec.label ?? spec.key),
      isSortable: spec.isSortable ?? true,
      normalizer: spec.normalizer ?? defaultFormat(spec.key, currency, spec.formatTo),
    }));
}

/** The header of a column of running totals, as text and as it is drawn. The "events" texts must be loaded. */
export function runningTotalLabel(currency = ""): { value: string; component: ReactNode } {
  const label = getI18n().t("events:performance.runningTotal");
  const unit = currency && `(${currency})`;
  return {
    value: `${label} ${unit}`,
    component: (
      <>
        {label}
        {unit && <br />}
        {unit}
      </>
    ),
  };
}
