/*
 * Checks how the rows of a CSV file are matched with the records of a list, and what is then
 * written. Most tests read a short text with the reader of its list, hand it to `planImport` with
 * a few records, and compare the steps and the rows left out. The tests with an event also cover
 * what a file says of an earlier one. The last test goes all the way through `importRows`, with
 * files that the local API has exported.
 */
import { expect, it } from "vitest";
import { artists } from "@/artists/artists";
import { parse } from "@/kernel/api/record";
import { crew } from "@/people/crew";
import { passes } from "@/people/passes";
import { volunteers } from "@/people/volunteers";
import { accessibilityProvisions } from "@/site/accessibility-provisions";
import { pressAccreditations } from "@/site/press-accreditations";
import { sponsors } from "@/site/sponsors";
import { signIn } from "../../local-api/test-client.ts";
import type { Collection, WorkspaceRecord } from "./collection";
import { importRows, otherStatuses, planImport, withoutStatus } from "./list-import";
import { CSV_READERS, parseCrewCsv } from "./sheets/csv-lists";

const person = (id: string, name: string, email: string | null = null) => ({ id, version: 1, name, email, role: "" });
const ADA = person("1", "Ada", "ada@a.example");
const DAN = { ...person("4", "Dan", "dan@d.example"), role: "Rigger" };

// In the expected lists, a pair is a known record with its changes, `[undefined]` is a new record,
// and a word is the reason why a row was left out. A bare `undefined` is a row without a name,
// which is left out without a reason. Dan's new address passes for a correction because his role
// agrees; with another role he is somebody new. If a later row has his old address, that row
// claims the record first, so the row with the new address is a new person.
it.each([
  ["Name,Email,Role\nada,ADA@a.example,Rigger", [["1", { name: "ada", email: "ADA@a.example", role: "Rigger" }]]],
  ["Name,Email\nAda,ada@b.example", [[undefined]]],
  ["Name,Email\nÄda,ada@a.example", [["1", { name: "Äda" }]]],
  ["Name,Role\nAda,Rigger", [["1", { role: "Rigger" }]]],
  ["Name,Email\nAda,ada@a.example", [["1", {}]]],
  ["Name,Role\nEve  Lee,Rigger", [["5", { role: "Rigger" }]]],
  ["Name,Email,Role\nDan,dan@d.example,", [["4", {}]]],
  ["Name\nBo\nBo", ["unclear", "unclear"]],
  ["Name,Email\nCy,cy@c.example\nCy,cy@c.example", [[undefined], "repeated"]],
  ["Name\nDee\nDee", [[undefined], [undefined]]],
  ["Name,Role\n,Rigger", [undefined]],
  ["Name,Email,Role\nCleo,cleo@c.example,Runner", [["3", { email: "cleo@c.example", role: "Runner" }]]],
  ["Name,Email,Role\nDan,dan@new.example,Rigger", [["4", { email: "dan@new.example" }]]],
  [
    "Name,Email,Role\nDan,dan@new.example,Rigger\nDan,dan@new.example,Rigger",
    [["4", { email: "dan@new.example" }], "repeated"],
  ],
  ["Name,Email,Role\nDan,dan@new.example,Caterer", [[undefined]]],
  ["Name,Email,Role\nDan,dan@new.example,Rigger\nDan,dan@d.example,Rigger", [[undefined], ["4", {}]]],
])("%j means %j for the list", (text, expected) => {
  // A file counts as a copy of the list when twice the records it names reach the longer of the
  // two. With six records that takes three, and no file here names more than two, so the looser
  // matching of a copy stays out of these cases.
  const rows = [ADA, person("2", "Bo"), person("2b", "Bo"), person("3", "Cleo"), DAN, person("5", "Eve Lee")];
  const { steps, leftOut } = planImport(rows, parseCrewCsv(text), "crew");
  const taken = steps.map(({ record, changes }) => (record ? [record.id, changes] : [undefined]));
  // The steps come first and the rows left out after them, whatever their order in the file.
  expect([...taken, ...leftOut.map(({ reason }) => reason)]).toEqual(expected);
});

