/*
 * Drives the brand settings screens as a user would: each test opens an address, and most then
 * fill fields by label and press buttons. They check what the screen shows, which requests were
 * sent or what the local world has stored. Tests that prepare a brand beforehand build a world
 * with demoWorld and hand it to openScreen; the others use the one it provides. Writes are
 * asynchronous, so steps wait for a message such as "Saved" before the next check.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { queryClient } from "@/kernel/cache/query-client";
import { eventListQuery } from "@/kernel/events/event-list";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { addDemoBrands } from "../../../local-api/brands/demo-brands.ts";
import { USERS } from "../../../local-api/seed.ts";
import { roleOn } from "../../../local-api/teams.ts";
import { World } from "../../../local-api/world.ts";

/**
 * Built anew on each call, so a brand changed in one test doesn't reach another.
 */
function demoWorld() {
  const world = new World();
  addDemoBrands(world);
  return world;
}
/**
 * Matches the beginning of a label, so "Google Tag Manager" finds "Google Tag Manager Container
 * ID". The text goes into the expression unescaped; a label with brackets or a question mark would
 * need escaping.
 */
const field = (label: string) => screen.findByLabelText(new RegExp(`^${label}`));

test("a problem in a closed section opens it; the mended brand is saved and keeps its address", async () => {
  const world = demoWorld();
  // Two stored problems: a BSB of five digits and a container ID of the wrong shape. Validation
  // looks at all values, so they hold up a save that changes only the name.
  world.brands.change("12", { country: "au", bsb: "12345", googleTagManagerKey: "tag" });
  const { sent } = await openScreen("/brand/12/details", { world });
  await field("Name");
  await fill({ Name: "Lantern Laughs" });
  await press("Save");
  await screen.findByText("BSB should be 6 digits");
  // The payout card starts closed, so focus on this field shows that the failed save has opened
  // it.
  await waitFor(async () => expect(document.activeElement).toBe(await field("BSB")));

  await fill({ BSB: "123456" });
  await press("Save");
  // With the BSB mended, the next save moves on to the problem that remains.
  await waitFor(async () => expect(document.activeElement).toBe(await field("Google Tag Manager")));
  await fill({ "Google Tag Manager Container ID": "GTM-AB12CD" });
  await press("Save");
  await screen.findByText("Saved");
  // toMatchObject allows further attributes but not further entries in an array, so this also
  // shows that the two refused saves sent nothing. The parent's id goes along although nobody
  // touched it.
  expect(sent("PATCH /api/brands/12")).toMatchObject([{ data: { attributes: { parentId: "10" } } }]);
  expect(world.brands.find("12")).toMatchObject({
    displayName: "Lantern Laughs",
    slug: "lantern-comedy-club",
    bsb: "123456",
    googleTagManagerKey: "GTM-AB12CD",
  });
});

test("whoever gives a brand a tracking code reads that events may have it already", async () => {
  await openScreen("/brand/10/details");
  await press(/^Advanced Options/);
  await fill({ "Google Analytics Tracking ID": "UA-12345-1" });
  await screen.findByText(/^Remove this code from events/);
  await press("Save");
  await screen.findByText("Saved");
  // The hint may outlast the "Saved" message for a moment, so its absence is waited for.
  await waitFor(() => expect(screen.queryByText(/^Remove this code from events/)).toBeNull());
});

test("a renamed brand's events are listed under its new name", async () => {
  await openScreen("/brand/10/details");
  await field("Name");
  await fill({ Name: "Lantern Rooms" });
  await press("Save");
  await screen.findByText("Saved");
  // Reads the event list straight from the query cache, where the write in BrandDetails has it
  // refreshed. The `!` relies on the list having been loaded by then.
  const listed = queryClient.getQueryData(eventListQuery.queryKey)!.events.filter(({ owner }) => owner.id === "10");
  // The set shrinks to one name however many events there are. With no events it would be empty
  // and fail, so brand 10 must own at least one.
  expect(new Set(listed.map(({ owner }) => owner.displayName))).toEqual(new Set(["Lantern Rooms"]));
});

