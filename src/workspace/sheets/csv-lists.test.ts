/*
 * Checks how the text of a CSV file becomes records. A reader takes the text, the page's language
 * and options such as currency or country, and returns rows: entry is the full record, given holds
 * what the file itself says, and unread names the headings whose cells weren't understood. Where
 * toMatchObject compares, fields that it doesn't name are free, but the number of rows must agree.
 */
import { expect, it } from "vitest";
import { CSV_READERS, parseCrewCsv, parseVolunteersCsv } from "./csv-lists";

// A file without rows or without a name column gives nothing. The long crew case loses its byte
// order mark, the apostrophe before +44 and the row of bare commas, yet keeps the line break
// inside quotes; the next one is a row that was quoted as a whole. Amounts are in the currency's
// smallest unit: 1,250.50 in GBP is 125050, but 5000 in JPY stays 5000.
it.each<[string, string, object[]]>([
  ["crew", "Name,Role", []],
  ["crew", "Role\nRigger", []],
  [
    "crew",
    '\uFEFFPhone,Name,Shoe size,Transport notes\r\n\'+44 7700 900110,Zoë Ström,41,"By van,\r\nwith ""Bo"""\r\n,,,\r\n',
    [{ name: "Zoë Ström", role: "", email: null, phone: "+44 7700 900110", transportNotes: 'By van,\nwith "Bo"' }],
  ],
  [
    "crew",
    'Name,Phone,Role\n"Ida,""\'+44 7700 900110"",Rigger"',
    [{ name: "Ida", phone: "+44 7700 900110", role: "Rigger" }],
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
  ["press-accreditations", "Full name;Photo;Video\nAda;Ja;nein", [{ photoPermitted: true, videoPermitted: false }]],
  [
    "sponsors",
    'Sponsor name,Cash amount,In-kind value,Currency\nA,"1,250.50",7.12,GBP\nB,5000,0,JPY',
    [
      { tier: "other", amountCents: 125050, inKindValueCents: 712 },
      { amountCents: 5000, inKindValueCents: null },
    ],
  ],
  [
    "accessibility-provisions",
    "Kind;Booked at;Notes\nTeleport;;no\nHearing loop;12.01.2027;yes",
    [{ kind: "hearing_loop", bookedAt: "2027-01-12" }],
  ],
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
  ["en-GB", "Name,Travel party size\nA,12.0", { travelPartySize: 12 }],
  ["de", 'Name;Travel party size\nA;"12,00"', { travelPartySize: 12 }],
  ["en-GB", "Name,Travel party size\nA,1.000", { travelPartySize: 0 }, "Travel party size"],
  ["en-GB", "Name,Fee amount\nA,10k", { performanceFeeAmount: 0 }, "Fee amount"],
  ["en-GB", "Name,Fee amount\nA,7.125", { performanceFeeAmount: 0 }, "Fee amount"],
  ["en-GB", "Name,Deposit amount\nA,-5", { depositAmount: 0 }, "Deposit amount"],
])("on a page in %s, the figures of the file %j are %j", (language, text, expected, ...unread) => {
  // Without a fourth value unread is an empty array, which matches only if the reader reports
  // nothing.
  expect(CSV_READERS["talent-bookings"]!(text, language).rows).toMatchObject([{ entry: expected, unread }]);
});

// The language decides only while the column leaves it open: 31/12/26 shows that the day comes
// first, so 05/01/27 beside it is 5 January even in en-US. Days that don't exist and ranges give
// null.
it.each([
  ["en-US", ["03/04/2027"], ["2027-03-04"]],
  ["en-GB", ["03/04/2027"], ["2027-04-03"]],
  ["en-US", ["31/12/26", "05/01/27"], ["2026-12-31", "2027-01-05"]],
  ["en-GB", ["05/01/27", "12/31/26"], ["2027-05-01", "2026-12-31"]],
  ["ja", ["2027/6/9", "2027-06-11T09:00:00Z", "30-02-2027"], ["2027-06-09", "2027-06-11", null]],
  ["de", ["9 Jan 2027", "10. März 27", "9-10 Jan 2027"], ["2027-01-09", "2027-03-10", null]],
  ["en-US", ["9-Jan-27", "Jan 9, 10"], ["2027-01-09", null]],
])("on a page in %s, the days %j of a file are %j", (language, cells, days) => {
  const { rows } = parseCrewCsv(["Name,Check-in date", ...cells.map((cell) => `Ida,${cell}`)].join("\n"), language);
  expect(rows.map(({ entry }) => entry.checkInDate)).toEqual(days);
});

it("reads days that are in the list already as the colleague abroad wrote them who edited its copy", () => {
  // Read with the month first, 3/4 and 5/6 are the known days. Kit's 7/8 isn't among them but
  // follows the same order, so it is 8 July despite the British page.
  const expected = new Set(["2027-03-04", "2027-05-06"]);
  const { rows } = parseCrewCsv("Name,Check-in date\nIda,3/4/2027\nBo,5/6/2027\nKit,7/8/2027", "en-GB", { expected });
  expect(rows.map(({ entry }) => entry.checkInDate)).toEqual(["2027-03-04", "2027-05-06", "2027-07-08"]);
});

it("keeps the words of a day that isn't known yet", () => {
  const { rows } = CSV_READERS["talent-bookings"]!("Name,Deposit due date,Balance due date\nA,TBC,15.01.2027");
  expect(rows[0]!.entry).toMatchObject({ depositDueDate: "TBC", balanceDueDate: "2027-01-15" });
});

// A single time is brought to 24 hours, so 09:30:00 PM is 21:30. Ranges and words stay as written,
// as one time couldn't hold them.
it.each([
  ["21:30:00", "21:30"],
  ["09:30:00 PM", "21:30"],
  ["01:30", "01:30"],
  ["21:30 - 23:00", "21:30 - 23:00"],
  ["9-10pm", "9-10pm"],
  ["late afternoon", "late afternoon"],
])("the set time %j of an American's file is %j", (cell, expected) => {
  const { rows } = CSV_READERS["talent-bookings"]!(`Name,Set time\nA,${cell}`, "en-US");
  expect(rows[0]!.entry.setTime).toBe(expected);
});

// The event's currency fills in for a missing one, but the row's own comes first: 12.50 with € is
// 1250 cents. A bare $ isn't taken for a currency, and the 950 beside it is left unread too, for
// its unit is unknown.
it.each<[string, string, Record<string, unknown>, ...string[]]>([
  ["sponsors", 'Sponsor name,Cash amount\nA,"150,000"', { amountCents: 150_000 }],
  ["sponsors", "Sponsor name,Cash amount,Currency\nA,12.50,€", { amountCents: 1250, amountCurrency: "EUR" }],
  ["talent-bookings", 'Name,Fee amount\nA,"80,000"', { performanceFeeAmount: 80_000, performanceFeeCurrency: "JPY" }],
  ["talent-bookings", "Name,Fee currency,Fee amount\nA,gbp,9.50", { performanceFeeCurrency: "GBP" }],
  [
    "talent-bookings",
    "Name,Fee currency,Fee amount\nA,$,950",
    { performanceFeeAmount: 0 },
    "Fee currency",
    "Fee amount",
  ],
])("at an event in yen, amounts of %s in %j are %j", (path, text, expected, ...unread) => {
  expect(CSV_READERS[path]!(text, "en-GB", { currency: "JPY" }).rows).toMatchObject([{ entry: expected, unread }]);
});

it("knows headings by their letters, and names those that it doesn't know", () => {
  const { rows, unknown } = parseCrewCsv("NAME,E-mail,Mobile,,e mail\nKit,kit@a.example,1,,");
  expect(rows[0]!.given).toEqual({ name: "Kit", email: "kit@a.example" });
  // E-mail has taken the field already, so the later e mail counts as unknown. The heading without
  // text isn't reported.
  expect(unknown).toEqual(["Mobile", "e mail"]);
});

it("takes no permission away for a word that it doesn't know", () => {
  const { rows } = CSV_READERS["press-accreditations"]!("Full name,Photo,Video\nAda,-,maybe");
  expect(rows).toMatchObject([{ given: { fullName: "Ada", photoPermitted: false }, unread: ["Video"] }]);
  // The dash counts as a no, but maybe must leave the field out altogether, for false would read
  // as a refusal.
  expect(rows[0]!.given).not.toHaveProperty("videoPermitted");
});

it("tells what the file says of a record from what a new one starts with", () => {
  const { rows, unnamed } = parseVolunteersCsv(
    "Full name,Status,Phone,Emergency phone\nAda,Astronaut,,4.47701E+11\n ,Applied,1,",
  );
  expect(rows).toMatchObject([
    { line: 2, given: { fullName: "Ada", phone: "" }, unread: ["Status", "Emergency phone"] },
  ]);
  expect(Object.keys(rows[0]!.given)).toEqual(["fullName", "phone"]);
  expect(unnamed).toEqual([3]);
});

// The country completes a national number: in GB the leading 0 gives way to +44. A number with its
// code, or a cell that isn't one single number, stays as typed.
it.each([
  ["07700 900321", "GB", "+447700900321"],
  ["(212) 555-0100", "US", "+12125550100"],
  ["+44 7700 900321", "DE", "+44 7700 900321"],
  ["07700 900321 or 07700 900322", "GB", "07700 900321 or 07700 900322"],
  ["at the stage door", "GB", "at the stage door"],
])("the phone number %j of a show in %s can be texted as %j", (phone, country, expected) => {
  expect(parseCrewCsv(`Name,Phone\nIda,${phone}`, "en-GB", { country }).rows).toMatchObject([
    { given: { phone: expected } },
  ]);
});
