import { useState } from "react";

/** The ticked rows of a `ListSection`. One that a colleague moves on to another state meanwhile is ticked no longer. */
export function useTickedRows<Row extends { id: string }>(rows: readonly Row[], stateOf: (row: Row) => string) {
  const [ticked, setTicked] = useState<ReadonlyMap<string, string>>(new Map());
  const selected = rows.filter((row) => ticked.get(row.id) === stateOf(row));
  return {
    selected,
    selectedIds: new Set(selected.map(({ id }) => id)),
    onChange: (ids: ReadonlySet<string>) =>
      setTicked(new Map(rows.filter(({ id }) => ids.has(id)).map((row) => [row.id, stateOf(row)]))),
    clear: () => setTicked(new Map()),
  };
}
