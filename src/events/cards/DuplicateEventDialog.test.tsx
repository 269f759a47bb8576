/*
 * Renders the duplicate dialog by itself, against a simulated server, and checks the refusal
 * message, the focus on the name and the payout name that the list leaves out.
 */
import { screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { test } from "vitest";
import { testEvent } from "@/test/events";
import { showPiece } from "@/test/piece";
import { press } from "@/test/screen";
import { World } from "../../../local-api/world.ts";
import { DuplicateEventDialog } from "./DuplicateEventDialog";

test("a refused duplicate gives the server's reason", async () => {
  const event = { ...testEvent("101"), startDate: "2090-03-05 19:00:00", endDate: "2090-03-05 23:00:00" };
  const { failNext } = await showPiece(<DuplicateEventDialog event={event} onClose={() => {}} />, {
    catalogues: ["events"],
  });
  // Set once the dialog is shown, just before the press that is to meet the refusal.
  failNext("/duplicate", { status: 422, message: "This brand has reached its limit of drafts" });
  await press("Duplicate Event");
  await screen.findByText("This brand has reached its limit of drafts");
});

test("another name is typed over the copied one at once", async () => {
  await showPiece(<DuplicateEventDialog event={testEvent("101")} onClose={() => {}} />, { catalogues: ["events"] });
  await screen.findByRole("dialog");
  // Nothing is clicked first: the name field must have the focus with its text selected, or the
  // typed words would join the copied name and the exact match below would fail.
  await userEvent.keyboard("Second reading");
  screen.getByDisplayValue("Second reading");
});

test("whom a copy pays its ticket money to is named, though the list doesn't say it", async () => {
  const world = new World();
  // The account is set in the world, not on the event handed to the dialog.
  world.events.change("101", { flagPaymentDetails: true, bankingDetails: { accountName: "Chess Society" } });
  await showPiece(<DuplicateEventDialog event={testEvent("101")} onClose={() => {}} />, {
    world,
    catalogues: ["events"],
  });
  await screen.findByText("Payout Details: Chess Society");
});
