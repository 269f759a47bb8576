/*
 * Runs the contracts, people and spend screens against a local API with seeded data. Most tests
 * drive the screen as a user would and then look at the page or at what the local world has
 * stored; the last one reads the API alone. Where a figure depends on the seed, it is first read
 * from the API, so the expectations follow the seed.
 */
import { screen, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { findDialog, openScreen, press } from "@/test/screen";
import { costs } from "../../../local-api/artists/deals.ts";
import { messagesOf } from "../../../local-api/outside/messages.ts";
import { links } from "../../../local-api/portals/links.ts";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { World } from "../../../local-api/world.ts";

test("of 120 payments due the first 50 show, then more, and the totals count all", async () => {
  const world = new World();
  // An existing cost serves as the pattern for the new ones, which then differ only in the fields
  // overridden below.
  const [cost] = costs(world).all();
  const { data } = await signIn(USERS.owner, world).get("brand/10/payments-due");
  // Tops the seeded payments up to exactly 120. If the seed had 4, the loop would make 116 of 100
  // cents each and add 11600 cents to the total.
  for (let made = data.items.length; made < 120; made += 1)
    costs(world).create({ ...cost!, eventId: "101", what: "other", payee: `Payee ${made}`, amount_cents: 100 });
  // Taken from the answer fetched before the loop, so it doesn't contain the payments just made.
  const before = data.totals[0].outstanding_cents;
  await openScreen("/brand/10/event-operations/contracts", { world });
  const panel = (await screen.findByText("Payments due across your events")).closest("section")!;
  // The one item over the 50 payments is the line with the total, which is a list item too; a
  // second currency would add another.
  expect(await within(panel).findAllByRole("listitem")).toHaveLength(50 + 1);
  const total = before + 100 * (120 - data.items.length);
  within(panel).getByText(
    `${(total / 100).toLocaleString("en-GB", { style: "currency", currency: "GBP" })} still to pay`,
  );
  expect(within(panel).queryByText(/Showing the first 300/)).toBeNull();
  // Two presses are needed: the first brings 100 rows into view, the second the remaining 20.
  await press("Show more", panel);
  await press("Show more", panel);
  expect(within(panel).getAllByRole("listitem")).toHaveLength(120 + 1);
  expect(within(panel).queryByRole("button", { name: "Show more" })).toBeNull();
});

test("somebody's skills are saved, and listed", async () => {
  const { user } = await openScreen("/brand/10/event-operations/people");
  await user.click(await screen.findByRole("button", { name: "Bea Holloway" }));
  await press("Change skills", await findDialog());
  const dialog = await findDialog();
  await user.type(await within(dialog).findByLabelText("Skills"), "First aid{Enter}");
  await press("Save", dialog);
  await screen.findByText("Skills saved.");
  // Once as a badge in the drawer and once in the row of the list. The row joins all skills in one
  // text, so this match also needs her to have no other skill.
  expect(await screen.findAllByText("First aid")).toHaveLength(2);
});

test("somebody of whom only their name and profile are known can be opened", async () => {
  await openScreen("/brand/10/event-operations/people?person=crew:12", {
    // The answer has no contact details, record or worked events, and the drawer must open all the
    // same.
    before: ({ answerWith }) =>
      answerWith("/people/crew", { data: { name: "Bo Lind", profile: { skills: ["Rigging"], version: 1 } } }),
  });
  const drawer = await screen.findByRole("dialog", { name: "Bo Lind" });
  within(drawer).getByText("Rigging");
  expect(within(drawer).queryByText("Events they worked")).toBeNull();
});

test("somebody who works again gets the link to the shifts that are still to come", async () => {
  const { world } = await openScreen("/brand/10/event-operations/people");
  await press("Bea Holloway");
  await press("Send their page link", await findDialog());
  await screen.findByText("Their page link is on its way.");
  // The last message with this subject is taken, as earlier ones may be there already.
  const { link } = messagesOf(world)
    .all()
    .findLast(({ subject }) => subject === "Your shifts")!;
  // The path's first character is cut off, because links are looked up without it.
  expect(links(world).find(link!.path.slice(1))).toMatchObject({ kind: "my-shifts", eventId: "101" });
});

test("a year's spend adds up to its events", async () => {
  const api = signIn(USERS.owner);
  const read = async (page: number) => (await api.get(`brand/10/spend?period=past_year&page=${page}`)).data;
  const report = await read(1);
  // Guards the sums below, which would also agree if there were no events at all.
  expect(report.events.length).toBeGreaterThan(5);
  const recorded = report.events.flatMap(
    ({ amounts }: { amounts: { currency: string; recorded_cents: number }[] }) => amounts,
  );
  const sumOf = (rows: { recorded_cents: number }[]) => rows.reduce((sum, row) => sum + row.recorded_cents, 0);
  // The events come in pages but the totals don't, so the sums can only agree if page 1 holds
  // every event.
  expect(report.has_more).toBe(false);
  expect(sumOf(recorded)).toBe(sumOf(report.totals));
  expect(sumOf(report.sections)).toBe(sumOf(report.totals));
});
