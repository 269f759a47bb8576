/*
 * Turns a screen's column declarations into the columns that the kit's grid draws. gridColumns
 * adds a status column in front and an actions column at the end where the props call for them,
 * then gives each column a render function that builds a row context and hands it to
 * renderTableCell. footbarCell stands apart from that path and works out one cell of the foot row
 * from the rows it is given.
 */
import type { TFunction } from "i18next";
import type { ReactNode } from "react";
import { Clipboard } from "../../../actions/Clipboard";
import { cn } from "../../../cn";
import { textOf } from "../../../table/cell-content";
import { fieldOf, type DataTableColumn } from "../../../table/column";
import { renderTableCell } from "./cells";
import { buildSortableColumns, type SortableColumn, type SortableColumnSpec } from "./columns";
import { forRow, sumOf, type TableRowAction } from "./rows";
import type { SortableTableProps, TableFootbar } from "./sortable-table-props";

function getDefaultActions<Row>(props: SortableTableProps<Row>, row: Row, t: TFunction): TableRowAction<Row>[] {
  const { handleEdit, handleActivate, handleDeactivate, isTimeSlotTickets } = props;
  // The enabled field counts only when active is null or undefined: a row with active false and
  // enabled true is offered "activate".
  const isActive = fieldOf(row, "active") ?? fieldOf(row, "enabled");
  return [
    { label: t("edit"), icon: "edit", onClick: () => handleEdit?.(row, isTimeSlotTickets) },
    isActive
      ? { label: t("deactivate"), icon: "ban", onClick: () => handleDeactivate?.(row, isTimeSlotTickets) }
      : { label: t("activate"), icon: "settings", onClick: () => handleActivate?.(row, isTimeSlotTickets) },
  ];
}

/**
 * A number becomes pixels and a percentage a flexible share, so "40%" gives minmax(80px, 2fr).
 * Other strings pass unchanged, and without a width only the "message" column gets a track from
 * here.
 */
function trackOf<Row>({ key, width }: SortableColumn<Row>): string | undefined {
  if (typeof width === "number") return `${width}px`;
  // The gaps between columns leave less than 100 % to share.
  if (width?.endsWith("%")) return `minmax(80px, ${Number.parseFloat(width) / 20}fr)`;
  return width ?? (key === "message" ? "minmax(280px, 3fr)" : undefined);
}

/** The screen's columns between the table's own, as the kit's grid takes them. */
export function gridColumns<Row>(
  props: SortableTableProps<Row>,
  rows: readonly Row[],
  t: TFunction,
): DataTableColumn<Row>[] {
  const { statuses, enableDefaultActions, onMoveItem, e2e_test_id } = props;
  // A dragHandle column from the screen is kept only while isDnDEnabled is off. Null tableColumns
  // count as an empty list.
  const given = (props.tableColumns ?? []).filter(({ key }) => key !== "dragHandle" || !props.isDnDEnabled);
  // A function counts as having actions even if it returns an empty list for some rows, because
  // the column is decided before a row is known.
  const hasActions = enableDefaultActions || typeof props.actions === "function" || Boolean(props.actions?.length);
  const actions = (row: Row) => [
    ...(enableDefaultActions ? getDefaultActions(props, row, t) : []),
    ...forRow(props.actions ?? [], row),
  ];
  // Gives a list of one column or none, ready to be spread. A column that the screen declares
  // under the same key takes the place of the standard one.
  const own = (isWanted: unknown, spec: SortableColumnSpec<Row>) =>
    isWanted && !given.some(({ key }) => key === spec.key)
      ? (buildSortableColumns([{ ...spec, isSortable: false, width: "max-content" }]) ?? [])
      : [];

  return [
    ...own(statuses?.length, { key: "status", label: t("status") }),
    ...given,
    ...own(hasActions, {
      key: "actions",
      label: props.actionsLabel ?? null,
      className: cn("actions", props.actionsClassName),
    }),
  ].map((column) => ({
    key: column.key,
    title: column.labelComponent ?? column.label,
    copyTitle: column.label,
    sortable: Boolean(column.sort) || (column.isSortable && props.enableSort),
    width: trackOf(column),
    align: column.align,
    className: column.className,
    disableRowExpand: props.rowProps?.onClick !== undefined,
    render(data, index) {
      const context = { data, index, fullData: rows, actions: hasActions ? actions : undefined, statuses, onMoveItem };
      const content = renderTableCell(column, context);
      // The text is read from the drawn content, not from the raw field. If it is empty, the copy
      // button is left out.
      const copied = column.enableItemCopy && textOf(content);
      return (
        <div data-e2e-test-id={e2e_test_id && `${e2e_test_id}-${index}-${column.key}`} className="tw:min-w-0">
          {content}
          {copied && <Clipboard text={copied} iconSize={14} className="tw:ml-1.5" />}
        </div>
      );
    },
  }));
}

/** One cell of the foot row: its label in the first, a sum or the screen's own element in the others. */
export function footbarCell(footbar: TableFootbar, rows: readonly unknown[], key: string, position: number): ReactNode {
  if (position === 0) {
    return (
      <strong className="tw:font-semibold">
        {footbar.label} {footbar.value}
      </strong>
    );
  }
  const summed = footbar.columns.map((each) => (typeof each === "string" ? { key: each } : each));
  const column = summed.find((each) => each.key === key);
  if (!column) return null;
  const sum = sumOf(rows, column.sourceKey ?? key);
  // The last row speaks for the whole column: its currency goes to the normalizer, or undefined if
  // it isn't a string.
  const currency = fieldOf(rows.at(-1), "currency");
  if (column.component) return column.component;
  // The bare sum appears when there is no normalizer or it returns null or undefined; a sum of 0
  // then leaves the cell blank.
  return column.normalizer?.(sum, { currency: typeof currency === "string" ? currency : undefined }) ?? (sum || null);
}
