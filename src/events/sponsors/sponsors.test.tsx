import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { sponsorsOfTicketType } from "../../../local-api/events/sponsors.ts";

test("a sponsor is added, moved up and tied to one ticket type", async () => {
  const { user, world } = await openScreen("/event/101/sponsors");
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
  await waitFor(() => expect(namesOn("203")).toEqual(["Quayside Brewing", "Acme", "Tidewater Radio"]));
  expect(namesOn("202")).toEqual(["Quayside Brewing"]);
});
