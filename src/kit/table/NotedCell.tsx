import { Fragment, type ReactElement, type ReactNode } from "react";

type Note = string | ReactElement | false | null | undefined;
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

const joined = (notes: readonly Note[]): ReactNode =>
  notes.every((note) => typeof note === "string")
    ? notes.join(" · ")
    : notes.map((note, place) => (
        <Fragment key={place}>
          {place > 0 && " · "}
          {note}
        </Fragment>
      ));
