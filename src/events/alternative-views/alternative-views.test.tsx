/*
 * Opens an event's details page on a World prepared in the test and checks how its ticket types
 * and alternative views interact. The first test reads the text of the delete and edit dialogs,
 * cancelling each deletion so that the next step starts from the same views. The second saves an
 * edit and then looks in the World itself for the result.
 */
import { screen, waitFor } from "@testing-library/react";
import { expect, test } from "vitest";
import { alternativeViews } from "../../../local-api/events/event-rules";
import { ticketTypes } from "../../../local-api/tickets/inventory";
import { World } from "../../../local-api/world";
import { findDialog, openScreen, press } from "@/test/screen";

test("whoever deletes a view or takes tickets off it reads which ones everybody may then buy", async () => {
  const world = new World();
  const views = alternativeViews(world);
  // Early Bird, which shows from a date on, General Admission, Balcony, Student and Press, which is hidden.
  ticketTypes(world).change("201", {
    flagHidden: true,
    hidingOption: "on_date",
    hidingOptionDate: "2026-01-01 10:00:00",
  });
  // With 501 gone, 203 and 204 are still held back by "partners", and 205 is hidden, which leaves
  // 201 and 202 to be named. Deleting "students" frees nothing, since 204 is also in the other two
  // views.
  views.change("501", { ticketTypes: ["201", "202", "203", "204", "205"], ticketTypesShowInMainEvent: ["203"] });
  views.create({ eventId: "101", slug: "students", ticketTypes: ["204"] });
  views.create({ eventId: "101", slug: "partners", ticketTypes: ["203", "204"] });
  await openScreen("/event/101/details", { world });
  await press("Delete: Members' newsletter");
  await screen.findByText(/The event page will then sell: Early Bird and General Admission\. Hide/);
  expect((await findDialog()).textContent).not.toContain("stays as it is");
  await press("Cancel");
  await press("Delete: students");
  await screen.findByText(/The event itself stays as it is/);
  await press("Cancel");
  // The other view shows it in the main event.
  await press("Delete: partners");
  await screen.findByText(/will then sell: Balcony\. Hide/);
  await press("Cancel");

  await press("Edit: Members' newsletter");
  await press(/^Remove.*General Admission/);
  await screen.findByText(/will then sell: General Admission\. Hide/);
});

test("a ticket type that is gone shows in the view that sold it alone, and can be taken out", async () => {
  const world = new World();
  // The view starts with 999 as its one ticket type, so taking that out must leave an empty list.
  const view = alternativeViews(world).change("501", { ticketTypes: ["999"], ticketTypesShowInMainEvent: [] });
  await openScreen("/event/101/details", { world });
  await press("Edit: Members' newsletter");
  const dialog = await findDialog();
  await press(/^Remove.*Removed ticket type/, dialog);
  await press("Save", dialog);
  // Saving finishes after the press returns, hence the wait on the stored view.
  await waitFor(() => expect(alternativeViews(world).find(view.id)?.ticketTypes).toEqual([]));
});
