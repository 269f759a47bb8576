/*
 * Checks how downloaded lists are read back in: a table runs short files through the reader of
 * each list and compares the records, and a second test looks at what is kept beside a record.
 */
import { expect, it } from "vitest";
import { CSV_READERS, parseVolunteersCsv } from "./csv-lists";

// A figure of 0 falls back like an empty cell, so 0 hours give null. 7.125 pounds round to 713
// pence, while 5000 yen stay 5000, having no smaller unit. 14/06/2027 reads alike in every locale,
// as there is no month 14.
it.each<[string, string, object[]]>([
  ["crew", "Name,Role", []],
  ["crew", "Role\nRigger", []],
  [
    "crew",
    '\uFEFFPhone,Name,Shoe size,Transport notes\r\n\'+44 7700 900110,Zoë Ström,41,"By van,\r\nwith ""Bo"""\r\n,,,\r\n',
    [{ name: "Zoë Ström", role: "", email: null, phone: "+44 7700 900110", transportNotes: 'By van,\r\nwith "Bo"' }],
  ],
  ["crew", "Name;Check-in date;Check-out date\nIda;2027-06-11;14/06/2027", [{ checkOutDate: "2027-06-14" }]],
  [
    "volunteers",
    "Full name,Status,Compensation,Shifts planned,Hours total\nAda,Accepted,free ticket,lots,0\nBo,Astronaut,,3,7.5",
    [
      { status: "confirmed", compensationKind: "free_ticket", shiftsPlannedCount: 0, hoursTotal: null },
      { status: "applied", compensationKind: "experience_only", shiftsPlannedCount: 3, hoursTotal: 7.5 },
    ],
  ],
  ["press-accreditations", "Full name,Photo,Video\nAda,Yes,no", [{ photoPermitted: true, videoPermitted: false }]],
  [
    "sponsors",
    'Sponsor name,Cash amount,In-kind value,Currency\nA,"1,250.50",7.125,GBP\nB,5000,0,JPY',
    [
      { tier: "other", amountCents: 125050, inKindValueCents: 713 },
      { amountCents: 5000, inKindValueCents: null },
    ],
  ],
  ["accessibility-provisions", "Kind,Notes\nTeleport,no\nHearing loop,yes", [{ kind: "hearing_loop" }]],
  [
    "talent-bookings",
    "Name,Fee currency,Fee amount,Travel party size\nNightjar,,2500.50,4",
    [{ performanceFeeCurrency: "GBP", performanceFeeAmount: 2500.5, travelPartySize: 4, participantKind: "artist" }],
  ],
])("a file of %s reads %j", (path, text, expected) => {
  // The number of rows must match exactly, but of each record only the listed fields are compared.
  expect(CSV_READERS[path]!(text).rows.map(({ entry }) => entry)).toMatchObject(expected);
});

it("tells what the file says of a record from what a new one starts with", () => {
  const { rows, unnamed } = parseVolunteersCsv("Full name,Status,Phone\nAda,Astronaut,\n ,Applied,1");
  expect(rows).toMatchObject([{ line: 2, given: { fullName: "Ada", phone: null }, unread: ["Status"] }]);
  // toMatchObject passes over extra fields, so the missing status needs its own check; otherwise
  // "Astronaut" could reset a known volunteer to "applied".
  expect(rows[0]!.given).not.toHaveProperty("status");
  expect(unnamed).toEqual([3]);
});
