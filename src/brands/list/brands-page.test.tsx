/*
 * Opens the brand list against a local world of demo data and checks what a member sees there: the
 * limit of paging, the search beyond it, the sub-brands tab and where each card leads.
 */
import { screen, waitFor } from "@testing-library/react";
import { expect, test } from "vitest";
import { openScreen } from "@/test/screen";
import { addDemoBrands, addManyBrands } from "../../../local-api/brands/demo-brands.ts";
import { USERS } from "../../../local-api/seed.ts";
import { World } from "../../../local-api/world.ts";

/**
 * Waits for the card's heading, then reads the link inside it; undefined means that the heading
 * has no link.
 */
const targetOf = async (name: string) =>
  (await screen.findByRole("heading", { name })).querySelector("a")?.getAttribute("href");

test("paging ends with the reachable brands, and a search finds the others", async () => {
  const world = new World();
  addManyBrands(world, 1200);
  // Page 40 lies past the end. At 21 a page, 500 reachable brands fill 24 pages, so the brand at
  // index 499 shows that the list settled on the last one.
  const { user } = await openScreen("/brands?page=40", { world, as: USERS.platformStaff });
  await screen.findByText("This list shows the first 500 brands. Search by name to find any others.");
  await screen.findByText(world.brands.all()[499]!.displayName);

  const search = screen.getByRole("searchbox");
  expect(search).toHaveProperty("placeholder", `Search ${world.brands.all().length.toLocaleString("en-GB")} brands...`);
  await user.type(search, "1111");
  await screen.findByRole("link", { name: "Promoter 1111" });
  expect(screen.queryByText(/This list shows/)).toBeNull();
});

test("a card leads to what the member works on, and a tab keeps the sub-brands", async () => {
  const world = new World();
  addDemoBrands(world);
  const { user } = await openScreen("/brands", { world });
  expect(await targetOf("Lantern Hall")).toBe("/brand/10/details");
  expect(await targetOf("Harbour Radio")).toBe("/brand/14/social/work");
  screen.getByText("Social work");

  await user.click(screen.getByRole("tab", { name: "Sub Brands" }));
  // The old cards may stay until the filtered answer arrives, hence the wait.
  await waitFor(() => expect(screen.queryByRole("heading", { name: "Lantern Hall" })).toBeNull());
  expect(await targetOf("Lantern Comedy Club")).toBe("/brand/12/details");
});

test("who may not open the details is led to the brand's events", async () => {
  await openScreen("/brands", { as: USERS.stats });
  expect(await targetOf("Lantern Hall")).toBe("/brand/10/events");
});
