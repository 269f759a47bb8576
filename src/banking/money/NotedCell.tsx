import type { ReactNode } from "react";

/** A table's cell with a quieter line under it, of those notes that there are. */
export function NotedCell({ children, notes }: { children: ReactNode; notes: (string | false | null | undefined)[] }) {
  const note = notes.filter(Boolean).join(" · ");
  return (
    <div className="tw:min-w-0 tw:wrap-anywhere tw:whitespace-normal">
      <div>{children}</div>
      {note && <div className="tw:text-xs tw:font-normal tw:text-ink-soft">{note}</div>}
    </div>
  );
}
