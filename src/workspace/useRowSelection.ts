import { useState } from "react";
import { selectAll } from "@/kit/table/select-all";
import { toggled } from "@/kit/table/toggled";

interface RowSelectionOptions<Row> {
  /** The whole list. */
  rows: readonly Row[];
  /** Those that its filters leave. */
  filtered: readonly Row[];
  selectableFilter?: (row: Row) => boolean;
}

/** The ticked rows of a list that is no table (a `DataTable` has its own `selection`). Filters hide them, but keep them. */
export function useRowSelection<Row extends { id: string }>({
  rows,
  filtered,
  selectableFilter: isSelectable = () => true,
}: RowSelectionOptions<Row>) {
  const [selectedIds, setSelectedIds] = useState<ReadonlySet<string>>(new Set());
  const selection = { selectedIds, onChange: setSelectedIds, isSelectable };
  const all = selectAll({ selection, getRowId: ({ id }) => id }, filtered);
  return {
    selectedIds,
    selectedRows: rows.filter(({ id }) => selectedIds.has(id)),
    selectableVisible: filtered.filter(isSelectable),
    allSelectableSelected: !!all.isAllSelected,
    toggleSelected: (id: string) => setSelectedIds((held) => toggled(held, id)),
    toggleSelectAll: () => all.onToggleSelectAll?.(),
    clearSelection: () => setSelectedIds(new Set()),
  };
}
