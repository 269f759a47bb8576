/*
 * Checks that a record saved just as it was read comes back unchanged, for several lists of three
 * events, and how wasEmailSent judges an answer. Each list becomes a case that reads its rows,
 * parses them, writes them back through the collection's toBody and compares the answer with the
 * row.
 */
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import type { Collection, WorkspaceRecord } from "@/workspace/collection";
import { signIn } from "../../local-api/test-client.ts";
import { accessibilityProvisions } from "./accessibility-provisions";
import { tastingFlights } from "./bookable-sessions";
import { exhibitors } from "./exhibitors";
import { kitItems } from "./kit/kit-items";
import { pressAccreditations } from "./press-accreditations";
import { sponsors } from "./sponsors";
import { traders } from "./traders";
import { wasEmailSent } from "./traders/useToldByEmail";
import { vendorAllocations } from "./lists/vendor-allocations";

const lists = {
  101: { traders, kitItems, sponsors, pressAccreditations, accessibilityProvisions },
  107: { tastingFlights, vendorAllocations },
  108: { exhibitors, traders },
};
/**
 * Gives rows such as ["tastingFlights", "107", the collection], nine in all. The cast drops each
 * list's own record type, so that they fit into one table.
 */
const cases = Object.entries(lists).flatMap(([eventId, ofEvent]) =>
  Object.entries(ofEvent).map(([name, of]) => [name, eventId, of as unknown as Collection<WorkspaceRecord>] as const),
);

test.each(cases)("saving one of the %s of event %s as it was read changes nothing", async (_, eventId, of) => {
  const mara = signIn();
  const path = `event/${eventId}/${of.path}`;
  const before = (await mara.get(path)).data;
  // Without rows the loop below would check nothing and still pass.
  expect(before).not.toHaveLength(0);
  for (const row of before.slice(0, 12)) {
    // These two are set apart because a save may change them; a row at version 3 must come back at
    // version 4.
    const { version, updated_at: _at, ...saved } = row;
    const answer = await mara.patch(`${path}/${row.id}`, of.toBody(parse(of.of, row)));
    expect(answer).toMatchObject({ status: 200, data: { ...saved, version: version + 1 } });
  }
});

// An answer that doesn't mention email_sent counts as sent; the last row says false outright.
test.each([
  ["", true],
  [{ data: { invoice_ids: [4] } }, true],
  [{ data: { email_sent: false } }, false],
])("by the answer %j, a trader's email went out: %s", (data, isSent) => expect(wasEmailSent({ data })).toBe(isSent));