// Ada is matched by name and email. In the first file that is one record of two, and 1 × 2 reaches
// 2, so it is a copy and Dan's name is enough. Two newcomers make it four rows: 2 is less than 4,
// and Dan, with both address and role changed, becomes a new person.
it("knows whoever gets a new address and a new role in a copy of the list, but not in a list of newcomers", () => {
  const copy = "Name,Email,Role\nAda,ada@a.example,\nDan,dan@new.example,Caterer";
  const recordsOf = (text: string) =>
    planImport([ADA, DAN], parseCrewCsv(text), "crew").steps.map(({ record }) => record?.id);
  expect(recordsOf(copy)).toEqual(["1", "4"]);
  expect(recordsOf(`${copy}\nEve,,\nFay,,`)).toEqual(["1", undefined, undefined, undefined]);
});

it("knows an act by its name alone", () => {
  const file = CSV_READERS["talent-bookings"]!("Name,Set duration (min)\nbo,45\nNightjar,60\nNightjar,30");
  const rows = [{ ...person("1", "Bo"), setDuration: "45 min" }];
  const { steps, leftOut } = planImport(rows, file, "talent_bookings");
  expect(steps).toMatchObject([{ record: rows[0], changes: { name: "bo" } }, { changes: { setDuration: "60 min" } }]);
  expect(leftOut).toEqual([{ line: 4, name: "Nightjar", reason: "repeated" }]);
});

// Rows that agree with a record in name and time claim it before any other row is looked at. A row
// with a new time can then only move a set that no row has claimed.
it("tells the sets of an act apart by their times", () => {
  const set = (id: string, date: string) => ({ ...person(id, "Bo"), date, setTime: "21:00" });
  const [friday, saturday] = [set("1", "2027-01-08"), set("2", "2027-01-09")];
  const plan = (rows: (typeof friday)[], ...days: number[]) => {
    const lines = days.map((day) => `Bo,2027-01-${String(day).padStart(2, "0")},21:00`);
    const file = CSV_READERS["talent-bookings"]!(["Name,Date,Set time", ...lines].join("\n"));
    const { steps, leftOut } = planImport(rows, file, "talent_bookings");
    return [...steps.map(({ record }) => record?.id), ...leftOut.map(({ reason }) => reason)];
  };
  expect(plan([], 8, 9, 9)).toEqual([undefined, undefined, "repeated"]);
  // The row for the 8th claims Friday's set although it comes second, so the 9th is a new set.
  expect(plan([friday], 9, 8)).toEqual([undefined, "1"]);
  expect(plan([friday], 10)).toEqual(["1"]);
  // Friday is claimed by the 8th, which leaves Saturday's set as the one that moved to the 10th.
  // Without that row, as in the next case, either could have moved.
  expect(plan([friday, saturday], 10, 8)).toEqual(["2", "1"]);
  expect(plan([friday, saturday], 10)).toEqual(["unclear"]);
});

// The record's time is read in the same way as the cell before they are compared, both to find the
// set and to see what differs. That is why 11pm and 11:00:00 PM leave no change.
it("knows the sets of an act by their times, however these are written", () => {
  const rows = ["9pm", "11pm"].map((setTime, at) => ({ ...person(String(at), "Bo"), setTime }));
  const file = CSV_READERS["talent-bookings"]!("Name,Set time\nBo,11:00:00 PM\nBo,21:00:00");
  const { steps } = planImport(rows, file, "talent_bookings");
  expect(steps.map(({ record, changes }) => [record?.id, changes])).toEqual([
    ["1", {}],
    ["0", {}],
  ]);
});

/**
 * The years are far apart so that one event stays ahead and the other stays over, whenever the
 * tests run.
 */
const TO_COME = { startDate: "2099-01-09T19:00:00Z", endDate: "2099-01-10T02:00:00Z", timezone: "Europe/London" };
const OVER = { ...TO_COME, startDate: "2021-01-09T19:00:00Z", endDate: "2021-01-10T02:00:00Z" };

