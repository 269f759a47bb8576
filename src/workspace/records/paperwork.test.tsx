/*
 * Covers the NDA signatures and the licences, from the rule that decides which signature opens an
 * item to the screens where both are kept. The first test calls ndaAccessTo directly; the others
 * go through the local API, on the screen or with a signed-in client. The longer ones follow a
 * single record through several states and find its row again after each step, by the text it
 * should show by then.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { parse } from "@/kernel/api/record";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { ndaAccessTo, ndaSignatures } from "../nda-signatures";

const M = "/event/101/management";

test.each([
  [{}, true],
  [{ programming_item_id: 4 }, true],
  [{ programming_item_id: 5 }, false],
  [{ expires_on: "2020-01-01" }, false],
  [{ revoked_at: "2026-01-01T00:00:00Z" }, false],
])("a signature %j opens item 4: %s", (signature, opens) => {
  // A signature that names no item covers the whole event, so {} opens item 4. One for item 5, an
  // expired one and a revoked one do not.
  expect(ndaAccessTo([parse(ndaSignatures.of, { id: 1, ...signature })], "4")).toHaveLength(opens ? 1 : 0);
});

test("a signature is recorded, and the NDA ended", async () => {
  const { user } = await openScreen(`${M}/nda-signatures`);
  await press("Record a signature");
  // The date is typed with the day first.
  await fill({ Name: "Ida Holm", Signed: "01/12/2026" }, await findDialog());
  await press("Save", await findDialog());
  await press(/actions/i, await screen.findByRole("row", { name: /Ida Holm.*Whole event.*Active/ }));
  await user.click(await screen.findByRole("menuitem", { name: "End NDA" }));
  await press("End NDA", await findDialog());
  await screen.findByRole("row", { name: /Ida Holm.*Ended/ });
});

test("whoever has signed for an item that is then deleted may know of no other", async () => {
  // The world is kept apart from the client so that the screen below can open on the same data,
  // with the item already deleted.
  const { world, ...api } = signIn(USERS.owner);
  const items = "event/101/programming-items";
  const { data: item } = await api.post(items, { title: "Secret guest", start_at: "2027-01-30 20:00:00" });
  const signed = { person_name: "Ida Holm", programming_item_id: Number(item.id) };
  const { data: signature } = await api.post("event/101/nda-signatures", signed);
  await api.delete(`${items}/${item.id}`);
  const { data } = await api.get("event/101/nda-signatures");
  const kept = data.find(({ id }: { id: unknown }) => id === signature.id);
  // The signature outlives its item. If it lost the link altogether it would read as one for the
  // whole event and open item 4 as well.
  expect(ndaAccessTo([parse(ndaSignatures.of, kept)], "4")).toEqual([]);

  const { user } = await openScreen(`${M}/nda-signatures`, { world });
  await press(/actions/i, await screen.findByRole("row", { name: /Ida Holm.*Removed from the programme/ }));
  await user.click(await screen.findByRole("menuitem", { name: /^Edit/ }));
  // The form, too, has to name the removed item instead of showing the whole event.
  await within(await findDialog()).findByText("Removed from the programme");
});

test("a verified licence is to be checked again once its number changes, and not for a note", async () => {
  const { user } = await openScreen(`${M}/licences`);
  // Finds the row by "EA-" alone, which fits the number before and after it is changed.
  async function edit(values: Record<string, string>) {
    await press(/actions/i, await screen.findByRole("row", { name: /EA-/ }));
    await user.click(await screen.findByRole("menuitem", { name: "Edit" }));
    await fill(values, await findDialog());
    await press("Save", await findDialog());
  }
  await edit({ Notes: "Renewed by phone" });
  // Accepts the note and the status in either order, since only their presence matters. The status
  // is still that of a verified licence that runs out soon.
  await screen.findByRole("row", {
    name: /EA-77120.*Runs out soon.*Renewed by phone|EA-77120.*Renewed by phone.*Runs out soon/,
  });
  // The number is among the fields that were verified, so the form itself sets the status back on
  // saving.
  await edit({ Number: "EA-99001" });
  await screen.findByRole("row", { name: /EA-99001.*To check/ });
});

test("a trader's licence is added, rejected with a reason and verified after all", async () => {
  const { user, sent } = await openScreen(`${M}/licences`);
  await screen.findByRole("row", { name: /Insurance certificate.*Ember & Ash Pizza.*36 days left.*Runs out soon/ });
  await press("Add licence");
  await choose("Licence", "Business licence", await findDialog());
  await choose("Held by", "Mulled", await findDialog());
  // No number is filled in, which the row below reports as "No number yet". The end date falls
  // before the end of the event, and the row says that too.
  await fill({ "Runs out": "25/01/2027" }, await findDialog());
  await press("Save", await findDialog());
  const row = await screen.findByRole("row", {
    name: /Business licence.*No number yet.*Mulled.*Runs out before the event ends.*To check/,
  });
  await press(/actions/i, row);
  await user.click(await screen.findByRole("menuitem", { name: "Reject" }));
  await fill({ Reason: "Cut off at the edge" }, await findDialog());
  await press("Reject", await findDialog());
  await screen.findByRole("row", { name: /Business licence.*Rejected.*Cut off at the edge/ });
  await press(/actions/i, await screen.findByRole("row", { name: /Business licence/ }));
  await user.click(await screen.findByRole("menuitem", { name: "Mark as verified" }));
  // Once verified, the licence shows that it runs out soon, because its last day is near.
  await screen.findByRole("row", { name: /Business licence.*Runs out soon/ });
  // One request for the rejection and one for the verification; adding the licence is not a PATCH.
  await waitFor(() => expect(sent("PATCH /api/event/101/compliance-documents")).toHaveLength(2));
});
