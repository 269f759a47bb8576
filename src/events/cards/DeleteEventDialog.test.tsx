/*
 * Opens the delete dialog from a draft's card, publishes the event in the meantime, and checks
 * that confirming shows the conflict, updates the card and sends no DELETE.
 */
import { screen, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { findDialog, openScreen, press } from "@/test/screen";

test("an event that a colleague has put on sale since isn't deleted as the draft that the card shows", async () => {
  const { user, world, sent } = await openScreen("/events");
  const card = within((await screen.findByText("Songwriters' Round")).closest("article")!);
  await user.click(card.getByRole("button", { name: "More" }));
  await user.click(await screen.findByRole("menuitem", { name: "Delete Event" }));
  await screen.findByText(/If somebody is still creating it, they lose what they haven't saved\.$/);
  // Changes only the server's side, after the dialog has opened, so the dialog still holds the
  // draft.
  world.events.change("106", { status: "published", flagDraft: false });
  await press("Delete event", await findDialog());
  await screen.findByText(/^This has changed since/);
  await card.findByText("Published");
  expect(sent("DELETE")).toEqual([]);
});
