/*
 * Drives the two ticket fields inside a real form against the local API's event 104. `showField`
 * renders a field and prints the form's value beside it, so the tests compare ids rather than
 * labels. Ids 311, 312 and 313 are the slots of the group "Screen Printing", and 241 is "Market
 * Entry", a type without days. Tests that need inactive or past slots change a `World` of their
 * own before rendering.
 */
import { screen } from "@testing-library/react";
import type { ReactNode } from "react";
import { expect, test } from "vitest";
import { Form } from "@/kernel/form/Form";
import { showPiece } from "@/test/piece";
import { ticketTypes } from "../../local-api/tickets/inventory.ts";
import { World } from "../../local-api/world.ts";
import { TicketField, TicketsField } from "./TicketPicker";

/**
 * `tickets` is the form's first value: a string for `TicketField`, an array for `TicketsField`. An
 * array is printed with commas, such as "241,311".
 */
async function showField(field: ReactNode, tickets: string | string[], world = new World()) {
  const { user } = await showPiece(
    <Form initialValues={{ tickets }} onSubmit={async () => {}}>
      {({ values }) => (
        <>
          {field}
          <p data-testid="held">{String(values.tickets)}</p>
        </>
      )}
    </Form>,
    { world },
  );
  // Waits for the select and for the option, as both may appear only after data has loaded or an
  // earlier choice was made.
  async function pick(select: string | RegExp, option: string | RegExp) {
    await user.click(await screen.findByRole("combobox", { name: select }));
    await user.click(await screen.findByRole("option", { name: option }));
    // Closes a list that stays open after a choice, so that it can't get in the way of the next
    // step.
    await user.keyboard("{Escape}");
  }
  return { user, pick, held: () => screen.getByTestId("held").textContent };
}

test("a slot counts only once its group, day and time are chosen", async () => {
  const { pick, held } = await showField(<TicketField name="tickets" label="Ticket" eventId="104" />, "302");
  // The field starts with only the id 302, so the time shown must have been found from the slot.
  expect((await screen.findByRole("combobox", { name: "Time" })).textContent).toBe("11:00");
  await pick("Ticket", "Screen Printing");
  await pick("Day", /\d{4}/);
  // Group and day are chosen by now, yet the form must not hold a slot until the time is.
  expect(held()).toBe("");
  await pick("Time", "13:00");
  expect(held()).toBe("312");
  await pick("Ticket", "Market Entry");
  // A type without days is held at once, and the selects for day and time go away.
  expect([held(), screen.queryByRole("combobox", { name: "Day" })]).toEqual(["241", null]);
});

test("nobody is put into a show that was called off without reading so", async () => {
  const world = new World();
  // 312 is a slot and 241 a plain type, so both ways of choosing are covered. They can still be
  // chosen, but their names must say that they are inactive.
  for (const id of ["312", "241"]) ticketTypes(world).find(id)!.active = false;
  const { pick, held } = await showField(<TicketField name="tickets" label="Ticket" eventId="104" />, "311", world);
  await pick("Time", "13:00 · Inactive");
  expect(held()).toBe("312");
  await pick("Ticket", "Market Entry · Inactive");
  expect(held()).toBe("241");
});

test("nobody is booked into a day that is over, and who was there still reads when", async () => {
  const world = new World();
  // 311 is the slot the form holds, 312 one it doesn't; both are now on past days.
  ticketTypes(world).find("311")!.checkInStart = "2020-01-04 11:00:00";
  ticketTypes(world).find("312")!.checkInStart = "2020-01-05 13:00:00";
  const { user } = await showField(<TicketField name="tickets" label="Ticket" eventId="104" />, "311", world);
  await user.click(await screen.findByRole("combobox", { name: "Day" }));
  const days = (await screen.findAllByRole("option")).map(({ textContent }) => textContent);
  // The held slot's day stays in the list although it is over, while 5 January is left out. The
  // other entry is the day still to come.
  expect(days).toEqual(["Sat, 4 Jan 2020", expect.not.stringContaining("2020")]);
});

test("where all days are over, the list says so, and what day the computer takes for today", async () => {
  const world = new World();
  // With all three slots past and none held, no day is exempt, so the list is empty and shows its
  // message.
  for (const id of ["311", "312", "313"]) ticketTypes(world).find(id)!.checkInStart = "2020-01-04 11:00:00";
  const { user, pick } = await showField(<TicketField name="tickets" label="Ticket" eventId="104" />, "", world);
  await pick("Ticket", "Screen Printing");
  await user.click(screen.getByRole("combobox", { name: "Day" }));
  await screen.findByText(/^All days are over\. .* today is \w+, \d+ \w+ 2\d{3}\.$/);
});

test("a group counts whole until it is narrowed, and leaves the other choices alone", async () => {
  const { user, pick, held } = await showField(<TicketsField name="tickets" label="Tickets" eventId="104" />, ["241"]);
  await user.click(await screen.findByLabelText("Screen Printing"));
  // Pressing the group adds its three slots behind the 241 that was already there.
  expect(held()).toBe("241,311,312,313");
  await pick("Days", /\d{4}/);
  await pick(/\d{4}/, "15:00");
  // The day alone would still count all of its slots; the time narrows them to 313, and 241 stays.
  expect(held()).toBe("241,313");
  await user.click(screen.getByLabelText("Screen Printing"));
  expect(held()).toBe("241");
});

test("one press chooses every type and slot, and the next none", async () => {
  const field = <TicketsField name="tickets" label="Tickets" allLabel="All tickets" eventId="104" />;
  const { user, held } = await showField(field, ["241"]);
  await user.click(await screen.findByLabelText("All tickets"));
  // The pattern leaves room between 241 and the slots for the event's other ids.
  expect(held()).toMatch(/241.*311,312,313/);
  await user.click(screen.getByLabelText("All tickets"));
  expect(held()).toBe("");
});
