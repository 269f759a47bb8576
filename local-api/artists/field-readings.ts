/*
 * Keeps a list of the amounts on which an act's current documents and its booking disagree, and
 * writes the chosen one back to the booking. `compareReadings` groups an event's papers by act and
 * passes every compared amount to `compare`, which puts the readings next to the booked figure and
 * then enters, amends or removes the open conflict. Once a conflict's `candidate_index` changes,
 * the listener at the end turns that candidate into a change of the booking. Candidates hold
 * amounts in major units, the booking in minor units, so both directions convert.
 */
import { isDeepStrictEqual } from "node:util";
import { groupBy } from "../rows.ts";
import { toIso } from "../times.ts";
import { toMinor } from "../sales/figures.ts";
import { announce, whenChanged } from "../workspace/changes.ts";
import { amend, enter } from "../workspace/collection.ts";
import { extractedData, fieldConflictFields, fieldConflicts, type FieldConflict } from "../workspace/fields.ts";
import type { World } from "../world.ts";
import { artists, isAboutAct } from "./artists.ts";
import { toBooking } from "./booking-terms.ts";
import { documentFilings, documents, isCurrent } from "./documents.ts";
import { currencyFractionDigits } from "../../src/kit/values/currency-digits.ts";

/**
 * Each key is used three ways: as the `entity_key` of a reading, before `_amount_cents` on the
 * act, and before `_amount` in the conflict's field key. A new one has to fit all three.
 */
const COMPARED = { fee: "Performance fee", deposit: "Deposit", balance: "Balance" };
type Compared = keyof typeof COMPARED;

/** Where an act's documents, or a document and its booking, name different amounts, somebody has to choose. */
export function compareReadings(world: World, eventId: string): void {
  const filings = documentFilings(world).all((filing) => filing.eventId === eventId && isCurrent(world, filing));
  const ofActs = filings.filter(({ subject_kind }) => isAboutAct(subject_kind));
  for (const [actId, papers] of groupBy(ofActs, ({ subject_ref }) => subject_ref ?? ""))
    for (const key of Object.keys(COMPARED) as Compared[])
      compare(world, { eventId, actId, key, paperIds: papers.map(({ document_id }) => document_id) });
}

interface Question {
  eventId: string;
  actId: string;
  key: Compared;
  paperIds: number[];
}

function compare(world: World, { eventId, actId, key, paperIds }: Question): void {
  const act = artists(world).find(actId);
  if (!act) return;
  const currency = act.fee_currency ?? "GBP";
  // 250000 in GBP becomes 2500, the unit in which the readings are compared.
  const booked = act[`${key}_amount_cents`] / 10 ** currencyFractionDigits(currency);
  const points = extractedData(world).all(
    (point) => paperIds.includes(point.document_id) && point.entity_type === "amount" && point.entity_key === key,
  );
  const read = points.map(({ document_id, entity_value, confidence, extracted_at }) => ({
    value: { amount: entity_value.amount, currency: entity_value.currency },
    source_document_id: document_id,
    source_document_name: documents(world).find(document_id)?.title,
    confidence: confidence ?? undefined,
    extracted_at,
  }));
  // A booked amount of zero isn't a candidate, so one document against an empty booking is no
  // conflict.
  const saved = booked ? [{ value: { amount: booked, currency }, extracted_at: act.updated_at }] : [];
  const said = ({ value }: { value: unknown }) => JSON.stringify(value);
  // The readings stand before the booking, so where both say the same, the candidate that names
  // its document is kept. Readings of 2500 and 3000 with 2500 booked leave two candidates.
  const candidates = [...groupBy([...read, ...saved], said).values()].map(([first]) => first!);

  const known = fieldConflicts(world).all(
    (row) => row.entity_id === Number(actId) && row.field.key === `${key}_amount`,
  );
  const open = known.find(({ candidate_index }) => candidate_index === null);
  // Settled means that earlier answered rows have already offered these values. Another choice
  // between 2500 and 3000 isn't asked for, but a new 2800 is.
  const isSettled = candidates.every((each) =>
    known.some((row) => row !== open && row.candidates.some((old) => said(old) === said(each))),
  );
  if (candidates.length < 2 || isSettled) {
    if (open && fieldConflicts(world).remove(open.id)) announce(world, "field_conflict", { before: open });
  } else if (!open)
    enter(world, "field_conflict", fieldConflicts, {
      ...fieldConflictFields,
      eventId,
      field_definition_id: `fd-booking-${key}_amount`,
      field: { key: `${key}_amount`, label: COMPARED[key], data_type: "currency" },
      entity_id: Number(actId),
      candidates,
      detected_at: toIso(world.now()),
    });
  else if (String(open.candidates.map(said)) !== String(candidates.map(said)))
    amend(world, "field_conflict", open, { candidates });
}

/** The reading that somebody has chosen is what the act gets from now on. */
whenChanged<FieldConflict>("field_conflict", (world, { before, after }, user) => {
  const { candidate_index: chosen, candidates, entity_id, field } = after ?? {};
  const act = artists(world).find(entity_id ?? "");
  const name = (Object.keys(COMPARED) as Compared[]).find((key) => `${key}_amount` === field?.key);
  // Index 0 is a valid choice, hence the comparison with null. An unchanged index stops here, so
  // later edits of the row don't write the amount again.
  if (!act || !name || chosen == null || chosen === before?.candidate_index) return;
  const { amount, currency } = candidates![chosen]!.value as { amount: number; currency: string };
  const values = toBooking({ [name]: { amount_cents: toMinor(amount, currency), currency } }, act);
  // Choosing what the booking already says changes nothing, and so isn't recorded as a change.
  if (!isDeepStrictEqual({ ...act, ...values }, act)) amend(world, "talent_booking", act, values, user);
});
