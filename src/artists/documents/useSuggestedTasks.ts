import { useEffect, useRef } from "react";
import { extractedDataPoints } from "@/workspace/field-records";
import { suggestTasksFromDocument } from "@/workspace/task-suggestions";
import { useCollection } from "@/workspace/useCollection";
import { useWorkspace } from "@/workspace/useWorkspace";
import type { ManagedDocument } from "../documents";

const textOrNull = (value: unknown) => (typeof value === "string" ? value : null);

/** Orin suggests what follows from the documents that she finishes reading while the page is open. */
export function useSuggestedTasks(documents: readonly ManagedDocument[]): void {
  const { eventId } = useWorkspace();
  const points = useCollection(extractedDataPoints).rows;
  const awaited = useRef(new Set<string>());
  useEffect(() => {
    for (const { id, name, module, subject, analysis } of documents) {
      if (analysis.status !== "analyzed") {
        if (analysis.status !== "failed") awaited.current.add(id);
      } else if (awaited.current.delete(id)) {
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
    }
  }, [documents, eventId, points]);
}
