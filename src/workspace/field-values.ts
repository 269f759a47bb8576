// The values of an artist's or another record's further fields: what the booking says itself, and what Orin has read in
// documents. `useFieldValues` adds what people chose and collect.
import {
  definitionIdOf,
  type ExtractedDataPoint,
  type FieldConflict,
  type FieldDefinition,
  type FieldOwner,
  type FieldValueType,
} from "./field-records";

/**
 * All three are null when the record states the value itself. A reading carries the document, the
 * point and the confidence it came with.
 */
interface Sourced {
  sourceDocumentId: string | null;
  sourceExtractedDataPointId: string | null;
  confidence: number | null;
}

/** An amount is `{ amount, currency }` in major units, a date a text, a count a number. */
export interface FieldValue extends FieldOwner, Sourced {
  id: string;
  /**
   * `fieldsOf` merges by this, not by `id`, and keeps one value for each definition.
   */
  fieldDefinitionId: string;
  value: unknown;
  updatedAt: string;
  updatedBy: string | null;
}

/** What a document says and no field is there for. */
export interface CustomFieldCandidate extends FieldOwner, Sourced {
  id: string;
  key: string;
  /** The document gave the key; else it holds the line's number. */
  isNamed: boolean;
  inferredType: FieldValueType;
  value: unknown;
  section: string;
  /**
   * Null as it comes from `extractedValues`; `fieldsOf` fills it in when a definition of the same
   * kind and key is there.
   */
  promotedToFieldDefinitionId: string | null;
}

const NO_SOURCE: Sourced = { sourceDocumentId: null, sourceExtractedDataPointId: null, confidence: null };
/**
 * Built from the record and the key alone, so the same field has the same id on each run, such as
 * "fv-booking-7-fee_amount". Two readings of one field share it too, until `fieldsOf` keeps one of
 * them.
 */
const valueIdOf = ({ entityKind, entityId }: FieldOwner, key: string) => `fv-${entityKind}-${entityId}-${key}`;

/** What a booking says itself, as its values are given in `ArtistBooking`. */
interface Booking {
  id: string;
  performanceType: string;
  setTime: string;
  setDuration: string;
  performanceFeeAmount: number;
  performanceFeeCurrency: string;
  depositAmount: number;
  depositDueDate: string;
  balanceAmount: number;
  balanceDueDate: string;
  travelPartySize: number | null;
  checkInDate: string | null;
  checkOutDate: string | null;
  accommodationId: string | null;
  flightRequirements: string;
  groundTransportRequirements: string;
  accommodationRequirements: string;
  guestList: number;
  billing: string;
  specialClauses: string;
  primaryContactName: string | null;
  primaryContactEmail: string | null;
  primaryContactPhone: string | null;
}

/**
 * Takes a hyphen or an en dash, with or without spaces around it. It is anchored at both ends, so
 * "9pm" or a time with further words doesn't match. Only the shape is checked, not whether the
 * hour exists.
 */
const SET_TIME = /^(\d{1,2}:\d{2})\s*[-–]\s*(\d{1,2}:\d{2})$/;

/**
 * Works out a raw value for each key first and drops the falsy ones at the end. The helpers
 * therefore return false for what doesn't count, and an empty text, null, undefined or NaN needs
 * no check of its own.
 */
export function bookingFieldValues(booking: Booking): FieldValue[] {
  const owner = { entityKind: "booking", entityId: booking.id };
  // Zero means that no amount is known. Fee, deposit and balance share the one currency of the
  // fee.
  const money = (amount: number) => amount > 0 && { amount, currency: booking.performanceFeeCurrency };
  // Only the exact text "N/A" is left out; "TBC" stays as the value of the date.
  const due = (day: string) => day !== "N/A" && day;
  const positive = (count: number | null) => (count ?? 0) > 0 && count;
  // Without a match `exec` gives null, and the empty array leaves both times undefined, so that
  // both fields drop out together. The skipped first item is the whole match.
  const [, start, end] = SET_TIME.exec(booking.setTime) ?? [];
  // The type is turned into a key: "Live  band" becomes "live_band", as a run of spaces gives one
  // underscore. `parseInt` reads the leading digits, so "75 min" gives 75, while "TBC" gives NaN
  // and drops out.
  const values: Record<string, unknown> = {
    performance_type: booking.performanceType.toLowerCase().replaceAll(/\s+/g, "_"),
    set_time_start: start,
    set_time_end: end,
    set_duration_minutes: Number.parseInt(booking.setDuration, 10),
    fee_amount: money(booking.performanceFeeAmount),
    deposit_amount: money(booking.depositAmount),
    deposit_due_date: due(booking.depositDueDate),
    balance_amount: money(booking.balanceAmount),
    balance_due_date: due(booking.balanceDueDate),
    travel_party_size: positive(booking.travelPartySize),
    check_in_date: booking.checkInDate,
    check_out_date: booking.checkOutDate,
    accommodation_id: booking.accommodationId,
    flight_requirements: booking.flightRequirements,
    ground_transport: booking.groundTransportRequirements,
    accommodation_requirements: booking.accommodationRequirements,
    guest_list_count: positive(booking.guestList),
    billing_target: booking.billing,
    special_conditions: booking.specialClauses,
    primary_contact_name: booking.primaryContactName,
    primary_contact_email: booking.primaryContactEmail,
    primary_contact_phone: booking.primaryContactPhone,
  };
  return Object.entries(values).flatMap(([key, value]) =>
    value
      ? {
          ...owner,
          ...NO_SOURCE,
          id: valueIdOf(owner, key),
          fieldDefinitionId: definitionIdOf(owner.entityKind, key),
          value,
          // They are as old as the booking, and nobody's own entry.
          updatedAt: "",
          updatedBy: null,
        }
      : [],
  );
}

