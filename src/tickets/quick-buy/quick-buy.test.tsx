/*
 * Drives the quick-buy screens and the shop that a link opens, both against the local API.
 * Dashboard tests open a route with `openScreen`, then look at the requests sent, the cache, or
 * the records in the `World`. Shop tests skip the screen and send requests straight to the app
 * from `signIn`. Where a test needs particular records, it prepares the `World` before the screen
 * or the shop reads it.
 */
import { screen } from "@testing-library/react";
import { expect, test } from "vitest";
import { queryClient } from "@/kernel/cache/query-client";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { promotions } from "../../../local-api/marketing/promotions.ts";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { quickBuyLinks } from "../../../local-api/tickets/quick-buy-links.ts";
import { World } from "../../../local-api/world.ts";
import { linksQuery } from "./quick-buy-service";

/**
 * Both quick-buy routes ask for the `staff` right, so the dashboard tests sign in as this user.
 */
const as = USERS.platformStaff;
const path = "/api/brand/10/quick-buy-links";

test("a new link sends only what was filled in, and the target of its kind", async () => {
  const { sent } = await openScreen("/brand/10/quick-buy-links", { as });
  await press("Create link");
  const dialog = await findDialog();
  await choose(/^Event/, /Winter Lights/, dialog);
  await press("Add-on", dialog);
  // No add-on is chosen yet, so the form answers with a message and sends nothing. If it did send,
  // the check at the end would find two POSTs instead of one.
  await press("Create link", dialog);
  await screen.findAllByText("Choose what the link sells");
  await choose(/^Add-on/, "Cloakroom", dialog);
  await fill({ Quantity: "2" }, dialog);
  await press("Create link", dialog);
  await screen.findByText(/2 × Cloakroom/);
  // Label, promo code, currency and expiry are missing because they were empty and
  // `toQuickBuyLinkAttributes` drops nulls. The ids are numbers although the form holds them as
  // strings.
  expect(sent(`POST ${path}`)).toEqual([
    { data: { type: "quick_buy_link", attributes: { event_id: 101, active: true, quantity: 2, add_on_id: 401 } } },
  ]);
});

test("an edit clears what was emptied, and keeps the rest; it says when buyers can't take so many", async () => {
  const world = new World();
  world.events.change("101", { maxTicketsPerOrder: 1 });
  const link = quickBuyLinks(world).change("2", { currency: "SEK", expires_at: "2020-01-01T12:00:00.000Z" });
  // A copy, because `link` is the world's own record and changes when the save arrives. Without it
  // there would be no earlier state to compare with.
  const before = { ...link };
  const { user } = await openScreen("/event/101/quick-buy-links", { as, world });
  await screen.findByText("Expired");
  await press(/actions/i, screen.getByText("Newsletter pair").closest<HTMLElement>("[role=row], tr")!);
  await user.click(await screen.findByRole("menuitem", { name: "Edit" }));
  await fill({ "Promo code": "", "Maximum quantity": "" }, await findDialog());
  await screen.findByText("This event allows at most 1 ticket in an order.");
  await press("Save");
  await screen.findByText("Link saved");
  // Both emptied fields are sent as null, but the local API stores the promo code as an empty
  // string. Currency and the past expiry have to survive, as the edit didn't touch them.
  expect(link).toEqual({ ...before, promo_code: "", max_quantity: null });
});

test("a deletion that fails keeps its dialog, and can be tried again", async () => {
  const { world, user, failNext } = await openScreen("/event/101/quick-buy-links", { as });
  await press(/actions/i, (await screen.findByText("Newsletter pair")).closest<HTMLElement>("[role=row], tr")!);
  await user.click(await screen.findByRole("menuitem", { name: "Delete" }));
  // Just the next DELETE gets this 422. The second press reaches the world, where the link is then
  // gone.
  failNext(`DELETE ${path}/2`, { status: 422, message: "The link is in use" });
  await press(/^Delete/, await findDialog());
  await screen.findByText("The link is in use");
  await press(/^Delete/, await findDialog());
  // Polled, because the row disappears some time after the press and not at once.
  await expect.poll(() => screen.queryAllByText("Newsletter pair")).toEqual([]);
  expect(quickBuyLinks(world).find("2")).toBeUndefined();
});

test("links beyond the server's first page are listed", async () => {
  const world = new World();
  const first = quickBuyLinks(world).find("1")!;
  // 100 copies beside the 2 links already there make 102, which is more than one page of 100, so
  // the count below shows that `linksQuery` reads on.
  for (let count = 0; count < 100; count += 1) quickBuyLinks(world).create({ ...first, label: "Flyer" });
  await openScreen("/brand/10/quick-buy-links", { as, world });
  await screen.findAllByText("Flyer");
  expect(queryClient.getQueryData(linksQuery("10").queryKey)).toHaveLength(102);
});

test("staff who view the dashboard as a regular user are refused", async () => {
  // The flag is stored under the user's id and handed over as `before`, so that it is set ahead of
  // the screen.
  const before = () => localStorage.setItem(`ksr_staff_view_as_user:${as.id}`, "true");
  await openScreen("/event/101/quick-buy-links", { as, before });
  await screen.findByText("Permission Denied");
});

test("a link opens the shop with its choice, and holds buyers to its maximum", async () => {
  const { app } = signIn();
  // The link's address answers with a redirect; its `Location` is the shop's address, with the
  // promo code and 2 tickets of type 202 chosen.
  const shop = (await app.request("/_outside/quick-buy/C04B9E")).headers.get("Location")!;
  expect(shop).toContain("promo=WINTER10&tickets-202=2");
  const buy = async (count: number) =>
    (await app.request(shop, { method: "POST", body: `email=a@post.example&tickets-202=${count}` })).status;
  // 5 tickets are refused with 422 while 4 go through with a redirect, which puts the link's
  // maximum at 4.
  expect([await buy(5), await buy(4)]).toEqual([422, 303]);
});

test("a link goes on selling at the usual price once its promo code has ended", async () => {
  const { app, world } = signIn();
  // Both dates lie in the past, so the promotion is over before the link is followed. The order
  // must still end in a 303.
  promotions(world).change("601", { startDate: "2020-01-01 12:00:00", endDate: "2020-02-01 12:00:00" });
  const shop = (await app.request("/_outside/quick-buy/C04B9E")).headers.get("Location")!;
  expect((await app.request(shop, { method: "POST", body: "email=a@post.example&tickets-202=2" })).status).toBe(303);
});
