/*
 * Drives the wizard's opening screens as an organiser would, by labels and button names, from the
 * address to the saved draft. The tests cover how a description is read, how answers change the
 * template's rows, the count of places, and an event left unfinished. The last two go through
 * comeBack, which carries the session storage over into a newly opened screen.
 */
import { screen, waitFor } from "@testing-library/react";
import { expect, it } from "vitest";
import { fill, findDialog, openScreen, press } from "@/test/screen";

// The description is first read without being sent, just by choosing a template. The second time
// it is sent, matches no template, and the same template is chosen again: that must read the new
// text, so the price goes from 11 to 12 and the earlier answers do not stay.
it("reads a waiting description for the template that is chosen", async () => {
  await openScreen("/events/new?brandId=10");
  await screen.findByLabelText("Describe your event");
  await fill({ "Describe your event": "A play for 120 people. Adults £14, concessions £11, £500 prize draw" });
  await press("Use the template Comedy night");

  const price = await screen.findByLabelText<HTMLInputElement>("Price of Concessions");
  expect(price.value).toBe("11");
  await screen.findByText(/I did not use “£500 prize draw”/);
  await screen.findByText(/could not tell from your description how many of each ticket there are/);

  await press("All templates");
  await fill({ "Describe your event": "A play for 90 people. Adults £16, concessions £12" });
  await press("Draft it");
  await screen.findByText(/Pick the nearest template below/);
  await press("Use the template Comedy night");
  expect((await screen.findByLabelText<HTMLInputElement>("Price of Concessions")).value).toBe("12");
});

// Keys arrive one at a time, so the answer passes through 1, 15 and 150 before it is 1,500. The
// tables must follow the final figure, from 5 to 15, whatever the figures between would have made
// of them.
it("a figure typed on the way to another leaves the rows as they were, and one that can't be read is named", async () => {
  const { user } = await openScreen("/events/new?brandId=10");
  await press("Use the template Gala dinner");
  const people = await screen.findByLabelText("How many people?");
  const tables = screen.getByLabelText<HTMLInputElement>(/^Quantity of .*[Tt]able/);
  expect(tables.value).toBe("5");
  await user.clear(people);
  await user.type(people, "1,500");
  expect(tables.value).toBe("15");

  await fill({ "Ticket price": "10k" });
  await press("Use this template");
  await screen.findByText("Enter an amount, such as 12.50.");
});

// Two notices become one when the first release goes, because the type that moves up to first
// place has nothing left to wait for.
it("says of each release but the first that it waits for the one above it", async () => {
  await openScreen("/events/new?brandId=10");
  await press("Use the template Festival");
  expect(await screen.findAllByText("On sale after the previous type")).toHaveLength(2);
  await press("Remove First release");
  expect(screen.getAllByText("On sale after the previous type")).toHaveLength(1);
});

it("tells before an event is made that its tickets and tables are for more people than were planned", async () => {
  const { user } = await openScreen("/events/new?brandId=10&displayName=Lantern+Hall");
  await press("Use the template Comedy night");
  await press("VIP tables");
  await fill({ "Quantity of General admission": "90" });
  await press("Use this template");
  await fill({ "Start Date": "2099-03-14 20:00", "Event Name": "Cellar laughs", "Venue name": "The Cellar" });
  // A double click must not run past the step that shows "Sales start".
  await user.dblClick(screen.getByRole("button", { name: "Next step" }));
  await screen.findByText("Sales start");
  await press("Next step");
  // Of the 146 places, 90 are the general admission set above; the other 56 come from the
  // remaining rows.
  await screen.findByText("Places planned: 120. Places on sale: 146.");

  // Whoever comes on Saturday alone leaves their place to somebody else on Sunday.
  await press("Basics");
  await fill({ "End Date": "2099-03-15 22:00" });
  await press("Next step");
  await screen.findByRole("button", { name: "Basics" });
  await press("Next step");
  await screen.findByRole("button", { name: "Edit VIP table" });
  // A query for something absent succeeds at once on a screen that is still loading, so the wait
  // for the table's edit button has to come first.
  expect(screen.queryByText(/^Places planned/)).toBeNull();
});

/** Comes for a new event in a tab that still holds what was typed into the last one. */
function comeBack(path: string) {
  // Copied before openScreen runs and put back through `before`, so the new screen finds the
  // entries even if the storage was emptied in between.
  const stored = Object.entries({ ...sessionStorage });
  return openScreen(path, { before: () => stored.forEach(([key, value]) => sessionStorage.setItem(key, value)) });
}

it("asks before an event that was left unfinished is discarded", async () => {
  await openScreen("/events/new?brandId=10");
  await press("Start from scratch");
  await fill({ "Event Name": "Meadow" });
  await comeBack("/events/new?brandId=10");
  await press("Discard");
  // The callout's button and the dialog's bear the same label, so the second press is confined to
  // the dialog.
  await press("Discard", await findDialog());
  await waitFor(() => expect(screen.queryByText(/waiting to be finished/)).toBeNull());
});

// The address asks for brand 16, which shows as Riverside Sessions until Continue brings back
// brand 10, Lantern Hall.
it("continues an unfinished event for the brand that it was begun for, whichever is asked for now", async () => {
  await openScreen("/events/new?brandId=10");
  await press("Start from scratch");
  await fill({ "Event Name": "Cellar jazz" });
  await comeBack("/events/new?brandId=16");
  await screen.findByDisplayValue("Riverside Sessions");
  await press("Continue");
  await screen.findByDisplayValue("Lantern Hall");

  // Opening the address that the wizard has moved to must keep the continued event, without asking
  // again.
  await comeBack(location.pathname + location.search);
  await screen.findByDisplayValue("Lantern Hall");
  const { world } = await comeBack("/events/new?brandId=16");
  await screen.findByDisplayValue("Riverside Sessions");
  await press("Continue");
  (await screen.findAllByRole("button", { name: "Save as Draft" }))[0]!.click();
  await screen.findByText("Draft saved");
  // The draft must belong to brand 10 although the address last named 16, and have the currency
  // and time zone expected with it.
  const [event] = world.events.all(({ displayName }) => displayName === "Cellar jazz");
  expect(event).toMatchObject({ ownerId: "10", currency: { currency: "GBP" }, timezone: "Europe/London" });
});