/** The fields that Orin knows, by what kind of fact it found and what it called it. */
const KNOWN_FIELDS: Record<string, string> = {
  "amount:fee": "fee_amount",
  "amount:fee_amount": "fee_amount",
  "amount:performance_fee": "fee_amount",
  "amount:deposit": "deposit_amount",
  "amount:deposit_amount": "deposit_amount",
  "amount:balance": "balance_amount",
  "amount:balance_amount": "balance_amount",
  "date:deposit_due_date": "deposit_due_date",
  "deadline:deposit": "deposit_due_date",
  "deadline:deposit_due_date": "deposit_due_date",
  "date:balance_due_date": "balance_due_date",
  "deadline:balance": "balance_due_date",
  "deadline:balance_due_date": "balance_due_date",
  "date:engagement_date_time": "engagement_date_time",
  "date:performance_date": "engagement_date_time",
  "requirement:accommodation": "accommodation_requirements",
  "requirement:accommodation_requirements": "accommodation_requirements",
  "requirement:flights": "flight_requirements",
  "requirement:flight_requirements": "flight_requirements",
  "requirement:ground_transport": "ground_transport",
};

/** Where the facts of a kind are shown; `eventManagement:importedDetails.groups` names the places. */
const SECTIONS: Record<string, string> = {
  date: "performance",
  venue: "performance",
  deliverable: "performance",
  amount: "finance",
  deadline: "finance",
  contract_term: "finance",
  risk_flag: "finance",
  travel: "travel",
  technical_requirement: "technical",
  hospitality_requirement: "hospitality",
  catering_requirement: "catering",
  requirement: "additional",
  contact: "additional",
  organization: "additional",
};

/**
 * Kinds that aren't listed, such as "travel" or "risk_flag", count as "json" in `extractedValues`
 * and keep their whole value.
 */
const TYPES: Record<string, FieldValueType> = {
  amount: "currency",
  date: "date",
  deadline: "date",
  contact: "string",
  organization: "string",
  venue: "string",
  requirement: "textarea",
  deliverable: "textarea",
  contract_term: "textarea",
};

/**
 * Passes over empty texts and whatever isn't a text, and gives undefined if none is left.
 */
const firstText = (...values: unknown[]) => values.find((value) => typeof value === "string" && value);

/**
 * Needs both a number and a code of three capitals, and leaves out any other property. An amount
 * of 0 is read here, as the resulting object is truthy, whereas a booking's own 0 gives no value.
 */
function readMoney({ amount, currency }: Record<string, unknown>) {
  const isMoney = typeof amount === "number" && typeof currency === "string" && /^[A-Z]{3}$/.test(currency);
  return isMoney ? { amount, currency } : undefined;
}

/**
 * The ending of the key decides which property is read: "deposit_amount" needs money,
 * "deposit_due_date" a date, and the rest a description or else an item. Undefined means
 * unreadable, and the caller then keeps the point as a candidate.
 */
function knownValue(key: string, value: Record<string, unknown>): unknown {
  if (key.endsWith("_amount")) return readMoney(value);
  if (key.endsWith("_due_date") || key === "engagement_date_time") return firstText(value.date);
  return firstText(value.description, value.item);
}

/** A point's whole value, where it doesn't have what its type is read from. */
const candidateValue = (type: FieldValueType, value: Record<string, unknown>): unknown =>
  ({
    currency: readMoney(value),
    date: firstText(value.date),
    string: firstText(value.name, value.term),
    textarea: firstText(value.description, value.term, value.item),
  })[type as string] ?? value;

/**
 * Puts each point into exactly one of the two lists, in the order given. It doesn't compare the
 * points with the owner but gives them all its kind and id, so the caller must pass the points of
 * this one record. Several readings of one field all stay in `fieldValues`.
 */
