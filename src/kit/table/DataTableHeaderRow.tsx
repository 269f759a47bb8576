/*
 * Draws the heading row of a grid and turns a press on a sortable title into a call to
 * `onSortChange`. It keeps no state: order and selection come in as props, and the parent answers
 * a press by passing new ones. `SortButton` shows the direction that the row works out for its
 * column.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { cn } from "../cn";
import { Icon } from "../icons/Icon";
import { TwCheckbox } from "../inputs/TwCheckbox";
import type { DataTableColumn, TableSort } from "./column";
import { alignment, cell, rowFrame } from "./row-frame";

/**
 * The flags for selection, dragging and actions each add a heading cell, so they have to agree
 * with the cells of the rows below.
 */
export interface DataTableHeaderRowProps<Row> {
  columns: readonly DataTableColumn<Row>[];
  /**
   * Needs one track for each cell, in the order checkbox, drag handle, columns, actions.
   */
  gridTemplateColumns: string;
  /**
   * Null or left out means that no column is marked. `isLoading` shows only on the column that is
   * sorted.
   */
  sort?: (TableSort & { isLoading?: boolean }) | null;
  /**
   * The key alone comes back, without a direction: the receiver decides whether to turn the order
   * round. `isFromHeader` is true for calls from here.
   */
  onSortChange?: (key: string, isFromHeader: boolean, sortFn: DataTableColumn<Row>["sortFn"]) => void;
  hasActions?: boolean;
  hasExpandableRows?: boolean;
  columnsHeaderClassName?: string;
  isRowDragEnabled?: boolean;
  isRowSelectionEnabled?: boolean;
  isAllSelected?: boolean;
  /**
   * Ignored when `isAllSelected` is set, so the box is never ticked and half ticked at once.
   */
  isPartiallySelected?: boolean;
  onToggleSelectAll?: () => void;
  variant?: "default" | "embedded";
}

export function DataTableHeaderRow<Row>({
  columns,
  gridTemplateColumns,
  sort,
  onSortChange,
  hasActions = false,
  hasExpandableRows = false,
  columnsHeaderClassName,
  isRowDragEnabled = false,
  isRowSelectionEnabled = false,
  isAllSelected = false,
  isPartiallySelected = false,
  onToggleSelectAll,
  variant = "default",
}: DataTableHeaderRowProps<Row>) {
  const { t } = useTranslation();
  // The drag and action columns have no visible title, so they carry a name for screen readers
  // only.
  return (
    <tr
      style={{ gridTemplateColumns }}
      className={cn(
        rowFrame({ variant, hasExpandableRows }),
        "tw:min-h-10 tw:text-xs tw:font-medium tw:text-ink-soft",
        columnsHeaderClassName,
      )}
    >
      {isRowSelectionEnabled && (
        <th scope="col" className={cell}>
          <TwCheckbox
            aria-label={t("dataTable.selectAllRows")}
            checked={isAllSelected}
            indeterminate={isPartiallySelected && !isAllSelected}
            onChange={onToggleSelectAll}
          />
        </th>
      )}
      {isRowDragEnabled && <th scope="col" aria-label={t("dragToReorder")} className={cell} />}
      {columns.map((column) => {
        // Undefined for all columns but the sorted one. From it comes `aria-sort`: "asc" gives
        // "ascending" and "desc" gives "descending". A sortable column without a direction says
        // "none", and one that cannot be sorted leaves the attribute out.
        const direction = sort?.key === column.key ? sort.direction : undefined;
        return (
          <th
            key={column.key}
            scope="col"
            aria-sort={column.sortable ? (direction ? `${direction}ending` : "none") : undefined}
            className={cn(
              cell,
              "tw:font-medium",
              alignment[column.align ?? "left"],
              column.headerClassName ?? column.className,
            )}
          >
            {column.sortable ? (
              <SortButton
                direction={direction}
                isLoading={sort?.isLoading}
                onClick={() => onSortChange?.(column.key, true, column.sortFn)}
              >
                {column.title}
              </SortButton>
            ) : (
              column.title
            )}
          </th>
        );
      })}
      {hasActions && (
        <th scope="col" className={cell}>
          <span className="tw:sr-only">{t("actions")}</span>
        </th>
      )}
    </tr>
  );
}

/**
 * Without a `direction` the column is not the sorted one, and `isLoading` then has no effect.
 */
interface SortButtonProps {
  direction?: TableSort["direction"];
  isLoading?: boolean;
  onClick: () => void;
  children: ReactNode;
}

/** The title of a column that orders the rows, with a mark for the direction. */
export function SortButton({ direction, isLoading, onClick, children }: SortButtonProps) {
  // Three marks are possible: a spinner while the sorted column loads, a caret once it is there,
  // faint arrows on the others. The caret points down for "desc" and is turned by 180 degrees for
  // "asc". The button stays pressable while it loads.
  return (
    <button
      type="button"
      onClick={onClick}
      className={cn(
        "tw:group tw:-mx-1.5 tw:flex tw:min-w-0 tw:[th:last-child_&]:mr-0 tw:[th:last-child_&]:pr-0 tw:items-center tw:gap-1 tw:rounded-tag tw:px-1.5 tw:py-1 tw:[text-align:inherit] tw:transition-colors tw:hover:text-ink",
        direction && "tw:text-ink",
      )}
    >
      <span className="tw:min-w-0">{children}</span>
      {direction && isLoading ? (
        <Icon name="spinner" size={12} className="tw:animate-spin" />
      ) : direction ? (
        <Icon
          name="caret-down"
          size={12}
          className={cn("tw:transition-transform", direction === "asc" && "tw:rotate-180")}
        />
      ) : (
        <Icon
          name="sorting-arrows"
          size={12}
          className="tw:opacity-40 tw:transition-opacity tw:group-hover:opacity-100"
        />
      )}
    </button>
  );
}
