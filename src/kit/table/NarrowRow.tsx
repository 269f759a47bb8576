/*
 * Draws one record as a list item for narrow screens: the primary column as its name, summary
 * columns below it, and the other columns as a list of headings and values that can fold. Expanded
 * content, if the caller supplies it, folds together with those details. The open state then comes
 * from the parent through `isExpanded` and `onToggleExpand`; otherwise the row keeps its own. A
 * press on the upper part goes to the caller's handler or, without one, folds the row.
 */
import { useId, useState } from "react";
import { useTranslation } from "react-i18next";
import { RowNameId } from "../actions/row-name";
import { cn } from "../cn";
import { TwCheckbox } from "../inputs/TwCheckbox";
import { cellContent } from "./cell-content";
import { ExpandButton } from "./ExpandButton";
import type { RowProps } from "./row-parts";
import { pressable } from "./row-press";
import { RowActions } from "./RowActions";
import { RowElement } from "./RowElement";

/** A row on a phone: what names it and sums it up, with the rest folded below. */
export function NarrowRow<Row>(props: RowProps<Row>) {
  const { id, row, index, parts, isExpanded, isSelected } = props;
  const { t } = useTranslation();
  // Put on the element with the name and passed down through `RowNameId`, so that controls inside
  // the row can refer to it.
  const nameId = useId();
  // Has no effect on a row with expandable content, where `isExpanded` counts.
  const [isOpen, setOpen] = useState(false);
  const { onToggleExpand, onToggleSelect } = parts;
  const onPress = parts.onMobileRowClick ?? parts.onRowClick;
  // An index beyond the columns falls back to the first one. With no columns at all there is no
  // name to draw.
  const primary = parts.columns[parts.primaryColumnIndex] ?? parts.columns[0];
  const others = parts.columns.filter((column) => column !== primary && !column.isHiddenOnMobile);
  // With a name, a status marked as summary and a date, the status stays in sight and the date
  // folds. Columns hidden on mobile are in neither list.
  const summary = others.filter((column) => column.isMobileSummary);
  const details = others.filter((column) => !column.isMobileSummary);

  // Called at every render, folded or not, because whether there is content decides if the row
  // gets an arrow.
  const content = parts.getExpandedContent?.(row, index) ?? null;
  const opensContent = content !== null && onToggleExpand !== undefined;
  // The row's own columns fold only if both groups have entries: something must remain in sight
  // and something must be there to hide.
  const canFold = opensContent || (summary.length > 0 && details.length > 0);
  const isUnfolded = opensContent ? isExpanded : isOpen;
  // Without a summary there is nothing to stand for the details, so they stay.
  const showsDetails = isUnfolded || summary.length === 0 || !canFold;
  const actions = parts.getRowActions?.(row) ?? [];
  // A menu or a single icon stands beside the name, where it is found without unfolding the row.
  const isActionBeside = actions.length === 1 && actions.every((action) => action.type === "node" || !action.content);
  // A refusal by `isRowClickable` stops presses on the row, but the arrow still works if there is
  // something to fold.
  const isClickable = (parts.isRowClickable?.(row) ?? true) && (onPress !== undefined || canFold);

  const fold = () => (opensContent ? onToggleExpand(id) : setOpen(!isOpen));

  // The class is taken out and merged below. Left among the spread props, it would be overwritten
  // by the `className` that follows them.
  const { className, ...rowProps } = parts.getRowProps?.(row, index) ?? {};
  return (
    <RowNameId value={nameId}>
      <RowElement
        as="li"
        of={props}
        {...rowProps}
        className={cn(
          "tw:col-span-full tw:border-t tw:border-line tw:py-3",
          parts.variant === "default" && "tw:px-4",
          isSelected && "tw:bg-accent-soft",
          className,
        )}
      >
        <div
          {...pressable(isClickable ? () => (onPress ? onPress(row) : fold()) : undefined)}
          className={cn("tw:flex tw:items-start tw:gap-3", isClickable && "tw:cursor-pointer")}
        >
          {onToggleSelect && (
            <TwCheckbox
              aria-label={parts.selectLabelOf?.(row) ?? t("selectRow")}
              checked={isSelected}
              disabled={parts.isRowSelectable?.(row) === false}
              onChange={() => onToggleSelect(id)}
            />
          )}
          <div className="tw:min-w-0 tw:flex-1">
            {primary && (
              <div id={nameId} className="tw:font-medium tw:wrap-anywhere tw:text-ink">
                {cellContent(primary, row, index, true)}
              </div>
            )}
            {summary.length > 0 && (
              <div className="tw:mt-1 tw:flex tw:flex-wrap tw:items-center tw:gap-x-3 tw:gap-y-1 tw:text-sm tw:text-ink-soft">
                {summary.map((column) => {
                  // The span of a left-out dash has no content and is hidden by its `empty` class,
                  // so it leaves no gap between its neighbours.
                  const shown = cellContent(column, row, index, true);
                  // A dash says nothing where no heading tells what is missing.
                  return (
                    <span key={column.key} className="tw:min-w-0 tw:wrap-anywhere tw:empty:hidden">
                      {shown !== "—" && shown}
                    </span>
                  );
                })}
              </div>
            )}
          </div>
          {parts.drag?.renderHandle(index)}
          {isActionBeside && (
            <RowActions actions={actions} row={row} className="tw:-my-1 tw:max-w-1/2 tw:justify-end" />
          )}
          {canFold && (
            <ExpandButton
              isAtEnd
              isExpanded={isUnfolded}
              isLoading={parts.loadingId === id}
              onClick={fold}
              className="tw:-my-1 tw:-mr-1.5 tw:pointer-coarse:-mr-2.5 tw:pointer-coarse:size-9"
            />
          )}
        </div>
        {showsDetails && details.length > 0 && (
          <dl className="tw:mt-2 tw:grid tw:grid-cols-[fit-content(45%)_minmax(0,1fr)] tw:gap-x-4 tw:gap-y-1.5 tw:text-sm">
            {details.map((column) => (
              <div key={column.key} className="tw:contents">
                <dt className={column.title ? "tw:text-ink-faint" : "tw:hidden"}>{column.title}</dt>
                <dd className={cn("tw:min-w-0 tw:wrap-anywhere tw:text-ink", !column.title && "tw:col-span-full")}>
                  {cellContent(column, row, index, true)}
                </dd>
              </div>
            ))}
          </dl>
        )}
        {isUnfolded && Boolean(content) && <div className="tw:mt-3">{content}</div>}
        {showsDetails && !isActionBeside && <RowActions actions={actions} row={row} className="tw:mt-3" />}
      </RowElement>
    </RowNameId>
  );
}
