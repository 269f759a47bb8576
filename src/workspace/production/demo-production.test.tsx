/*
 * Walks through the demonstration from the vendor search to a sent draft, and checks that no
 * request to write to a vendor or to search for one was made.
 */
import { screen, within } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";

// Vitest hoists this above the imports, so the screen's modules already load with the flag off.
vi.mock("../workspace-mode", () => ({ isWorkspaceLive: false }));

test("in the demonstration Orin's draft can be sent as it is, and nothing leaves the page", async () => {
  const { sent } = await openScreen("/event/101/management/production");
  await press("Find vendors");
  const drawer = await findDialog();
  await choose("What do you need?", "Catering");
  await press("Start search", drawer);
  await press("Contact Bracken & Co", drawer);
  await fill({ "What do you need from them?": "Soup for the crew" });
  await press("Draft email");
  await press("Send Orin's draft");
  await within(await screen.findByRole("button", { name: /^Bracken & Co/ })).findByText("Waiting for the vendor");
  expect([...sent(/POST .*vendor-threads/), ...sent(/POST .*intelligence/)]).toEqual([]);
});
