import { useMemo } from "react";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { onUserChange } from "@/kernel/session/sign-out-steps";
import {
  extractedDataPoints,
  fieldConflicts,
  fieldDefinitions,
  type FieldDefinition,
  type FieldOwner,
  type FieldScope,
} from "./field-records";
import { fieldsOf, type CustomFieldCandidate, type FieldValue } from "./field-values";
import { sharedValue } from "@/kit/browser/shared-value";
import { useCollection } from "./useCollection";

/** The conflicts that were put off, until the page is loaded again. */
const skipped = sharedValue<readonly string[]>([]);
onUserChange((hasAnotherCome) => hasAnotherCome && skipped.set([]));

interface Promotion {
  sourceField: CustomFieldCandidate;
  scope: FieldScope;
  label: string;
  section: string;
  isPii: boolean;
}

/** The further fields of the event's records, and the ways in which people settle them. */
export function useFieldValues() {
  const event = useOpenEvent();
  const definitions = useCollection(fieldDefinitions);
  const conflicts = useCollection(fieldConflicts);
  const points = useCollection(extractedDataPoints);
  const put = skipped.use();
  const open = useMemo(
    () => conflicts.rows.filter(({ id, candidateIndex }) => candidateIndex === null && !put.includes(id)),
    [conflicts.rows, put],
  );

  return {
    /** For `LoadState`, where only the conflicts are shown. */
    conflicts,
    /** Those that nobody has settled. */
    fieldConflicts: open,
    fieldDefinitions: definitions.rows,
    extractedDataPoints: points.rows,
    /** `own` are the record's own values; `documentIds` name the documents that are filed under it. */
    fieldsOf: (owner: FieldOwner, { own, documentIds }: { own?: FieldValue[]; documentIds: readonly string[] }) =>
      fieldsOf(owner, {
        own,
        definitions: definitions.rows,
        conflicts: conflicts.rows,
        points: points.rows.filter(({ documentId }) => documentIds.includes(documentId)),
      }),

    resolveFieldConflict(conflictId: string, candidateId: string): void {
      const conflict = open.find(({ id }) => id === conflictId);
      const candidateIndex = conflict?.candidates.findIndex(({ id }) => id === candidateId) ?? -1;
      if (conflict && candidateIndex >= 0) void conflicts.change(conflict, { candidateIndex });
    },
    dismissFieldConflict: (conflictId: string) => skipped.set([...skipped.get(), conflictId]),

    /** Collects what documents say under the candidate's key from now on; every such line becomes a value. */
    promoteCustomField({ sourceField, scope, ...definition }: Promotion): Promise<FieldDefinition> {
      const { entityKind, key, inferredType: type } = sourceField;
      const eventId = scope === "event" ? event.id : null;
      const place = { brandId: event.owner.id, eventId, displayOrder: 9000, isPromoted: true };
      return definitions.add({ ...definition, ...place, entityKind, key, type });
    },
  };
}
