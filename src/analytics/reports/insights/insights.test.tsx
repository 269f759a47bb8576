/*
 * Tests the insights by driving whole screens against a local API with seeded data, and the choice
 * of headline by calling paceHeadline directly. openScreen returns the user to act with and the
 * world behind the screen, whose clock and brands the tests change. Handing that world to a second
 * openScreen keeps what happened in the first.
 */
import { screen, waitFor } from "@testing-library/react";
import { expect, test } from "vitest";
import { getFormat } from "@/kernel/format/useFormat";
import { choose, findDialog, openScreen, press } from "@/test/screen";
import { USERS } from "../../../../local-api/seed.ts";
import { signIn } from "../../../../local-api/test-client.ts";
import { paceHeadline } from "./last-edition";

// Each row pins one branch of the choice. No basis gives the plain count, and a last figure of 0
// has its own text, as no percentage can be taken of it. -1.9 still reads as level, while 2 and -2
// already read as ahead and behind, which fixes the border at two per cent.
test.each([
  [null, 100, 5, "on_sale", "soldOnly"],
  ["days_before", 0, null, "on_sale", "lastHadNone"],
  ["days_before", 100, -1.9, "after", "levelFinal"],
  ["days_before", 100, 2, "on_sale", "ahead"],
  ["since_on_sale", 100, -2, "after", "behindFinalSinceOnSale"],
])("by %s, against %d and with a difference of %s, %s: %s", (basis, lastSold, differencePercent, phase, key) => {
  const pace = { thisSold: 10, lastSold, differencePercent };
  expect(paceHeadline({ pace, basis, phase }, getFormat("en-GB")).key).toBe(`headline.${key}`);
});

test("the festival against last year: the forecast, then the buyer mix after it was prepared", async () => {
  const { user, world } = await openScreen("/event/105/insights");
  await screen.findByText(/^On course to sell out around/);
  await screen.findByText(/^Northlight Festival 11 had sold/);
  // The address was opened without a tab, so this proves the redirect to the first one.
  expect(location.pathname).toBe("/event/105/insights/sales-pace");

  await user.click(screen.getByRole("tab", { name: "New and returning buyers" }));
  await screen.findByText("We are preparing your figures.");
  // The first answer only says that the figures are being prepared. Once the world's clock has
  // moved on, the page must ask again without a click for the figures to appear.
  world.clock.advance(5000);
  await screen.findByText("Returning share");
});

test("the last edition is chosen by hand, after somebody else's change was shown", async () => {
  const { user, world } = await openScreen("/event/101/insights/compared-with-last-time");
  await screen.findByText("Suggested: same venue");
  await press("Change comparison");
  const dialog = await findDialog();
  await user.click(screen.getByRole("radio", { name: "An event that I choose" }));
  await choose(/^Event/, /Harvest Supper/, dialog);
  // A second user saves while the dialog is open, so the version in the draft is out of date when
  // Save is pressed. The form must show that change first, and the draft is saved only after the
  // keep button.
  await signIn(USERS.admin, world).put("events/101/comparison", { mode: "off", version: 1 });
  await press("Save", dialog);
  await screen.findByText("Tobias Okafor switched the comparison off.");
  await press(/keep/i, dialog);
  await screen.findByText("Chosen by Mara Lindqvist");
  await screen.findByText(/ahead of last time/);

  // The same world for a user with limited statistics: the comparison stays readable, but neither
  // an amount in pounds nor the change button may appear.
  await openScreen("/event/101/insights/compared-with-last-time", { world, as: USERS.limitedStats });
  await screen.findByText(/ahead of last time/);
  expect(document.querySelector("main")!.textContent).not.toMatch(/£|Change comparison/);
});

// Here the answer wraps the comparison in a field of that name. The second row holds nothing but
// this_sold, so the headline must make do with 12 tickets and no last edition.
test.each([
  [{ status: "no_last_edition" }, /^No last edition/],
  [{ status: "ready", comparison: { pace: { this_sold: 12 } } }, /^12 tickets sold/],
])("the comparison %j is also read where the answer names it", async (comparison, expected) => {
  await openScreen("/event/101/insights/compared-with-last-time", {
    before: ({ answerWith }) => answerWith("GET /api/events/101/comparison", { data: { comparison } }),
  });
  await screen.findByText(expected);
});

test("a forecast goes by events that are over, not by one that is still selling", async () => {
  const { user } = await openScreen("/event/101/insights/sales-pace");
  await user.click(await screen.findByRole("combobox", { name: "Compare with" }));
  // Waiting for this option first shows that the list has loaded; without it, the missing option
  // below would prove nothing.
  await screen.findByRole("option", { name: /Harvest Supper/ });
  expect(screen.queryByRole("option", { name: /The Velvet Foxes/ })).toBeNull();
});

test("a promoter has no insights, and without sales analytics the buyers tab gives way to the comparison", async () => {
  const { world } = await openScreen("/event/101/insights/buyers", { as: USERS.promoter });
  await screen.findByText("You don't have access to these insights");

  // Switching the brand's sales analytics off removes the forecast and buyers tabs, so an address
  // that names buyers must end on the first tab left. The redirect follows the render, hence
  // waitFor.
  world.brands.change("10", { flagEnableSalesAnalytics: false });
  await openScreen("/event/101/insights/buyers", { world });
  await waitFor(() => expect(location.pathname).toBe("/event/101/insights/compared-with-last-time"));
});
