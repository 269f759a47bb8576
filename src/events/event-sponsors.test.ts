/*
 * Checks how a sponsor list is read from an answer with tied, incomplete and malformed entries.
 */
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { EventSponsorList } from "./event-sponsors";

test("sponsors are put in their order, and what is missing or odd takes its empty form", () => {
  const { sponsors, shownLimit, ticketTypes } = parse(EventSponsorList, {
    sponsors: [
      { id: 1, display_order: 2, show_on_tickets: 1, status: "declined", version: 0 },
      { id: 2, display_order: 2, show_on_tickets: "1", display_logo_url: "" },
      "odd",
    ],
  });
  // The malformed entry sorts first, and the two with order 2 keep the order they were sent in. A
  // "1" sent as text doesn't switch showOnTickets on.
  expect(sponsors).toMatchObject([
    { id: "", name: "", tier: "partner" },
    { id: "1", showOnTickets: true, hidden: true, version: 1 },
    { id: "2", showOnTickets: false, hidden: false, displayLogoUrl: null },
  ]);
  expect([shownLimit, ticketTypes]).toEqual([100, []]);
});
