/*
 * Gives a plain string when all notes left are strings, "" when none are left, and keyed fragments
 * once an element is among them.
 */
import { Fragment, type ReactElement, type ReactNode } from "react";

export type Note = string | ReactElement | false | null | undefined;

/** Those notes that there are, on one line: "Steward · +44 7700 900123". */
export function joined(notes: readonly Note[]): ReactNode {
  const given = notes.filter(Boolean);
  if (given.every((note) => typeof note === "string")) return given.join(" · ");
  return given.map((note, place) => (
    <Fragment key={place}>
      {place > 0 && " · "}
      {note}
    </Fragment>
  ));
}
