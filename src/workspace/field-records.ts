// What the server knows of an artist's or another record's further fields. `useFieldValues` brings it together.
import { anyRecord, textOr } from "@/kernel/api/fallback-fields";
import { field, flag, id, list, number, optional, parse, record, text, type Infer } from "@/kernel/api/record";
import { collection } from "./collection";

export type FieldValueType =
  | "currency"
  | "duration_minutes"
  | "time"
  | "datetime"
  | "date"
  | "enum"
  | "boolean"
  | "number"
  | "string"
  | "textarea"
  | "rich_text"
  | "entity_ref"
  | "json";

/** "brand": on every such record of every event of the brand. */
export type FieldScope = "brand" | "event";

/** What a field belongs to: an artist is `{ entityKind: "booking", entityId: artist.id }`. */
export interface FieldOwner {
  entityKind: string;
  entityId: string;
}

const fieldValueType = textOr("string") as ReturnType<typeof field<FieldValueType>>;

const SentDefinition = record({
  key: text,
  entityKind: text,
  label: text,
  type: fieldValueType,
  section: textOr("other"),
  displayOrder: number,
  origin: textOr("brand"),
  brandId: optional(text),
  /** Null for a field of all the brand's events. */
  eventId: optional(text),
  isPromoted: flag,
  isPii: flag,
  createdAt: text,
  createdByCustomerId: optional(text),
  version: number,
});
const FieldDefinition = field((value) => {
  const sent = parse(SentDefinition, value);
  const scope = sent.eventId ? `event-${sent.eventId}` : `brand-${sent.brandId}`;
  return { ...sent, id: `${definitionIdOf(sent.entityKind, sent.key)}-${scope}` };
});
export type FieldDefinition = Infer<typeof FieldDefinition>;

export const definitionIdOf = (entityKind: string, key: string) => `fd-${entityKind}-${key}`;

/** The fields that the team has made of unknown lines in documents, for this event or for all of the brand's. */
export const fieldDefinitions = collection({
  path: "field-definitions",
  kind: "field_definition",
  of: FieldDefinition,
  toBody: ({ key, entityKind, label, type, section, isPii, eventId }) => ({
    key,
    entity_kind: entityKind,
    label,
    type,
    section,
    is_pii: isPii,
    scope: eventId ? "event" : "brand",
  }),
  label: "eventManagement:records.field",
  nameOf: ({ label }) => label,
});

const unread = field((value) => value ?? null);

const Candidate = record({
  value: unread,
  sourceDocumentId: optional(text),
  sourceDocumentName: optional(text),
  confidence: optional(number),
  extractedAt: text,
});
const SentConflict = record({
  id,
  fieldDefinitionId: text,
  field: record({ key: text, label: text, dataType: fieldValueType }),
  entityKind: text,
  entityId: text,
  candidates: list(Candidate),
  detectedAt: text,
  /** The import of bookings during which it was found. */
  detectedDuringImportId: optional(text),
  /** The position of the reading that was chosen, once one is. */
  candidateIndex: optional(number),
  resolvedValueId: optional(text),
  resolvedAt: text,
  resolvedByCustomerId: optional(text),
  version: number,
});
const FieldConflict = field((value) => {
  const { field: about, candidates, ...conflict } = parse(SentConflict, value);
  return {
    ...conflict,
    fieldKey: about.key || conflict.fieldDefinitionId.replace(definitionIdOf(conflict.entityKind, ""), ""),
    fieldLabel: about.label,
    fieldDataType: about.dataType,
    candidates: candidates.map((candidate, at) => ({
      ...candidate,
      id: `${conflict.id}-cand-${at}`,
      extractedAt: candidate.extractedAt || conflict.detectedAt,
    })),
  };
});
/** Documents that say different things about one field. */
export type FieldConflict = Infer<typeof FieldConflict>;

export const fieldConflicts = collection({
  path: "field-conflicts",
  kind: "field_conflict",
  of: FieldConflict,
  toBody: ({ candidateIndex }) => ({ candidate_index: candidateIndex }),
  label: "eventManagement:records.field",
  nameOf: ({ fieldLabel, fieldKey }) => fieldLabel || fieldKey,
});

const ExtractedDataPoint = record({
  id,
  documentId: text,
  /** "amount", "date", "deadline", "contact", "requirement", "contract_term" and others. */
  entityType: text,
  entityKey: text,
  entityLabel: text,
  entityValue: anyRecord,
  confidence: optional(number),
  extractedAt: text,
  version: number,
});
/** One fact that Orin has read in a document. */
export type ExtractedDataPoint = Infer<typeof ExtractedDataPoint>;

export const extractedDataPoints = collection({
  path: "extracted-data",
  kind: "extracted_data_point",
  of: ExtractedDataPoint,
  label: "eventManagement:records.field",
  nameOf: ({ entityLabel }) => entityLabel,
  pageSize: 100,
});
