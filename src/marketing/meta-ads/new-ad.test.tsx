/*
 * Walks one ad from an interest in an event's audience list to its publication, through the
 * rendered screen and the local API's `World`. The form is filled in, the review dialog checked,
 * and the request body compared at the end.
 */
import { screen, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { installMeta } from "../../../local-api/outside/meta-client.ts";
import { World } from "../../../local-api/world.ts";

test("an interest of an event's audience becomes an ad, in the currency of a business's account", async () => {
  installMeta();
  const world = new World();
  world.events.change("101", { flagInvitationsOnly: true });
  const { user, sent } = await openScreen("/event/101/demographics/likes", { world });
  await user.click((await screen.findAllByRole("button", { name: /More actions/ }))[0]!);
  await user.click(await screen.findByRole("menuitem", { name: "Create Facebook ad" }));

  await user.click(await screen.findByRole("combobox", { name: /^Account/ }));
  const tokyo = await screen.findByRole("option", { name: "Tokyo Tour" });
  // `queryByRole` doesn't wait, so this absence means something only because "Tokyo Tour" was
  // awaited first and the list is open.
  expect(screen.queryByRole("option", { name: "Personal account" })).toBeNull();
  await user.click(tokyo);
  await choose(/^Page/, "Lantern Hall Late");
  await fill({ Headline: "Last tickets", Text: "Come along", "Campaign name": "Winter", "Ad set name": "Fans" });
  await fill({ "Ad name": "Final call", "Daily budget": "3000", "Stop time": "01/01/2099 6:00 PM" });
  await user.type(screen.getByLabelText("Audience"), "Live music, Jazz{Enter}");
  await press("Create ad");
  const review = await findDialog();
  await within(review).findByText(/¥3,000/);
  await within(review).findByText(/^Only people you invite can buy tickets/);
  await press("Publish ad", review);

  await screen.findByText("Ad published");
  // The empty object matches whatever interest the menu carried over. Arrays must agree in length,
  // so the text typed with a comma has to add exactly two.
  const targeting = { interests: [{}, { name: "Live music" }, { name: "Jazz" }] };
  // Yen has no minor unit: "3000" is sent as 3000, without the factor of 100 that cents would
  // need.
  const adSet = { daily_budget: 3000, is_autobid: true, bid_amount: null, targeting };
  expect(sent("POST /api/brands/10/meta-ads")).toMatchObject([
    { data: { attributes: { eventId: "101", user: { accountId: "act_3", currency: "JPY" }, adSet } } },
  ]);
});
