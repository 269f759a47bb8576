/*
 * Drives the sponsors page as a user would and checks the results in the local world's data as
 * well as on screen. The first test follows one sponsor from a rejected address to a single ticket
 * type. The second checks that hiding leaves the budget amount alone and that an unconfirmed
 * sponsor can't be hidden.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { sponsorsOfTicketType } from "../../../local-api/events/sponsors.ts";
import { sponsors } from "../../../local-api/site/sponsors.ts";
import { World } from "../../../local-api/world.ts";

test("a sponsor is added, moved up and tied to one ticket type", async () => {
  const { user, world } = await openScreen("/event/101/sponsors");
  // Reads the world anew on each call, so waitFor can repeat it until the write has arrived.
  const namesOn = (typeId: string) => sponsorsOfTicketType(world, typeId).map((one) => one.sponsor_name);
  await press("Add sponsor");
  const dialog = await findDialog();
  await fill({ Name: "Acme", Website: "@acme" }, dialog);
  await press("Save", dialog);
  await screen.findByText(/Enter a web address/);
  await fill({ Website: "acme.example" }, dialog);
  await press("Save", dialog);
  expect((await screen.findByRole("link", { name: "acme.example" })).getAttribute("href")).toBe(
    "https://acme.example/",
  );

  await press("More actions: Acme");
  await user.click(await screen.findByRole("menuitem", { name: "Move up" }));
  await press("Choose sponsors for Balcony");
  await user.click(within(await findDialog()).getByRole("checkbox", { name: "Acme" }));
  await press("Save", await findDialog());
  // Acme stands before Tidewater Radio only because of the move up, so this one check covers both
  // the new order and the tie.
  await waitFor(() => expect(namesOn("203")).toEqual(["Quayside Brewing", "Acme", "Tidewater Radio"]));
  // The other ticket type must not have gained Acme.
  expect(namesOn("202")).toEqual(["Quayside Brewing"]);
});

test("a sponsor whose logo is hidden still pays, and one who hasn't agreed yet can't be hidden and shown again", async () => {
  // Made before the page opens so that its rows can be prepared, then passed to both screens, so
  // the budget sees the change made on the sponsors page.
  const world = new World();
  const named = (name: string) => sponsors(world).all((row) => row.eventId === "101" && row.sponsor_name === name)[0]!;
  // 500,000 cents are the £5,000.00 looked for in the budget row at the end.
  Object.assign(named("Quayside Brewing"), { amount_cents: 500_000, amount_currency: "GBP" });
  named("Tidewater Radio").status = "negotiating";
  const { user } = await openScreen("/event/101/sponsors", { world });
  await press("More actions: Tidewater Radio");
  // Waits until the menu is open; otherwise the check for a missing Hide or Show would pass simply
  // because nothing had been rendered yet.
  await screen.findByRole("menuitem", { name: "Edit" });
  expect(screen.queryByRole("menuitem", { name: /Hide|Show/ })).toBeNull();
  await user.keyboard("{Escape}");
  await press("More actions: Quayside Brewing");
  await user.click(await screen.findByRole("menuitem", { name: "Hide everywhere" }));
  await waitFor(() => expect(named("Quayside Brewing").status).toBe("hidden"));

  await openScreen("/event/101/management/budget?view=lines", { world });
  await screen.findByRole("row", { name: /Quayside Brewing.*£5,000\.00/ });
});
