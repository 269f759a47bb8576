/*
 * Draws a table's rows, wide or stacked, for the indexes that useVirtualRows names, with spacers
 * standing for the height of the rows left out of a long list. Each index goes through a memoised
 * slot, so ticking or opening one row does not by itself redraw the others.
 */
import { memo, useCallback, type ReactNode } from "react";
import { NarrowRow } from "./NarrowRow";
import { isLongList, type RowParts, type RowState } from "./row-parts";
import { useVirtualRows } from "../grid/useVirtualRows";
import { WideRow } from "./WideRow";

/**
 * Scroll anchoring is off for the spacers, so the browser does not hold the scroll position by an
 * element whose height keeps changing.
 */
const ROOM = "tw:col-span-full tw:[overflow-anchor:none]";
const ROW_HEIGHT = { wide: 49, narrow: 76 };

const RowSlot = memo(function RowSlot({ draw, ...state }: RowState & { draw: (state: RowState) => ReactNode }) {
  return draw(state);
});

export interface TableBodyProps<Row> {
  rows: readonly Row[];
  /**
   * Runs parallel to rows: ids[3] belongs to rows[3]. The ids are also the React keys and must be
   * unique.
   */
  ids: readonly string[];
  parts: RowParts<Row>;
  expandedIds: ReadonlySet<string>;
  selectedIds?: ReadonlySet<string>;
  isNarrow: boolean;
}

/** The rows of a table, as parts of a `table` or `ul`; of a long list only those near the visible part of the page. */
export function TableBody<Row>({ rows, ids, parts, expandedIds, selectedIds, isNarrow }: TableBodyProps<Row>) {
  const isLong = isLongList(ids, parts);
  const { startRef, before, after, indexes, measure } = useVirtualRows(
    ids,
    isNarrow ? ROW_HEIGHT.narrow : ROW_HEIGHT.wide,
    isLong,
  );
  const Room = isNarrow ? "li" : "tbody";

  // New rows, new parts or a change of layout make a new function, which gets past the memo and
  // redraws the rows on show. Parts should therefore keep its identity between renders.
  const draw = useCallback(
    (state: RowState) => {
      const row = rows[state.index];
      if (row === undefined) return null;
      const Row = isNarrow ? NarrowRow : WideRow;
      return <Row row={row} parts={parts} {...state} />;
    },
    [rows, parts, isNarrow],
  );

  return (
    <>
      {isLong && <Room aria-hidden ref={startRef} className={ROOM} style={{ height: before }} />}
      {indexes.map((index) => {
        const id = ids[index] ?? "";
        return (
          <RowSlot
            key={id}
            id={id}
            index={index}
            isExpanded={expandedIds.has(id)}
            isSelected={selectedIds?.has(id) ?? false}
            measure={measure}
            draw={draw}
          />
        );
      })}
      {isLong && <Room aria-hidden className={ROOM} style={{ height: after }} />}
    </>
  );
}
