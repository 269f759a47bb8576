import type { ReactNode } from "react";
import { joined, type Note } from "./joined";

export type Notes = Note | readonly Note[];

interface Props {
  children: ReactNode;
  /** Several are joined on one line. */
  notes: Notes;
  /** Each note gets a line of its own. */
  isStacked?: boolean;
}

/** A table's cell with a quieter line under it, of those notes that there are. */
export function NotedCell({ children, notes, isStacked }: Props) {
  const given = [notes].flat().filter(Boolean);
  const lines = isStacked || given.length < 2 ? given : [joined(given)];
  return (
    <div className="tw:min-w-0 tw:wrap-anywhere tw:whitespace-normal">
      <div>{children}</div>
      {lines.map((line, place) => (
        <div key={place} className="tw:text-sm tw:font-normal tw:text-ink-soft">
          {line}
        </div>
      ))}
    </div>
  );
}
