import { expect, it } from "vitest";
import { CSV_READERS, parseCrewCsv, parseVolunteersCsv } from "./csv-lists";

it.each<[string, string, object[]]>([
  ["crew", "Name,Role", []],
  ["crew", "Role\nRigger", []],
  [
    "crew",
    '\uFEFFPhone,Name,Shoe size,Transport notes\r\n\'+44 7700 900110,Zoë Ström,41,"By van,\r\nwith ""Bo"""\r\n,,,\r\n',
    [{ name: "Zoë Ström", role: "", email: null, phone: "+44 7700 900110", transportNotes: 'By van,\nwith "Bo"' }],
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
    'Sponsor name,Cash amount,In-kind value,Currency\nA,"1,250.50",7.12,GBP\nB,5000,0,JPY',
    [
      { tier: "other", amountCents: 125050, inKindValueCents: 712 },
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
  expect(CSV_READERS[path]!(text).rows.map(({ entry }) => entry)).toMatchObject(expected);
});

it.each<[string, string, Record<string, unknown>, string?]>([
  ["en-US", "Name;Fee amount;Travel party size\nA;1.500;1.200", { performanceFeeAmount: 1500, travelPartySize: 1200 }],
  ["de", 'Name,Fee amount,Travel party size\nA,"1,500",4', { performanceFeeAmount: 1500, travelPartySize: 4 }],
  ["de", "Name\tFee amount\nA\t1.500,50 £", { performanceFeeAmount: 1500.5 }],
  ["en-GB", "Name,Fee amount\nA,10k", { performanceFeeAmount: 0 }, "Fee amount"],
  ["en-GB", "Name,Fee amount\nA,7.125", { performanceFeeAmount: 0 }, "Fee amount"],
  ["en-GB", "Name,Deposit amount\nA,-5", { depositAmount: 0 }, "Deposit amount"],
])("on a page in %s, the figures of the file %j are %j", (language, text, expected, ...unread) => {
  expect(CSV_READERS["talent-bookings"]!(text, language).rows).toMatchObject([{ entry: expected, unread }]);
});

it("reads days as the user's country writes them", () => {
  const days = ["en-US", "en-GB"].map(
    (language) => parseCrewCsv("Name,Check-in date\nIda,03/04/2027", language).rows[0]!.entry.checkInDate,
  );
  expect(days).toEqual(["2027-03-04", "2027-04-03"]);
});

it("tells what the file says of a record from what a new one starts with", () => {
  const { rows, unnamed } = parseVolunteersCsv("Full name,Status,Phone\nAda,Astronaut,\n ,Applied,1");
  expect(rows).toMatchObject([{ line: 2, given: { fullName: "Ada", phone: null }, unread: ["Status"] }]);
  expect(rows[0]!.given).not.toHaveProperty("status");
  expect(unnamed).toEqual([3]);
});
