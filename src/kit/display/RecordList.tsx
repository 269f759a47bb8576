import { useId, type ReactNode } from "react";
import { RowMenu, type Actions } from "../actions/Actions";
import { RowNameId } from "../actions/row-name";
import { cn } from "../cn";
import { NotedCell, type Notes } from "../table/NotedCell";

interface RecordListProps {
  /** `RecordRow`, or a `li` of its own for what needs more room. */
  children: ReactNode;
  /** With a border around it, where the list stands among fields. */
  isFramed?: boolean;
  "aria-label"?: string;
  "data-walkthrough"?: string;
}

/** A few records, a row each. Those that have columns, pages or filters are a `DataTable`. */
export const RecordList = ({ isFramed, ...rest }: RecordListProps) => (
  <ul
    {...rest}
    className={cn(
      "tw:divide-y tw:divide-line tw:empty:hidden",
      // A card that holds nothing else has its own distance.
      isFramed ? "tw:rounded-control tw:border tw:border-line tw:*:px-3" : "tw:first:*:first:pt-0 tw:last:*:last:pb-0",
    )}
  />
);

interface RecordRowProps {
  title: ReactNode;
  /** Stand below the title, more quietly. */
  notes?: Notes;
  /** Each note gets a line of its own. */
  isStacked?: boolean;
  /** What stands at the row's end: a state, a date, buttons. Where there is no room for it, it goes below. */
  children?: ReactNode;
  /** The row's actions, behind three dots. */
  rowMenu?: Actions | false;
}

export function RecordRow({ title, notes, isStacked, children, rowMenu }: RecordRowProps) {
  const nameId = useId();
  return (
    <li className="tw:flex tw:items-center tw:gap-2 tw:py-2.5">
      <RowNameId value={nameId}>
        <div className="tw:flex tw:min-w-0 tw:grow tw:flex-wrap tw:items-center tw:gap-x-4 tw:gap-y-1.5">
          <div className="tw:min-w-0 tw:grow tw:basis-40 tw:font-medium">
            <NotedCell notes={notes} isStacked={isStacked}>
              <span id={nameId}>{title}</span>
            </NotedCell>
          </div>
          <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:text-sm tw:text-ink-soft tw:empty:hidden">
            {children}
          </div>
        </div>
        {rowMenu && <RowMenu actions={rowMenu} />}
      </RowNameId>
    </li>
  );
}