export function extractedValues(
  points: readonly ExtractedDataPoint[],
  owner: FieldOwner,
): { fieldValues: FieldValue[]; customFields: CustomFieldCandidate[] } {
  const fieldValues: FieldValue[] = [];
  const customFields: CustomFieldCandidate[] = [];
  const { entityKind, entityId } = owner;
  for (const point of points) {
    const { entityType, entityKey, entityValue } = point;
    const source: Sourced = {
      sourceDocumentId: point.documentId,
      sourceExtractedDataPointId: point.id,
      confidence: point.confidence,
    };
    // Kind and key count together: "amount:deposit" is the deposit's amount, "deadline:deposit"
    // its due date.
    const known = KNOWN_FIELDS[`${entityType}:${entityKey}`];
    const value = known && knownValue(known, entityValue);
    const inferredType = TYPES[entityType] ?? "json";
    // Falsy both when no field is known and when its value couldn't be read, so neither kind of
    // point is lost.
    if (value)
      fieldValues.push({
        entityKind,
        entityId,
        ...source,
        value,
        id: valueIdOf(owner, known),
        fieldDefinitionId: definitionIdOf(entityKind, known),
        updatedAt: point.extractedAt,
        updatedBy: null,
      });
    else
      customFields.push({
        entityKind,
        entityId,
        ...source,
        inferredType,
        id: `cf-${entityKind}-${entityId}-${point.id}`,
        key: entityKey || `${entityType}_${point.id}`,
        isNamed: !!entityKey,
        value: candidateValue(inferredType, entityValue),
        section: SECTIONS[entityType] ?? "other",
        promotedToFieldDefinitionId: null,
      });
  }
  return { fieldValues, customFields };
}

interface Known {
  definitions: readonly FieldDefinition[];
  conflicts: readonly FieldConflict[];
  points: readonly ExtractedDataPoint[];
  /** The record's own values, such as `bookingFieldValues(artist)`. */
  own?: readonly FieldValue[];
}

/** The reading that was chosen among several. */
function chosenValue(conflict: FieldConflict): FieldValue[] {
  // No choice yet means index -1, which finds nothing, as does an index beyond the list. The
  // conflict then adds no value, and the other sources decide.
  const chosen = conflict.candidates[conflict.candidateIndex ?? -1];
  if (!chosen) return [];
  const { entityKind, entityId, fieldKey } = conflict;
  return [
    {
      entityKind,
      entityId,
      id: conflict.resolvedValueId ?? valueIdOf(conflict, fieldKey),
      fieldDefinitionId: definitionIdOf(entityKind, fieldKey),
      value: chosen.value,
      sourceDocumentId: chosen.sourceDocumentId,
      sourceExtractedDataPointId: null,
      confidence: chosen.confidence,
      updatedAt: conflict.resolvedAt,
      updatedBy: conflict.resolvedByCustomerId,
    },
  ];
}

/**
 * What is known of one record: for each field the value that holds, with the reading that somebody chose before all
 * others, and the lines for which there is no field. Such a line is a value too once its key is collected.
 */
export function fieldsOf(owner: FieldOwner, { definitions, conflicts, points, own = [] }: Known) {
  const { fieldValues, customFields } = extractedValues(points, owner);
  const isOwners = ({ entityKind, entityId }: FieldOwner) =>
    entityKind === owner.entityKind && entityId === owner.entityId;
  // Conflicts may belong to other records too and are filtered here, unlike the points.
  const chosen = conflicts.filter(isOwners).flatMap(chosenValue);
  const collected: FieldValue[] = [];
  const candidates = customFields.map((candidate) => {
    // Takes off what a candidate has beyond a field value; the rest keeps its source and
    // confidence.
    const { key, inferredType: _, section: __, promotedToFieldDefinitionId: ___, ...read } = candidate;
    // A definition counts for every record of its kind, so the kind and the key are compared, not
    // the record's id.
    const definition = definitions.find((each) => each.entityKind === owner.entityKind && each.key === key);
    if (!definition) return candidate;
    // The new id must come after the spread, since `read` still holds the candidate's own:
    // "cf-booking-7-4" becomes "fv-booking-7-merch_split".
    collected.push({
      ...read,
      id: valueIdOf(owner, key),
      fieldDefinitionId: definition.id,
      updatedAt: definition.createdAt,
      updatedBy: definition.createdByCustomerId,
    });
    return { ...candidate, promotedToFieldDefinitionId: definition.id };
  });
  const values = new Map<string, FieldValue>();
  // The order is the precedence, as the first value for a definition stays: the choice, then
  // collected lines, then the record's own values, then readings. With 950 chosen and 800 in the
  // booking, 950 holds. Among several readings of one field the earliest point wins.
  for (const value of [...chosen, ...collected, ...own, ...fieldValues])
    if (!values.has(value.fieldDefinitionId)) values.set(value.fieldDefinitionId, value);
  // Collected lines stay among the candidates as well, marked with their definition.
  return { values: [...values.values()], candidates };
}