test("a sub-brand's address follows its name, must be free, and its team is its parent's", async () => {
  const { world } = await openScreen("/brand/10/sub-brand");
  await field("Name");
  // Both contact addresses are filled in because validateBrand requires them here. The URL is left
  // alone so that it follows the name.
  await fill({
    Name: "Lantern Hall",
    "Contact Email for Escalations": "help@lanternhall.example",
    "Point of Contact Email for KS Support": "mara@lanternhall.example",
  });
  expect(await field("URL")).toHaveProperty("value", "lantern-hall");
  await press("Create Sub Brand");
  // Not one of validateBrand's own messages, which don't look at other brands.
  await screen.findByText("Another brand has this address");

  // Typed with a space, which the stored slug below has as a hyphen.
  await fill({ URL: "lantern cafe" });
  await fill({ Name: "Lantern Café" });
  await press("Create Sub Brand");
  await screen.findByRole("link", { name: "Lantern Café" });
  // Brand 12 in demoWorld has this parent too. This test uses the world that openScreen provides
  // and takes the first match as the brand just made.
  const [made] = world.brands.all(({ parentId }) => parentId === "10");
  expect(made?.slug).toBe("lantern-cafe");
  expect(roleOn(world, USERS.admin.id, "brand", made?.id)).toBe("admin");
});

test("a listing request is declined with a reason, which outlives a failure", async () => {
  const { failNext } = await openScreen("/brand/10/details");
  await press("Decline");
  const dialog = await findDialog();
  await fill({ "Reason (optional)": "We sell only on our own site" }, dialog);
  // Fails one request only, so the second press of the same button goes through.
  failNext("POST /api/brands/10/listing-requests", { status: 500 });
  await press("Decline", dialog);
  await within(dialog).findByRole("alert");
  // Nothing is typed again before this press. The reason shown at the end can only be the one kept
  // from the failed attempt.
  await press("Decline", dialog);
  await screen.findByText("Request from Harbour Radio declined");
  await screen.findByText("Reason: We sell only on our own site");
});

test("a link to the Meta pixels unfolds their section", async () => {
  await openScreen("/brand/10/details#meta-pixels");
  // `expanded` is matched against the button's aria-expanded, so a folded section fails even
  // though its button is on screen.
  await screen.findByRole("button", { name: /^Meta pixels/i, expanded: true });
});

test("of a new bank account nothing outlives a reload, and the form asks for it again", async () => {
  const world = demoWorld();
  const account = { country: "uk", accountName: "Lantern Ltd", sortCode: "401276", accountNumber: "12345678" };
  world.brands.change("10", account);
  await openScreen("/brand/10/details", { world });
  await press("Payout Details");
  await fill({ Name: "Lantern Group", "Account Holder Name": "Lantern Live", "Account Number": "87654321" });
  // A plain copy of the stored entries, taken while the typed name and account are still unsaved.
  const stored = Object.entries({ ...sessionStorage });
  // Puts the copied entries back for the second openScreen, which plays the part of a reload.
  const before = () => stored.forEach(([key, value]) => sessionStorage.setItem(key, value));
  const { sent } = await openScreen("/brand/10/details", { world, before });
  await screen.findByText(/^Bank details.* weren't kept/);
  await press("Save");
  await screen.findByText("Saved");
  expect(sent("PATCH /api/brands/10")).toMatchObject([{ data: { attributes: { displayName: "Lantern Group" } } }]);
  // The match on the request would let extra attributes pass, so the stored account is compared
  // too: its number must still be 12345678, not the typed 87654321.
  expect(world.brands.find("10")).toMatchObject(account);
  expect(screen.queryByText(/weren't kept/)).toBeNull();
});

test("whoever changes the country of a brand with a bank account is told that its payouts follow", async () => {
  const world = demoWorld();
  // Gives the brand a bank account in "uk", without which a change of country would bring no hint.
  const account = { country: "uk", sortCode: "401276", accountNumber: "12345678" };
  world.brands.change("12", account);
  await openScreen("/brand/12/details", { world });
  await press("Business Details");
  const hint = /^Payouts go to a bank account in this country/;
  expect(screen.queryByText(hint)).toBeNull();
  // Makes the form's country "ie" against the stored "uk", which is the difference that
  // BusinessSection looks for.
  await choose("Country", "Ireland");
  await screen.findByText(hint);
  await press("Save");
  await screen.findByText("Saved");
  // Once the brand itself is stored with "ie", the two countries agree again and the hint goes.
  await waitFor(() => expect(screen.queryByText(hint)).toBeNull());
  expect(world.brands.find("12")).toMatchObject({ ...account, country: "ie" });
});
