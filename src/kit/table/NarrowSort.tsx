/*
 * Turns the sortable columns into a select that picks the sort key, beside a button that flips the
 * direction. It keeps no state of its own: both controls hand a whole new sort to the caller, and
 * what they show follows from the sort passed in.
 */
import { useTranslation } from "react-i18next";
import { Button } from "../actions/Button";
import { cn } from "../cn";
import { Icon } from "../icons/Icon";
import { Select } from "../select/Select";
import type { DataTableColumn, TableSort } from "./column";

interface NarrowSortProps<Row> {
  columns: readonly DataTableColumn<Row>[];
  sort?: TableSort;
  /**
   * Picking another column keeps the current direction, or starts with "asc" when nothing is
   * sorted yet.
   */
  onChange: (sort: TableSort) => void;
}

/** Sorting where there is no header row to press. */
export function NarrowSort<Row>({ columns, sort, onChange }: NarrowSortProps<Row>) {
  const { t } = useTranslation();
  // An option needs plain text, so a title that is not a string gives way to the column's key
  // unless there is a copyTitle.
  const options = columns.flatMap(({ key, title, copyTitle, sortable }) =>
    sortable ? [{ value: key, label: copyTitle ?? (typeof title === "string" ? title : key) }] : [],
  );
  if (options.length === 0) return null;
  const isAscending = sort?.direction !== "desc";
  return (
    <div className="tw:flex tw:items-center tw:gap-2 tw:px-4 tw:pb-3 tw:[:first-child>&]:pt-3">
      <Select
        size="sm"
        ariaLabel={t("sortBy")}
        placeholder={t("sortBy")}
        options={options}
        value={options.find(({ value }) => value === sort?.key) ?? null}
        onChange={(option) => option && onChange({ key: option.value, direction: sort?.direction ?? "asc" })}
      />
      {sort && (
        <Button
          variant="tertiary"
          size="icon"
          className="tw:size-8"
          aria-label={t(isAscending ? "ascending" : "descending")}
          onClick={() => onChange({ ...sort, direction: isAscending ? "desc" : "asc" })}
          startIcon={<Icon name="arrow" size={14} className={cn(isAscending ? "tw:-rotate-90" : "tw:rotate-90")} />}
        />
      )}
    </div>
  );
}
