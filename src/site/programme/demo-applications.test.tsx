/*
 * Checks the applications page when the workspace isn't live: a proposal can be moved to another
 * stage and a talk can be added, with both showing on the screen.
 */
import { screen } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { findDialog, fill, openScreen, press } from "@/test/screen";
import { World } from "../../../local-api/world.ts";

// Vitest hoists this call above the imports, so the page's modules already see the replaced value
// when they load.
vi.mock("@/workspace/workspace-mode", () => ({ isWorkspaceLive: false }));

test("the demonstration of a conference has proposals to move on and to add to", async () => {
  const world = new World();
  // Set before the screen opens, so that the page finds a conference from the start.
  world.events.find("101")!.eventType = { conference: true };
  const { user } = await openScreen("/event/101/management/applications?stage=in_review", { world });
  await screen.findByText("Maps without a map service");
  await press(/^More actions.*Accessible forms/);
  await user.click(await screen.findByRole("menuitem", { name: "Move to Accepted" }));
  expect(screen.queryByText("Accessible forms in an afternoon")).toBeNull();

  await press("Add a talk");
  const dialog = await findDialog();
  await fill({ Title: "Small tools", "Speaker name": "Ada Moss" }, dialog);
  await press("Add talk", dialog);
  await screen.findByText("Talk added.");
  // The new talk is looked for under another tab, because the page was opened on the stage for
  // reviews.
  await user.click(screen.getByRole("tab", { name: "New" }));
  await screen.findByText("Small tools");
});
