/*
 * Keeps the id of at most one expanded row and of the row whose details are loading. A press
 * enters through handleRowExpand, which with isAsyncDetails waits for load before it expands the
 * row. latestPress numbers the loads, so that one overtaken by a later press or a collapse leaves
 * the state alone when it settles.
 */
import { useRef, useState } from "react";
import { formatLoadError } from "../../../values/format-error";
import { showToast } from "../../../popups/toast";
import type { SortableTableProps } from "./sortable-table-props";
import { idOf } from "./useSortableRows";

/** The one expanded row of an older table, and the row whose details are loading. */
export function useExpandedRow<Row extends object>(props: SortableTableProps<Row>, rows: readonly Row[]) {
  const [expandedId, setExpandedId] = useState(props.expandedRowId == null ? null : String(props.expandedRowId));
  const [loadingId, setLoadingId] = useState<string | null>(null);
  const latestPress = useRef(0);
  // An empty list is spared, so an id given at the start survives until rows arrive.
  if (expandedId !== null && rows.length > 0 && !rows.some((row) => idOf(row) === expandedId)) setExpandedId(null);

  /** Answers whether the row's details arrived while they were still wanted. */
  async function load(row: Row): Promise<boolean> {
    // If row A takes number 1 and row B number 2, A's late arrival finds 1 !== 2 and leaves B's
    // loading mark in place.
    const press = ++latestPress.current;
    setLoadingId(idOf(row));
    try {
      await props.getDetailRowData?.(row);
      return press === latestPress.current;
    } catch (error) {
      showToast(formatLoadError(error), "error");
      if (press === latestPress.current) setExpandedId(null);
      return false;
    } finally {
      if (press === latestPress.current) setLoadingId(null);
    }
  }

  function collapse() {
    // Makes a load still under way outdated, so it can't expand its row after this.
    latestPress.current++;
    setLoadingId(null);
    setExpandedId(null);
  }

  async function handleRowExpand(row: Row) {
    const id = idOf(row);
    if (props.isAsyncDetails && id === expandedId) return collapse();
    if (props.isAsyncDetails && !(await load(row))) return;
    props.onRowExpandClick?.(row);
    setExpandedId(id === expandedId ? null : id);
    if (!props.scrollToRowEnabled) return;
    requestAnimationFrame(() =>
      document
        .getElementById(`table-row-${id}`)
        ?.scrollIntoView({ behavior: "smooth", block: "center", inline: "start" }),
    );
  }

  return { expandedId, loadingId, handleRowExpand, collapse };
}
