/*
 * Drives the field routes through a signed-in client and checks what they leave in the lists and
 * on the act. The first test covers definitions, which are kept one per key and can be shared by a
 * brand; the others cover conflicts between documents. Conflicts have no route that creates them,
 * so the tests put them into the table with enter or take one that the world starts with.
 */
import { expect, it } from "vitest";
import { artists } from "../artists/artists.ts";
import { signIn } from "../test-client.ts";
import { enter } from "./collection.ts";
import { fieldConflictFields, fieldConflicts } from "./fields.ts";

it("shows a brand's fields at all its events, an event's at that one, and keeps one for each key", async () => {
  const { world, get, post } = signIn();
  const mine = { entity_kind: "booking", key: "merch_split", label: "Merch", type: "textarea" };
  await post("event/101/field-definitions", mine);
  // Same event, kind, key and scope as the one before, so this replaces it.
  await post("event/101/field-definitions", { ...mine, label: "Merch split" });
  await post("event/101/field-definitions", { ...mine, key: "visa", scope: "brand" });
  const labelsAt = async (event: string) =>
    (await get(`event/${event}/field-definitions`)).data.map(({ label }: { label: string }) => label);
  // "Merch" is now the visa field, which copied the label of the first.
  expect(await labelsAt("101")).toEqual(["Merch split", "Merch"]);
  expect(await labelsAt("103")).toEqual(["Merch"]);
  // The brand's id is stored on the field itself, so the list of 103 does not need event 101.
  world.events.remove("101");
  expect(await labelsAt("103")).toEqual(["Merch"]);
});

it("keeps the chosen reading of a conflict, and refuses one that it doesn't have", async () => {
  const { world, patch } = signIn();
  const candidates = [{ value: 1, extracted_at: "" }];
  const { id } = enter(world, "field_conflict", fieldConflicts, { ...fieldConflictFields, candidates, eventId: "101" });
  expect((await patch(`event/101/field-conflicts/${id}`, { candidate_index: 1 })).status).toBe(422);
  const answer = await patch(`event/101/field-conflicts/${id}`, { candidate_index: 0 });
  expect(answer.data).toMatchObject({ candidate_index: 0, resolved_value_id: expect.any(Number) });
});

it("gives an act the amount that somebody chose among its documents', and no deposit in another currency than its fee", async () => {
  const { world, patch, get } = signIn();
  const [conflict] = (await get("event/101/field-conflicts")).data;
  const { id, entity_id, candidates } = conflict;
  const act = artists(world).find(entity_id)!;
  await patch(`event/101/field-conflicts/${id}`, { candidate_index: 0 });
  expect(act.fee_amount_cents).toBe(candidates[0].value.amount * 100);

  const chooseEuros = async (key: string) => {
    const inEuros = [{ value: { amount: 9, currency: "EUR" }, extracted_at: "" }];
    const about = { field: { ...conflict.field, key }, entity_id, candidates: inEuros, eventId: "101" };
    const other = enter(world, "field_conflict", fieldConflicts, { ...fieldConflictFields, ...about });
    await patch(`event/101/field-conflicts/${other.id}`, { candidate_index: 0 });
  };
  // A copy, because act is the stored row and changes in place; compared with itself it would
  // prove nothing.
  const before = { ...act };
  await chooseEuros("deposit_amount");
  expect(act).toEqual(before);
  await chooseEuros("fee_amount");
  // 9 euros are 900 cents. Deposit and balance are expected at 0 once the fee has changed its
  // currency.
  const booked = { fee_amount_cents: 900, fee_currency: "EUR", deposit_amount_cents: 0, balance_amount_cents: 0 };
  expect(act).toMatchObject(booked);
});
