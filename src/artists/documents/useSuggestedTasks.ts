/*
 * Watches a list of documents and, once one seen unfinished turns up as analysed, passes what was
 * read in it to the task suggestions. The set in `awaited` links the two sightings and lasts as
 * long as the component. In live mode the points are refreshed first and then taken from the query
 * cache, in that order, since the list may be ahead of them.
 */
import { useEffect, useRef } from "react";
import { queryClient } from "@/kernel/cache/query-client";
import { refresh } from "@/kernel/cache/refresh";
import { collectionQuery, pathOf } from "@/workspace/collection-rows";
import { extractedDataPoints } from "@/workspace/field-records";
import { suggestTasksFromDocument } from "@/workspace/task-suggestions";
import { useCollection } from "@/workspace/useCollection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { isWorkspaceLive } from "@/workspace/workspace-mode";
import type { ManagedDocument } from "../documents";

const textOrNull = (value: unknown) => (typeof value === "string" ? value : null);

async function suggestFrom(eventId: string, { id, name, module, subject }: ManagedDocument): Promise<void> {
  // The document may arrive before what was read in it.
  if (isWorkspaceLive) await refresh({ path: pathOf(extractedDataPoints, eventId) });
  // Read from the cache after the wait, because points taken at render time could be the older
  // ones. An unfilled cache counts as no points.
  const points = queryClient.getQueryData(collectionQuery(extractedDataPoints, eventId).queryKey) ?? [];
  const read = points
    .filter(({ documentId }) => documentId === id)
    .map(({ entityType: type, entityValue: { item, category, quantity } }) => ({
      type,
      item: textOrNull(item),
      category: textOrNull(category),
      quantity: typeof quantity === "number" ? quantity : null,
    }));
  suggestTasksFromDocument(eventId, { id, name, module, subject, points: read });
}

/** Orin suggests what follows from the documents that she finishes reading while the page is open. */
export function useSuggestedTasks(documents: readonly ManagedDocument[]): void {
  const { eventId } = useWorkspace();
  useCollection(extractedDataPoints);
  const awaited = useRef(new Set<string>());
  useEffect(() => {
    for (const document of documents)
      if (document.analysis.status === "analyzed") {
        // `delete` is true only for an id that was in the set. A document already analysed at
        // first sight therefore suggests nothing, and later runs over the same list don't repeat a
        // suggestion.
        if (awaited.current.delete(document.id)) void suggestFrom(eventId, document);
      } else if (document.analysis.status !== "failed") awaited.current.add(document.id);
  }, [documents, eventId]);
}
