import type { ReactNode } from "react";
import type { ButtonVariant } from "../../../actions/Button";
import type { IconSlot } from "../../../icons/SlotIcon";
import { fieldOf } from "../../../table/column";
import { orderRowsBy } from "../../../table/rows";

export interface TableSortState {
  column: string;
  asc: boolean;
  /** The owner of the order is fetching it. */
  isLoading?: boolean;
}

/** The field `for` receives the running total of the field `column`. */
export interface CalculatedColumn {
  column: string;
  for: string;
}

type PerRow<Row, Value> = Value | ((row: Row) => Value);

export interface TableRowAction<Row> {
  label?: PerRow<Row, string>;
  icon?: PerRow<Row, IconSlot>;
  onClick?: (row: Row) => void;
  variant?: ButtonVariant;
  fitContent?: boolean;
  isLoading?: PerRow<Row, boolean | undefined>;
  disabled?: PerRow<Row, boolean | undefined>;
  hide?: PerRow<Row, boolean | undefined>;
  /** Shown in place of the button. */
  render?: (row: Row) => ReactNode;
}

export type TableRowActions<Row> = PerRow<Row, readonly TableRowAction<Row>[]>;

export type TableStatusSpec = string | { key: string; activeLabel?: string; inactiveLabel?: string };

/** What a cell knows besides its column. */
export interface RowContext<Row> {
  data: Row;
  index: number;
  fullData?: readonly Row[];
  actions?: TableRowActions<Row>;
  statuses?: readonly TableStatusSpec[];
  onMoveItem?: (from: number, to: number) => void;
}

export const forRow = <Row, Value>(given: PerRow<Row, Value>, row: Row): Value =>
  given instanceof Function ? given(row) : given;

/** Adds without the noise of binary fractions: 0.1 and 0.2 make 0.3. */
const add = (sum: number, value: number) => Number((sum + (value || 0)).toPrecision(15));

export const sumOf = (rows: readonly unknown[], key: string): number =>
  rows.reduce<number>((sum, row) => add(sum, Number.parseFloat(String(fieldOf(row, key)))), 0);

/** The rows in an order, without detail rows and with running totals that follow that order. */
export function sortTableRows<Row extends object>(
  rows: readonly Row[],
  sortBy?: TableSortState | null,
  calculatedColumns: readonly CalculatedColumn[] = [],
): readonly Row[] {
  if (!sortBy) return rows;
  const ordered = orderRowsBy(
    rows.filter((row) => fieldOf(row, "type") !== "detailRow"),
    (row) => fieldOf(row, sortBy.column),
    sortBy.asc ? "asc" : "desc",
  );
  return calculatedColumns.reduce((known, calculated) => {
    let sum = 0;
    return known.map((row) => {
      sum = add(sum, Number(fieldOf(row, calculated.column)));
      return { ...row, [calculated.for]: sum };
    });
  }, ordered);
}
