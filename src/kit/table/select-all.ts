import type { DataTableProps } from "./data-table-props";

/** How the tick box above the rows stands, and what it does: rows that a search hides keep their state. */
export function selectAll<Row>(
  { selection, getRowId }: Pick<DataTableProps<Row>, "selection" | "getRowId">,
  rows: readonly Row[],
) {
  if (!selection) return {};
  const { selectedIds, onChange, isSelectable = () => true } = selection;
  const ids = rows.flatMap((row, index) => (isSelectable(row) ? [String(getRowId(row, index))] : []));
  const selected = ids.filter((id) => selectedIds.has(id));
  const isAllSelected = ids.length > 0 && selected.length === ids.length;
  return {
    isAllSelected,
    isPartiallySelected: selected.length > 0 && !isAllSelected,
    onToggleSelectAll() {
      const next = new Set(selectedIds);
      for (const id of ids) next[isAllSelected ? "delete" : "add"](id);
      onChange(next);
    },
  };
}
