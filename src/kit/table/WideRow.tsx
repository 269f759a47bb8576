/*
 * Draws one row of the wide table as a tbody of its own, with a second tr for what the row opens.
 * A press on the row and the expand button share one toggle; whether the row is open or ticked is
 * the caller's state, changed through the callbacks in parts. The primary cell's content lends the
 * row its name through an id.
 */
import { useId } from "react";
import { useTranslation } from "react-i18next";
import { RowNameId } from "../actions/row-name";
import { cn } from "../cn";
import { TwCheckbox } from "../inputs/TwCheckbox";
import { cellContent } from "./cell-content";
import { ExpandButton } from "./ExpandButton";
import { alignment, cell, rowFrame } from "./row-frame";
import type { RowProps } from "./row-parts";
import { pressable } from "./row-press";
import { RowActions } from "./RowActions";
import { RowElement } from "./RowElement";

export function WideRow<Row>(props: RowProps<Row>) {
  const { id, row, index, parts, isExpanded, isSelected } = props;
  const { t } = useTranslation();
  // Set on the primary cell's content, shared through RowNameId, and used to describe a clickable
  // row. A primaryColumnIndex that matches no column would leave the id pointing at nothing.
  const nameId = useId();
  const { columns, onToggleExpand, onToggleSelect, onRowClick } = parts;
  // Asked for even while the row is closed, because the answer decides whether it can open at all.
  // Null and undefined both end up as null, which leaves the row without a toggle.
  const content = parts.getExpandedContent?.(row, index) ?? null;
  const toggle = content !== null && onToggleExpand ? () => onToggleExpand(id) : undefined;
  // The predicate can only forbid: answering true for a row with nothing to open and no onRowClick
  // does not make it pressable. The expand button does not depend on it.
  const isClickable = (parts.isRowClickable?.(row) ?? true) && (toggle !== undefined || onRowClick !== undefined);
  // The class name is taken out so that it joins the row's own classes instead of being lost to
  // them. The other props are spread after the aria attributes, which they can replace, but before
  // pressable, whose props win over theirs.
  const { className, ...rowProps } = parts.getRowProps?.(row, index) ?? {};

  // A press inside an element marked data-keeps-row, such as a cell of a column with
  // disableRowExpand, skips the toggle but still reaches onRowClick. Elsewhere the toggle runs
  // first and onRowClick after it.
  function press(target: EventTarget) {
    if (!(target instanceof Element && target.closest("[data-keeps-row]"))) toggle?.();
    onRowClick?.(row);
  }

  // The index counts from 0 and the header is row 1, so the first row has an aria-rowindex of 2.
  // It stays right when rows before this one are not in the DOM.
  return (
    <RowNameId value={nameId}>
      <RowElement
        as="tbody"
        of={props}
        className="tw:col-span-full tw:grid tw:grid-cols-subgrid tw:border-t tw:border-line"
      >
        <tr
          aria-rowindex={index + 2}
          aria-selected={onToggleSelect ? isSelected : undefined}
          aria-describedby={isClickable ? nameId : undefined}
          {...rowProps}
          {...pressable(isClickable ? press : undefined)}
          className={cn(
            rowFrame({ variant: parts.variant, hasExpandableRows: onToggleExpand !== undefined }),
            "tw:relative tw:min-h-12 tw:grid-cols-subgrid tw:transition-colors tw:focus-visible:-outline-offset-2",
            isClickable && "tw:cursor-pointer tw:hover:bg-hover",
            isSelected && "tw:bg-accent-soft",
            className,
          )}
        >
          {onToggleSelect && (
            <td className={cell}>
              <TwCheckbox
                aria-label={parts.selectLabelOf?.(row) ?? t("selectRow")}
                checked={isSelected}
                disabled={parts.isRowSelectable?.(row) === false}
                onChange={() => onToggleSelect(id)}
              />
            </td>
          )}
          {parts.drag && <td className={cell}>{parts.drag.renderHandle(index)}</td>}
          {columns.map((column, position) => {
            // Goes by position, so a change in the order of columns has to change
            // primaryColumnIndex too. The expand button sits in the first cell whichever column is
            // primary. In the cell below, false becomes undefined for data-keeps-row, because
            // React would write it out as "false" and the selector in press would still match.
            const isPrimary = position === parts.primaryColumnIndex;
            return (
              <td
                key={column.key}
                data-keeps-row={column.disableRowExpand || undefined}
                className={cn(
                  cell,
                  "tw:py-2.5 tw:wrap-anywhere",
                  isPrimary || column.isPrimaryTextColor ? "tw:text-ink" : "tw:text-ink-soft",
                  isPrimary && "tw:font-medium",
                  alignment[column.align ?? "left"],
                  column.className,
                )}
              >
                {position === 0 && toggle && !parts.hidesExpandControl && (
                  <ExpandButton
                    isExpanded={isExpanded}
                    isLoading={parts.loadingId === id}
                    onClick={toggle}
                    className={cn("tw:absolute", parts.variant === "default" ? "tw:left-3" : "tw:-left-1")}
                  />
                )}
                {isPrimary ? (
                  // Without the button before it, which would be part of the row's name.
                  <span id={nameId} className="tw:contents">
                    {cellContent(column, row, index)}
                  </span>
                ) : (
                  cellContent(column, row, index)
                )}
              </td>
            );
          })}
          {parts.getRowActions && (
            // Its own name, or else it would be called after its menu, like the cell that names the row.
            <td aria-label={t("actions")} className={cn(cell, "tw:justify-end")}>
              <RowActions actions={parts.getRowActions(row)} row={row} className="tw:flex-nowrap tw:py-1.5" />
            </td>
          )}
        </tr>
        {isExpanded && Boolean(content) && (
          <tr className="tw:col-span-full tw:grid tw:bg-canvas">
            <td colSpan={columns.length} className="tw:min-w-0 tw:px-4 tw:py-3 tw:md:px-5">
              {content}
            </td>
          </tr>
        )}
      </RowElement>
    </RowNameId>
  );
}
