/*
 * Adds one record to each of three film festival lists through the screen, filling in a single
 * field, and expects the dialog to close and the record to show.
 */
import { screen, waitFor } from "@testing-library/react";
import { expect, test } from "vitest";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { World } from "../../local-api/world.ts";

test.each([
  ["films", "Add film", "Title"],
  ["submissions", "Add submission", "Title"],
  ["jury", "Add jury member", "Name"],
])("a film festival's %s are kept", async (view, add, field) => {
  const world = new World();
  // Set before the screen opens, because the views under test belong to film festivals.
  world.events.find("101")!.eventType = { filmFestival: true };
  await openScreen(`/event/101/management/applications?view=${view}`, { world });
  await screen.findByRole("link", { name: "Applications" });
  await press(add);
  const dialog = await findDialog();
  await fill({ [field]: "The Salt Road" }, dialog);
  await press("Save", dialog);
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
  screen.getByText("The Salt Road");
});
