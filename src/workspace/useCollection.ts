import { useQuery } from "@tanstack/react-query";
import { useMemo } from "react";
import { parse } from "@/kernel/api/record";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { changesOf, isSame } from "@/kernel/form/form-values";
import type { Collection, WorkspaceRecord } from "./collection";
import { collectionQuery, pathOf } from "./collection-rows";
import { unsentChanges, withUnsent, writesOf } from "./collection-writes";
import { refuseUnread } from "./live/unsent-fields";

interface SubmittedRow<Row> {
  changes: Partial<Row>;
  saved?: Row;
  fields?: string[];
}

/**
 * One of the workspace's lists, for `LoadState`, with its `rows` (none while it loads) and the ways to change it. Each
 * change shows at once, and gives the server's record as a promise that nobody has to wait for: the user hears of a
 * refusal in any case, from the form that waits or else from the workspace.
 */
export function useCollection<Row extends WorkspaceRecord>(collection: Collection<Row>) {
  const { id: eventId } = useOpenEvent();
  const query = useQuery(collectionQuery(collection, eventId));
  const unsent = unsentChanges.use()[pathOf(collection, eventId)];
  const data = useMemo(() => query.data && withUnsent(query.data, unsent), [query.data, unsent]);
  const writes = useMemo(() => writesOf(collection, eventId), [collection, eventId]);
  const rows = data ?? [];
  /** For a form's `valuesOf`. */
  const readCopy = (copy: unknown) => parse(collection.of, copy);

  /** What a `FormDialog` needs to edit this record, or to add one that starts with the `fresh` values. */
  function formOf(opened: Row | undefined, fresh: Partial<Row> = {}) {
    // As others have left it meanwhile, which the form follows. A deleted one stays, with what was typed.
    const row = rows.find(({ id }) => id === opened?.id) ?? opened;
    return {
      initialValues: row ?? { ...readCopy({ id: "new" }), ...fresh },
      valuesOf: readCopy,
      // Its writes name the version, once the server has given one.
      now: false as const,
      onSubmit(values: Row, { changes, saved, fields = [] }: SubmittedRow<Row>) {
        if (import.meta.env.DEV) refuseUnread(collection, values, fields);
        if (!row) return writes.add(values);
        // A newer version may differ only in figures that nobody edits, such as how many places are taken.
        const isAsSeen =
          saved &&
          isSame(collection.toBody(row), collection.toBody(saved)) &&
          Object.values(changesOf(saved, row)).every((value) => typeof value === "number");
        return writes.change(isAsSeen ? { ...values, version: row.version } : values, changes);
      },
    };
  }

  return { ...query, data, rows, ...writes, readCopy, formOf };
}
