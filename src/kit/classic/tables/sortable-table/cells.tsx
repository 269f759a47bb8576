/*
 * Draws what goes inside a body cell. renderTableCell picks by the column's key: nothing, action
 * buttons, status badges, the drag handle, or else the column's normalizer applied to the row's
 * field. Nothing here keeps state; presses leave through the action's onClick or the context's
 * onMoveItem, after the click has been stopped from bubbling.
 */
import { Fragment, type MouseEvent, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Badge } from "../../../badges/Badge";
import { Button } from "../../../actions/Button";
import { DragHandle } from "../../../drag/DropZone";
import { Icon } from "../../../icons/Icon";
import { SlotIcon } from "../../../icons/SlotIcon";
import { fieldOf } from "../../../table/column";
import type { SortableColumn } from "./columns";
import { forRow, type RowContext, type TableRowAction, type TableStatusSpec } from "./rows";

/** The content of one cell, by the kind of its column. */
export function renderTableCell<Row>(column: SortableColumn<Row>, context: RowContext<Row>): ReactNode {
  const { data: row, index, fullData = [], actions, statuses } = context;
  const { key } = column;
  if (key === "clipboard" || key === "context-menu") return null;
  // Without actions in the context, the cell falls through to the normalizer at the end, so a
  // column with this key can still show a plain field. The status column does the same when
  // statuses is missing or empty.
  if (key === "actions" && actions) return <ActionButtons actions={forRow(actions, row)} row={row} />;
  if (key === "status" && statuses?.length && !column.showStatusName) {
    return <RowStatusToggle row={row} statuses={statuses} />;
  }
  if (key === "dragHandle") {
    // Without fullData the count is 0, and the handle draws nothing, since by default it needs
    // more than one row.
    return <RowDragHandle index={index} totalCount={fullData.length} onMoveItem={context.onMoveItem} />;
  }
  return column.normalizer(fieldOf(row, key), row, index, context);
}

function ActionButtons<Row>({ actions, row }: { actions: readonly TableRowAction<Row>[]; row: Row }) {
  const button = ({ label, icon, variant = "outline", isLoading, disabled, onClick }: TableRowAction<Row>) => (
    <Button
      variant={variant}
      size="xs"
      isLoading={forRow(isLoading, row)}
      disabled={forRow(disabled, row)}
      startIcon={icon && <SlotIcon icon={forRow(icon, row)} size={14} />}
      onClick={(event: MouseEvent) => {
        // Without this the click would also reach the elements around the button, where a row's
        // own click handler could take it for a press on the row.
        event.stopPropagation();
        onClick?.(row);
      }}
    >
      {forRow(label, row)}
    </Button>
  );
  // Hidden actions are skipped inside the map, so the others keep their place in the list as React
  // key: hiding the first of three leaves keys 1 and 2.
  return (
    <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-[5px]">
      {actions.map(
        (action, index) =>
          !forRow(action.hide, row) && (
            <Fragment key={index}>{action.render ? action.render(row) : button(action)}</Fragment>
          ),
      )}
    </div>
  );
}

/** Shows each of a row's flags with its label. */
function RowStatusToggle({ row, statuses }: { row: unknown; statuses: readonly TableStatusSpec[] }) {
  const { t } = useTranslation();
  return (
    <span className="tw:flex tw:flex-wrap tw:gap-1">
      {statuses.map((status) => {
        const { key, activeLabel, inactiveLabel } = typeof status === "string" ? { key: status } : status;
        // Truthiness decides: 1 or any non-empty text gives the active badge, while 0, null or
        // false gives the inactive one.
        return fieldOf(row, key) ? (
          <Badge key={key} size="small" variant="success" text={activeLabel ?? t("active")} />
        ) : (
          <Badge key={key} size="small" variant="silver" text={inactiveLabel ?? t("inactive")} />
        );
      })}
    </span>
  );
}

interface RowDragHandleProps {
  index: number;
  totalCount: number;
  showDragHandle?: boolean;
  onMoveItem?: (from: number, to: number) => void;
}

/** Moves a row: a grip on wide windows, two buttons on narrow ones. */
export function RowDragHandle({ index, totalCount, showDragHandle = totalCount > 1, onMoveItem }: RowDragHandleProps) {
  const { t } = useTranslation();
  if (!showDragHandle) return null;
  // The target index also decides whether the button works: with 3 rows, row 0 can't move up to -1
  // and row 2 can't move down to 3.
  const step = (to: number, name: "moveUp" | "moveDown") => (
    <Button
      variant="transparent"
      size="icon"
      aria-label={t(name)}
      disabled={to < 0 || to >= totalCount}
      onClick={(event: MouseEvent) => {
        event.stopPropagation();
        onMoveItem?.(index, to);
      }}
      startIcon={<Icon name="arrow" className={name === "moveUp" ? "tw:-rotate-90" : "tw:rotate-90"} />}
    />
  );
  // Both forms are rendered and CSS shows one of them by the window's width. Only the buttons call
  // onMoveItem from here; the grip is given no callback.
  return (
    <>
      <DragHandle aria-label={t("reorderRow")} className="tw:max-md:hidden" />
      <span className="tw:-my-2 tw:flex tw:md:hidden">
        {step(index - 1, "moveUp")}
        {step(index + 1, "moveDown")}
      </span>
    </>
  );
}