// A stay is from an earlier event when all its dates lie more than 92 days before the start, here
// before 2098-10-09. An empty check-out isn't counted, but one in January 2099 makes the whole
// stay current. Once the event is over, nothing is called outdated.
it.each([
  ["2098-07-09", "2098-07-13", TO_COME, true],
  ["2098-07-09", "", TO_COME, true],
  ["2098-07-09", "2099-01-11", TO_COME, false],
  ["2098-12-28", "2099-01-04", TO_COME, false],
  ["2020-07-09", "2020-07-13", OVER, false],
])(
  "a stay from %s to %j at the event of %o is from an earlier one: %s",
  (checkInDate, checkOutDate, event, isOutdated) => {
    const days = `${checkInDate},${checkOutDate}`;
    const file = parseCrewCsv(`Name,Check-in date,Check-out date\nAda,${days}\nEve,${days}`);
    const ada = { ...ADA, checkInDate: "2099-01-08", checkOutDate: "2099-01-10" };
    const { steps } = planImport([ada], file, "crew", event);
    // Of an outdated stay, the known record keeps its own date, as the change is dropped, while a
    // new record gets the empty value of the column.
    expect(steps.map(({ changes }) => changes.checkInDate)).toEqual(
      isOutdated ? [undefined, null] : [checkInDate, checkInDate],
    );
    expect(steps.map(({ outdated }) => outdated.includes("Check-in date"))).toEqual([isOutdated, isOutdated]);
  },
);

// With no date for the set, the due dates in the row are still enough to show that it is old. The
// guest list isn't part of what was agreed for that date, so it is taken over in both cases.
it.each(["2098-01-09", ""])("keeps what is agreed with an act, whose row is from an earlier event on '%s'", (date) => {
  const bo = { ...person("1", "Bo"), date: "2099-01-09", performanceFeeAmount: "900", performanceFeeCurrency: "EUR" };
  const terms = `${date},21:30,GBP,650,325,2097-12-01,2098-01-09,6`;
  const file = CSV_READERS["talent-bookings"]!(
    `Name,Date,Set time,Fee currency,Fee amount,Deposit amount,Deposit due date,Balance due date,Guest list\nBo,${terms}\nIda,${terms}`,
  );
  const [known, added] = planImport([bo], file, "talent_bookings", TO_COME).steps;
  expect(known!.changes).toEqual({ guestList: 6 });
  expect(added!.changes).toMatchObject({ date: "", performanceFeeAmount: 0, depositDueDate: "", guestList: 6 });
});

// A status that claims finished work falls back to "applied" before the event is over, and the
// hours go with it. "Accepted" claims no work and is kept as "confirmed".
it("adds nobody as having worked at an event that is still to come", () => {
  const file = CSV_READERS.volunteers!(
    "Full name,Status,Shifts completed,Hours total\nAda,Completed,3,12\nBo,Accepted,,",
  );
  const entriesAt = (event: typeof TO_COME) =>
    planImport([], file, "volunteers", event).steps.map(({ changes }) => [changes.status, changes.hoursTotal]);
  expect([entriesAt(TO_COME), entriesAt(OVER)]).toEqual([
    [
      ["applied", null],
      ["confirmed", null],
    ],
    [
      ["completed", 12],
      ["confirmed", null],
    ],
  ]);
});

// `withoutStatus` takes the status only from `given`. `entry` still says that Ada has completed
// her shifts, which is how her hours are known to be outdated for an event to come, unless her
// record already says that she has finished.
it.each([
  ["confirmed", TO_COME, {}, ["Shifts completed", "Hours total"]],
  ["completed", TO_COME, { shiftsCompletedCount: 4, hoursTotal: 25.5 }, []],
  ["confirmed", OVER, { shiftsCompletedCount: 4, hoursTotal: 25.5 }, []],
])("what a %s volunteer has worked by the file, at the event of %o, changes %o", (status, event, changes, outdated) => {
  const ada = { id: "1", version: 1, fullName: "Ada", status, shiftsCompletedCount: 0, hoursTotal: null };
  const file = CSV_READERS.volunteers!("Full name,Status,Shifts completed,Hours total\nAda,Completed,4,25.5");
  const { steps } = planImport([ada], withoutStatus(file), "volunteers", event);
  expect(steps.map((step) => [step.changes, step.outdated])).toEqual([[changes, outdated]]);
  // Asked with the status still in the file: it differs only for a confirmed volunteer, and before
  // the event is over it is dropped as outdated.
  const asked = otherStatuses([ada], file, "volunteers", event);
  expect(asked).toEqual(status === "confirmed" && event === OVER ? [ada] : []);
});

