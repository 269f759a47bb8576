import type { ReactNode } from "react";

/** A cell's main line, with quieter ones under it. Empty notes are left out. */
export const TwoLines = ({
  children,
  notes,
}: {
  children: ReactNode;
  notes: (string | false | null | undefined)[];
}) => (
  <div className="tw:min-w-0 tw:wrap-anywhere tw:whitespace-normal">
    <div>{children}</div>
    {notes.map(
      (note, place) =>
        note && (
          <div key={place} className="tw:text-sm tw:font-normal tw:text-ink-soft">
            {note}
          </div>
        ),
    )}
  </div>
);
