/*
 * Checks the workspace's budget through its API: writes by two people that cross each other,
 * sections with names in other scripts, and currencies. Writes answer with the whole budget, so
 * the tests read their results from the answer instead of fetching again.
 */
import { expect, test } from "vitest";
import { USERS } from "../seed.ts";
import { signIn } from "../test-client.ts";

const PATH = "event/101/intelligence/budget";
/**
 * Sections and items each have a revision of their own, and a write names the one it was based on.
 */
type Section = { key: string; revision: number; estimate: object | null; plan_items: Item[]; actual_items: Item[] };
type Item = { id: number; label: string; revision: number };

test("each write answers with the whole budget, and one on an older revision is refused with what holds now", async () => {
  const mara = signIn();
  const callum = mara.as(USERS.producer);
  const sectionIn = ({ body }: { body: { sections: Section[] } }, key = "production") =>
    body.sections.find((section) => section.key === key)!;
  const before = sectionIn(await mara.get(`${PATH}/derived`));

  const cost = { sectionKey: "production", label: "Rigging", amountCents: 90_000, currency: "GBP" };
  const added = await callum.post(`${PATH}/plan-items`, cost);
  const item = sectionIn(added).plan_items.at(-1)!;
  expect(item).toMatchObject({ id: added.body.created_item_id, label: "Rigging", revision: 1 });

  const path = `${PATH}/plan-items/${item.id}`;
  // This write moves the item past revision 1, so Callum's patch on the same revision comes too
  // late, though it changes another field.
  await mara.patch(path, { amountCents: 95_000, currency: "GBP", expectedRevision: 1 });
  expect(await callum.patch(path, { label: "Riggers", expectedRevision: 1 })).toMatchObject({ status: 409 });

  const estimate = { sectionKey: "production", estimateAmountCents: 1, estimateCurrency: "GBP" };
  // The revision read before the item was added still holds, which shows that adding an item
  // doesn't raise that of its section.
  const revised = await mara.patch(`${PATH}/sections`, { ...estimate, expectedRevision: before.revision });
  expect(sectionIn(revised).estimate).toMatchObject({ amount_cents: 1 });
  // The estimate has just been revised, so the same number is now out of date and clearing is
  // refused.
  const stale = { sectionKey: "production", clearEstimate: true, expectedRevision: before.revision };
  expect(await mara.patch(`${PATH}/sections`, stale)).toMatchObject({
    status: 409,
    body: { error: "version_conflict" },
  });

  // The producer may add to the plan, as above, but not record actual costs; Mara may do both.
  expect(await callum.post(`${PATH}/actuals`, cost)).toMatchObject({ status: 403 });
  const recorded = await mara.post(`${PATH}/actuals`, cost);
  expect(sectionIn(recorded).actual_items.at(-1)).toMatchObject({ label: "Rigging", amount_cents: 90_000 });
  // By now the section has both a planned and an actual line, and deleting it is refused.
  expect(await mara.delete(`${PATH}/sections/${(before as unknown as Item).id}`)).toMatchObject({ status: 409 });
});

test("sections of any script have lines of their own, and only a name that is there already is refused", async () => {
  const { post, patch } = signIn();
  const add = async (label: string) => (await post(`${PATH}/sections`, { label, type: "expense" })).status;
  // The calls run one after another. The third differs from the first by a space at the end and
  // still counts as the same name; the fourth is the label of a standard section.
  expect([await add("警備"), await add("食事"), await add("警備 "), await add("Production")]).toEqual([
    201, 201, 422, 422,
  ]);
  // The second section added has the key "own_2" and the first "own". The line must land in the
  // second alone, hence the counts 0 and 1 below.
  const { body } = await post(`${PATH}/plan-items`, {
    sectionKey: "own_2",
    label: "昼食",
    amountCents: 100,
    currency: "GBP",
  });
  const added = (body.sections as Section[]).slice(-2);
  expect(added.map(({ estimate, plan_items }) => [estimate, plan_items.length])).toEqual([
    [null, 0],
    [null, 1],
  ]);
  // Renaming is held to the same rule: the first section can't take the name of the second.
  expect(await patch(`${PATH}/sections`, { sectionKey: "own", label: "食事" })).toMatchObject({ status: 422 });
});

test("an amount may be in any currency, one without an exchange rate too", async () => {
  const { post } = signIn();
  const costIn = (currency: string) => ({ sectionKey: "production", label: "Rigging", amountCents: 1500, currency });
  expect(await post(`${PATH}/plan-items`, costIn("TND"))).toMatchObject({ status: 201 });
  expect(await post(`${PATH}/actuals`, costIn("KD"))).toMatchObject({ status: 422 });
});