// No rate is applied: the figure stays and only its minor units change. 5000 read as yen is 5000
// units, but as pounds it is 500,000 pence. A row that names its currency, or a record without
// one, keeps the amount as it was read.
it.each([
  ["JPY", "GBP", "Cash amount\nA,5000", 500_000],
  ["GBP", "JPY", "Cash amount\nA,500000", 500_000],
  ["GBP", "JPY", "Cash amount,Currency\nA,500000,", 500_000],
  ["JPY", null, "Cash amount\nA,5000", 5000],
  ["JPY", "GBP", "Cash amount,Currency\nA,5000,JPY", 5000],
])("at an event in %s, a sponsor's money in %s is changed by %j to %i", (currency, own, cells, expected) => {
  const sponsor = { id: "1", version: 1, sponsorName: "A", amountCents: 1, amountCurrency: own };
  const file = CSV_READERS.sponsors!(`Sponsor name,${cells}`, "en-GB", { currency });
  expect(planImport([sponsor], file, "sponsors").steps[0]!.changes.amountCents).toBe(expected);
});

// Ada and Bo are both found by name and an unchanged role, but Ada's pass belongs to a volunteer,
// so a new address is refused. Bo's pass belongs to no other record and takes it. Cy's name
// differs only in its capitals, which doesn't count as another name, so the new role goes through.
it("changes nobody's address on their pass where their own record has it", () => {
  const file = CSV_READERS.passes!(
    "Name,Email,Role\nAda,ada@new.example,Steward\nBo,bo@new.example,Steward\nCY,cy@a.example,Runner",
  );
  const pass = (id: string, personName: string, personKind: string | null) => {
    const email = `${personName.toLowerCase()}@a.example`;
    return { id, version: 1, personName, personKind, email, role: "Steward" };
  };
  const { steps, leftOut } = planImport(
    [pass("1", "Ada", "volunteer"), pass("2", "Bo", null), pass("3", "Cy", "crew")],
    file,
    "passes",
  );
  expect(leftOut).toEqual([{ line: 2, name: "Ada", reason: "elsewhere" }]);
  expect(steps).toMatchObject([
    { record: { id: "2" }, changes: { email: "bo@new.example" } },
    { record: { id: "3" }, changes: { role: "Runner" } },
  ]);
});

const lists = { artists, crew, passes, volunteers, accessibilityProvisions, pressAccreditations, sponsors };
it.each(Object.entries(lists))("a download of the %s that is imported again changes nothing", async (_, of) => {
  const { path, of: record } = of as unknown as Collection<WorkspaceRecord & Record<string, unknown>>;
  const list = path.replaceAll("-", "_");
  const mara = signIn();
  const sent = (await mara.get(`event/101/${path}`)).data as { id: number }[];
  const ids = sent.map(({ id }) => id);
  const { body } = await mara.post("event/101/workspace/exports", { list, ids, include_sensitive: true });
  // A write wouldn't end the test by itself, as `settleAll` catches the failure. It would show as
  // a refusal in `leftOut`, which has to be empty.
  const write = () => Promise.reject(new Error("Nothing is written"));
  const rows = sent.map((row) => parse(record, row));
  const file = CSV_READERS[path]!(String(body));
  expect(await importRows({ rows, add: write, change: write }, file, list)).toEqual({
    added: [],
    changed: 0,
    unchanged: ids.length,
    kept: [],
    isCopy: true,
    leftOut: [],
    unread: [],
    // What a pass opens is set by its type, not by a file.
    unknown: list === "passes" ? ["Status", "Pass type", "Group", "Zones", "Days"] : [],
  });
});
