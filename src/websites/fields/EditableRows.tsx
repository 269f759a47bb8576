/*
 * Renders a list of rows that can be sorted, removed and added to, without keeping a copy of them.
 * Each action passes a new list to `onChange`, and the screen follows only when the caller hands
 * it back as `rows`. How a row is identified, named and filled comes from the caller's functions.
 */
import type { ReactNode } from "react";
import { Button } from "@/kit/actions/Button";
import { SortableList } from "@/kit/drag/SortableList";
import { Icon } from "@/kit/icons/Icon";
import { DisclosurePanel } from "@/kit/layout/DisclosurePanel";

interface EditableRowsProps<Row> {
  rows: Row[];
  /**
   * An id made from the index belongs to the place and not to the row, so it doesn't follow a row
   * that moves.
   */
  idOf: (row: Row, index: number) => string | number;
  nameOf: (row: Row, index: number) => string;
  /** An empty row stands open, to be filled in. */
  isEmpty: (row: Row) => boolean;
  /** The row's own fields. */
  children: (row: Row, index: number) => ReactNode;
  addLabel: string;
  removeLabel: string;
  /**
   * Called at each press of the add button. It should give a new object each time, as rows are
   * looked up by identity.
   */
  newRow: () => Row;
  /**
   * Left out, it counts as infinite, so adding is never disabled.
   */
  maxRows?: number;
  onChange: (rows: Row[]) => void;
}

/** Rows that are put in order, each with its fields folded away. */
export function EditableRows<Row>(props: EditableRowsProps<Row>) {
  const { rows, idOf, nameOf, isEmpty, children, addLabel, removeLabel, newRow, maxRows = Infinity, onChange } = props;
  // The sortable list asks for a label with the row alone, so its index is found by identity. An
  // object that stood in `rows` twice would be labelled by its first place both times.
  return (
    <>
      <SortableList
        items={rows}
        getItemId={idOf}
        getItemLabel={(row) => nameOf(row, rows.indexOf(row))}
        onReorder={onChange}
        renderItem={(row, { index, handle }) => (
          <div className="tw:flex tw:items-start tw:gap-1 tw:[&>:first-child]:mt-2.5">
            {handle}
            <DisclosurePanel
              className="tw:grow"
              title={<span className="tw:line-clamp-1 tw:wrap-anywhere">{nameOf(row, index)}</span>}
              defaultOpen={isEmpty(row)}
            >
              <div className="tw:flex tw:flex-col tw:gap-3">
                {children(row, index)}
                <Button
                  variant="secondary"
                  size="sm"
                  fitContent
                  startIcon={<Icon name="trash" size={14} />}
                  onClick={() => onChange(rows.toSpliced(index, 1))}
                >
                  {removeLabel}
                </Button>
              </div>
            </DisclosurePanel>
          </div>
        )}
      />
      <Button
        variant="tertiary"
        size="sm"
        fitContent
        disabled={rows.length >= maxRows}
        startIcon={<Icon name="plus" size={14} />}
        onClick={() => onChange([...rows, newRow()])}
      >
        {addLabel}
      </Button>
    </>
  );
}
