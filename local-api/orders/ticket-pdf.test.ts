/*
 * Draws tickets to a PDF and reads the text back, both as a plain strip and with a design of a
 * single ticket block. The first test changes the ticket type between drawings; the second puts
 * Japanese names on copies of the event and the ticket.
 */
import { extractText } from "unpdf";
import { expect, test } from "vitest";
import { salesOf } from "../sales/ledger.ts";
import { signIn } from "../test-client.ts";
import { ticketTypes } from "../tickets/inventory.ts";
import { drawTickets } from "./ticket-pdf.ts";

/**
 * Here undefined stands for no design. The tests hand it over through a function, so drawTickets
 * doesn't fall back on looking up the event's own design.
 */
const DESIGNS = [undefined, { blocks: [{ id: "ticket", type: "ticket" as const, data: {} }] }];

test.each(DESIGNS)("a ticket type may hide its date and add a text, with the design %o", async (design) => {
  const { world } = signIn();
  const event = world.events.find("101")!;
  const textOn = async () => {
    const tickets = salesOf(world, "101").orders[0]!.tickets.slice(0, 1);
    return (await extractText(await drawTickets(world, event, tickets, () => design), { mergePages: true })).text;
  };
  const day = event.startDate!.slice(0, 10);
  // The date has to be there at first, or its absence later would prove nothing.
  expect(await textOn()).toContain(day);
  const { typeId } = salesOf(world, "101").orders[0]!.tickets[0]!;
  ticketTypes(world).change(typeId, { flagHideDate: true, ticketText: "<p>Door B.</p><p>Bring a coat &amp; hat.</p>" });
  expect(await textOn()).toMatch(/Door B\.\s+Bring a coat & hat\./);
  expect(await textOn()).not.toContain(day);
});

test.each(DESIGNS)(
  "a Japanese event and its guests have their names on a ticket with the design %o",
  async (design) => {
    const { world } = signIn();
    const event = { ...world.events.find("101")!, displayName: "冬のビール祭り" };
    const [ticket] = salesOf(world, "101").orders[0]!.tickets;
    const holder = { ...ticket!.holder, firstName: "ゆき", lastName: "田中" };
    const { text } = await extractText(await drawTickets(world, event, [{ ...ticket!, holder }], () => design), {
      mergePages: true,
    });
    expect(text).toContain("冬のビール祭り");
    expect(text).toContain("ゆき 田中");
  },
);
