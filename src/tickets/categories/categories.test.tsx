/*
 * Follows one category through its life on the tickets screen: it is created, a ticket type is put
 * into it, and it is deleted. The last check reads the local API's stored record instead of the
 * screen.
 */
import { screen } from "@testing-library/react";
import { expect, test } from "vitest";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { ticketTypes } from "../../../local-api/tickets/inventory.ts";

test("a type goes into a new category, and is let go when that is deleted", async () => {
  const { user, world } = await openScreen("/event/101/tickets?tab=categories");
  await press("Create category");
  await fill({ Name: "Upstairs" }, await findDialog());
  await press("Save", await findDialog());
  await screen.findByRole("cell", { name: "Upstairs" });

  await user.click(screen.getAllByRole("tab")[0]!);
  await press(/^Edit.*Balcony/);
  await screen.findByText("Ticket Category");
  await choose("Ticket Category", "Upstairs", await findDialog());
  await press(/^Save/, await findDialog());
  await user.click(await screen.findByRole("tab", { name: "Ticket Categories" }));
  await screen.findByRole("cell", { name: "Balcony" });

  await press(/actions/i, screen.getByRole("row", { name: /Upstairs/ }));
  await user.click(await screen.findByRole("menuitem", { name: "Delete category" }));
  await press("Delete category", await findDialog());
  await screen.findByText("No categories yet");
  // `toBeNull` fails on undefined, so this also shows that the ticket type itself outlived its
  // category and only lost the link to it.
  expect(ticketTypes(world).find("203")?.categoryId).toBeNull();
});
