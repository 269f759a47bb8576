import { screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { test } from "vitest";
import { testEvent } from "@/test/events";
import { showPiece } from "@/test/piece";
import { press } from "@/test/screen";
import { DuplicateEventDialog } from "./DuplicateEventDialog";

test("a refused duplicate gives the server's reason", async () => {
  const event = { ...testEvent("101"), startDate: "2090-03-05 19:00:00", endDate: "2090-03-05 23:00:00" };
  const { failNext } = await showPiece(<DuplicateEventDialog event={event} onClose={() => {}} />, {
    catalogues: ["events"],
  });
  failNext("/duplicate", { status: 422, message: "This brand has reached its limit of drafts" });
  await press("Duplicate Event");
  await screen.findByText("This brand has reached its limit of drafts");
});

test("another name is typed over the copied one at once", async () => {
  await showPiece(<DuplicateEventDialog event={testEvent("101")} onClose={() => {}} />, { catalogues: ["events"] });
  await screen.findByRole("dialog");
  await userEvent.keyboard("Second reading");
  screen.getByDisplayValue("Second reading");
});
