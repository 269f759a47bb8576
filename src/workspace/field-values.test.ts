/*
 * Checks how field values arise from three sources: what a booking says itself, what was read in
 * documents, and what people chose or collected. The first test takes a booking alone, the second
 * sorts readings into values and candidates, and the third merges everything for one record. Each
 * uses booking 7, which is why the expected ids share a beginning.
 */
import { expect, it } from "vitest";
import { artists } from "@/artists/artists";
import { parse } from "@/kernel/api/record";
import { bookingFieldValues, extractedValues, fieldsOf } from "./field-values";
import { fieldConflicts, fieldDefinitions, extractedDataPoints } from "./field-records";

/** A booking of which nothing is known, but for what is given. */
const booking = (known: object = {}) => ({ ...parse(artists.of, { id: 7 }), ...known });

// The left object is laid over an otherwise empty booking, and the right one must name every value
// that results, since `toEqual` fails on an extra key. So the first row proves that the defaults
// yield nothing.
it.each([
  [{}, {}],
  [{ performanceType: "Live  band" }, { performance_type: "live_band" }],
  [{ setTime: "21:30 - 23:00" }, { set_time_start: "21:30", set_time_end: "23:00" }],
  [{ setTime: "9pm", setDuration: "75 min" }, { set_duration_minutes: 75 }],
  [{ setTime: "TBC", setDuration: "TBC" }, {}],
  [{ depositDueDate: "N/A", balanceDueDate: "TBC" }, { balance_due_date: "TBC" }],
  [{ performanceFeeAmount: 1500, performanceFeeCurrency: "EUR" }, { fee_amount: { amount: 1500, currency: "EUR" } }],
])("gives the values of a booking with %j", (known, expected) => {
  const values = bookingFieldValues(booking(known));
  // Cuts the id down to its key: "fv-booking-7-set_time_start" becomes "set_time_start".
  const prefix = "fv-booking-7-".length;
  expect(Object.fromEntries(values.map(({ id, value }) => [id.slice(prefix), value]))).toEqual(expected);
});

const point = (id: string, entity_type: string, entity_key: string, entity_value: object) =>
  parse(extractedDataPoints.of, { id, document_id: 3, entity_type, entity_key, entity_value });
const OWNER = { entityKind: "booking", entityId: "7" };

it("keeps what it has no field for, or can't read, as a candidate", () => {
  const points = [
    point("1", "amount", "fee", { amount: 900, currency: "GBP" }),
    point("2", "amount", "fee", { amount: 900 }),
    point("3", "contact", "", { name: "Ida Holm" }),
    point("4", "contract_term", "merch_split", { term: "80/20" }),
  ];
  const { fieldValues, customFields } = extractedValues(points, OWNER);
  // Point 2 names the same fee but has no currency, so it can't be read as money and goes to the
  // candidates with its value whole.
  expect(fieldValues).toMatchObject([{ id: "fv-booking-7-fee_amount", value: { amount: 900 }, sourceDocumentId: "3" }]);
  expect(customFields.map(({ id, key, value }) => [id, key, value])).toEqual([
    ["cf-booking-7-2", "fee", { amount: 900 }],
    ["cf-booking-7-3", "contact_3", "Ida Holm"],
    ["cf-booking-7-4", "merch_split", "80/20"],
  ]);
});

it("lets the chosen reading hold, and turns the lines of a collected key into values", () => {
  const definition = { id: 1, event_id: 101, entity_kind: "booking", key: "merch_split", label: "Merch split" };
  // Index 1 picks the reading of 950 from document 4, which must win over the booking's own 800.
  const conflict = {
    id: 5,
    field_definition_id: "fd-booking-fee_amount",
    entity_kind: "booking",
    entity_id: 7,
    candidates: [{ value: 800 }, { value: 950, sourceDocumentId: 4 }],
    candidate_index: 1,
    resolved_value_id: 61,
  };
  const { values, candidates } = fieldsOf(OWNER, {
    definitions: [parse(fieldDefinitions.of, definition)],
    conflicts: [parse(fieldConflicts.of, conflict)],
    points: [point("4", "contract_term", "merch_split", { term: "80/20" })],
    own: bookingFieldValues(booking({ performanceFeeAmount: 800 })),
  });
  const mine = "fd-booking-merch_split-event-101";
  // With an array, `toMatchObject` checks the length too, so a second value for the fee would fail
  // here.
  expect(values).toMatchObject([
    { id: "61", fieldDefinitionId: "fd-booking-fee_amount", value: 950, sourceDocumentId: "4" },
    { id: "fv-booking-7-merch_split", fieldDefinitionId: mine, value: "80/20" },
  ]);
  expect(candidates).toMatchObject([{ promotedToFieldDefinitionId: mine }]);
});
