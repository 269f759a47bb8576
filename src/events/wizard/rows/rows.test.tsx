/*
 * Checks how the wizard's rows are validated, held back, merged with stored ones, moved in time
 * and rebuilt from a template. The ticket and addOn helpers start from the forms' defaults, so a
 * case states only what matters to it. The last group builds values from the real templates and
 * feeds them back in as the base, which is what returning to the template's questions amounts to.
 * No translations are loaded, so the expected texts are the ends of keys.
 */
import { describe, expect, it } from "vitest";
import { addOnFormDefaults } from "@/tickets/add-ons/add-on-values";
import { draftTicketFormContext } from "@/tickets/form/ticket-form-context";
import { ticketTypeFormDefaults } from "@/tickets/form/ticket-values";
import { readFirstDescription } from "../interpreter/first-description";
import { findEventTemplate } from "../templates/catalogue";
import { buildWizardValuesFromTemplate, followLength, withoutTemplate } from "../templates/template-values";
import type { WizardForm } from "../wizard-form";
import type { EventWizardValues } from "../wizard-values";
import { questionBeforeCreate, validateTemplateRows, withLivePrerequisites } from "./row-checks";
import {
  figuresOf,
  isSaved,
  mergeRows,
  startingAtOnce,
  withDailyEntry,
  withTimesMoved,
  type AddOnRow,
  type TicketRow,
  type WizardRows,
} from "./rows";

/**
 * Gives the last part of the key and then the values: a key ending in duplicateName with the name
 * vip reads "duplicateName vip". Names that a template translates come out as keys too, such as
 * earlyBird.
 */
const t = (key: string, values = {}) => [key.split(".").at(-1), ...Object.values(values)].join(" ");
const context = draftTicketFormContext({ currencyCode: "GBP" });

/**
 * Price and quantity are filled in by default, so a ticket is complete unless a case blanks
 * something. The request key follows from the name, which lets an add-on refer to a ticket by
 * "key-A".
 */
const ticket = (displayName: string, faceValue = "10", maxInventory = "5", more = {}): TicketRow => ({
  ...ticketTypeFormDefaults(),
  requestKey: `key-${displayName}`,
  displayName,
  faceValue,
  maxInventory,
  ...more,
});
/**
 * A stock of 0 is allowed for an add-on, while a ticket needs at least 1.
 */
const addOn = (name: string, price = "2", stock = "0", more = {}): AddOnRow => ({
  ...addOnFormDefaults(),
  requestKey: name,
  name,
  price,
  stock,
  ...more,
});
const rowsWith = (rows: Partial<WizardRows>): WizardRows => ({ tickets: [], tableTypes: [], addons: [], ...rows });

it("keeps a ticket's rule for each hour, whether it lets in each day or not", () => {
  const row = ticket("Pass", "10", "5", { ticketRules: { ticket_scan_rules: [{ period: "hour", quantity: 2 }] } });
  const periodsOf = ({ ticketRules }: TicketRow) => ticketRules.ticket_scan_rules.map(({ period }) => period);
  // Switching daily entry on adds a rule beside the one for the hour, and switching it off takes
  // only that rule away.
  const daily = withDailyEntry(row, true);
  expect([daily, withDailyEntry(daily, false)].map(periodsOf)).toEqual([["hour", "day"], ["hour"]]);
});

// Each case holds the rows, the messages in order, and whether fundlarkEnabled is on. Names are
// compared without outer spaces or case, so the second and third VIP are both reported, while the
// add-on VIP passes because each kind is compared by itself. A missing name is reported once for
// all kinds and ends the checks of its row, so the quantity "x" goes unmentioned. Ticket C shows
// that blank figures are no error.
it.each<[Partial<WizardRows>, string[], boolean?]>([
  [
    { tickets: [ticket("VIP"), ticket(" vip "), ticket("VIP")], addons: [addOn("VIP")] },
    ["duplicateName vip", "duplicateName VIP"],
  ],
  [{ tickets: [ticket(""), ticket(" ", "x")], addons: [addOn("")] }, ["nameRequired"]],
  [{ tickets: [ticket("a<"), ticket("b`")] }, ["nameInvalidSymbols"]],
  [{ tickets: [ticket("A", "-1"), ticket("B", "1.234"), ticket("C", "", "")] }, ["priceInvalid A", "priceInvalid B"]],
  [
    { tickets: [ticket("A", "1", "0")], addons: [addOn("B"), addOn("C", "1", "-1")] },
    ["quantityAtLeastOne A", "quantityInvalid C"],
  ],
  [
    { tickets: [ticket("A", "0"), ticket("B", "")], tableTypes: [ticket("C", "0")] },
    ["fundlarkEventDepositsRequired A"],
    true,
  ],
  [
    { tickets: [ticket("A", "0"), ticket("B", "0", "1", { flagRefundedUponCheckIn: true })] },
    ["fundlarkEventDepositsRequired B"],
  ],
])("checks rows (%#)", (rows, messages, fundlarkEnabled = false) => {
  // A price of 0 is refused only where the ticket is a deposit: for all tickets when
  // fundlarkEnabled is on, otherwise for those flagged as refunded. Table C at 0 passes, and so
  // does ticket B with no price yet.
  expect(validateTemplateRows(rowsWith(rows), { ...context, fundlarkEnabled }, t)).toEqual(messages);
});

it("sells releases one after another, whichever comes first", () => {
  const template = findEventTemplate("concert")!;
  // A base stands for values that the organiser already has when the strategy is changed.
  const withStrategy = (strategy: string, base?: EventWizardValues) =>
    buildWizardValuesFromTemplate(template, { strategy }, t, { base }).values;
  const waiting = (tickets: TicketRow[]) =>
    startingAtOnce(tickets).map(({ optionSaleDates, flagAlwaysAvailable }) => [optionSaleDates, flagAlwaysAvailable]);
  // Pairs of optionSaleDates and flagAlwaysAvailable, for a ticket on sale from the start and for
  // one that waits its turn.
  const [atOnce, later] = [
    ["4", true],
    ["1", false],
  ];

  const releases = withStrategy("releases");
  expect(waiting(releases.tickets)).toEqual([atOnce, later, later]);
  // With the first release gone, the second moves up and is on sale at once: the place in the list
  // decides, not the name.
  expect(waiting(releases.tickets.slice(1))).toEqual([atOnce, later]);
  // The ticket that waited behind the early bird must not go on waiting once it is the only one.
  // Going back to earlyBird makes it wait again.
  const onePrice = withStrategy("onePrice", withStrategy("earlyBird"));
  expect(waiting(onePrice.tickets)).toEqual([atOnce]);
  expect(waiting(withStrategy("earlyBird", onePrice).tickets)).toEqual([atOnce, later]);
});

// Each case holds the rows, the end of the question's key and the kinds held back. A complete
// add-on holds nothing back but is no ticket. A row with an id counts as sellable even with blank
// figures, so only the table is held in the last case: it has no guests set, unlike the table for
// 6 in the second.
it.each<[Partial<WizardRows>, string | undefined, string[]?]>([
  [{ tickets: [ticket("A")] }, undefined],
  [{ tableTypes: [ticket("A", "10", "10", { minGuests: "6", maxGuests: "6" })] }, undefined],
  [{ addons: [addOn("A")] }, "createWithoutTickets", []],
  [{ tickets: [ticket("A", "")], addons: [addOn("B", "")] }, "publishWithoutSellableRows", ["tickets", "addons"]],
  [{ tickets: [ticket("A", "", "", { id: "1" })], tableTypes: [ticket("B")] }, "publishWithSomeRowsHeld", ["tables"]],
])("asks before creating (%#)", (rows, question, heldKinds) => {
  expect(questionBeforeCreate(rowsWith(rows), context)).toEqual(
    question && { key: `wizard.confirm.${question}`, heldKinds },
  );
});

it("holds back an add-on whose only required ticket will not be created", () => {
  // The add-on carries the request key of the one ticket that it requires as its own name.
  const needing = (key: string) => addOn(key, "2", "1", { ticketTypeNeeded: true, prerequisiteTicketTypeIds: [key] });
  // A is stored, so "key-A" turns into its id "7". B has neither an id nor a price and drops out,
  // which leaves its add-on requiring a ticket with an empty list, and therefore unfinished.
  const tickets = [ticket("A", "1", "1", { id: "7" }), ticket("B", "")];
  const rows = withLivePrerequisites(rowsWith({ tickets, addons: [needing("key-A"), needing("key-B")] }), context);
  expect(rows.addons.map((row) => row.prerequisiteTicketTypeIds)).toEqual([["7"], []]);
  expect(questionBeforeCreate(rows, context)?.heldKinds).toContain("addons");
});

it("shows each row once when the server has some of them", () => {
  const stored = [
    ticket("Theirs", "1", "1", { id: "1" }),
    ticket("A", "12", "1", { id: "2" }),
    ticket("b", "1", "1", { id: "3" }),
  ];
  // A is matched by its id and takes the stored price of 12. B has no id yet and is matched with
  // the stored "b" by name, whatever the case, but keeps the 20 typed here. The row that only the
  // server knows joins at the front.
  const merged = mergeRows([ticket("A", "10", "1", { id: "2" }), ticket("B", "20")], stored);
  expect(merged.map((row) => `${row.displayName} ${row.faceValue}`)).toEqual(["Theirs 1", "A 12", "B 20"]);
});

it("takes a type's own times along to the event's new day, unless they are there", () => {
  const sunday = { checkInStart: "2031-06-01T11:00:00", checkInEnd: "2031-06-01T21:00:00" };
  const rightAlready = { checkInStart: "2031-06-08T11:00:00", checkInEnd: "2031-06-08T21:00:00" };
  // The first row has no times of its own, the second those of 1 June, the third those of 8 June.
  const rows = [{}, sunday, rightAlready].map((times, place) => ticket("", "1", "1", { id: `${place}`, ...times }));
  const event = { startDate: "2031-05-31T12:00:00", endDate: "2031-06-01T23:00:00" };
  // Seven days take 1 June to 8 June. The row that is at 8 June already stays there instead of
  // going on to the 15th.
  const [weekend, moved, kept] = withTimesMoved(rows, 7, event);
  expect([moved, kept]).toMatchObject([rightAlready, rightAlready]);
  // All three have an id, but the moved one no longer counts as saved.
  expect([weekend, moved, kept].map((row) => isSaved(row!))).toEqual([true, false, true]);

  // Sales that end when the event starts, on 31 May at 12:00, follow it to 7 June. Their start on
  // 1 May stays where it was.
  const untilTheShow = { salesStart: "2031-05-01T10:00:00", salesEnd: "2031-05-31T12:00:00" };
  const [sold] = withTimesMoved([ticket("", "1", "1", untilTheShow)], 7, event);
  expect(sold).toMatchObject({ ...untilTheShow, salesEnd: "2031-06-07T12:00:00" });
});

describe("going back to the template", () => {
  const concert = findEventTemplate("concert")!;
  // Passing typed values as the base plays the part of an organiser who answers the questions
  // again.
  const build = (price: string, base?: Parameters<typeof withoutTemplate>[0]) =>
    buildWizardValuesFromTemplate(concert, { price, capacity: "100" }, t, { base }).values;
  const first = build("20");
  const [early, general] = first.tickets;
  // One row is stored, one has a badge that the template didn't give it, and one is the
  // organiser's own.
  const typed = {
    ...first,
    displayName: "Gig",
    tickets: [{ ...early!, id: "1" }, { ...general!, badgeText: "Popular" }, ticket("Own")],
  };

  it("changes the figures and keeps everything else", () => {
    const again = build("30", typed);
    expect(again.displayName).toBe("Gig");
    // At a price of 30 the early ticket comes to 24, a fifth less, and the general one to 30. The
    // organiser's own ticket keeps its 10.
    expect(again.tickets.map((row) => figuresOf(row).price)).toEqual(["24", "30", "10"]);
    expect(again.tickets[1]).toMatchObject({ badgeText: "Popular", requestKey: general!.requestKey });
    // The stored row was built at 20. An answer of 30 changes it, so it no longer counts as saved;
    // answering 20 again leaves it as stored.
    expect([isSaved(again.tickets[0]!), isSaved(build("20", typed).tickets[0]!)]).toEqual([false, true]);
  });

  const lasting = (days: string, base?: EventWizardValues, template = "festival") =>
    buildWizardValuesFromTemplate(findEventTemplate(template)!, { days }, t, { base }).values;

  it("lets in on each day of a longer event, and on one with the ticket of a day or a session", () => {
    // Gives the periods of each ticket's scan rules as one text, blank for a ticket without any.
    const entriesOf = ({ tickets }: EventWizardValues) =>
      tickets.map(({ ticketRules }) => ticketRules.ticket_scan_rules.map(({ period }) => period).join());
    // The second day gives the three passes a daily rule and adds a ticket for a single day, which
    // gets none. Back at one day, both the rules and that ticket are gone.
    const twoDays = lasting("2", lasting("1"));
    expect(entriesOf(twoDays)).toEqual(["day", "day", "day", ""]);
    expect(entriesOf(lasting("1", twoDays))).toEqual(["", "", ""]);
    expect(entriesOf(lasting("2", undefined, "beerFestival"))).toEqual(["", ""]);
    // The base may also come from another template: the concert's rows don't keep the food
    // festival's tickets from getting their daily rules.
    expect(entriesOf(lasting("2", lasting("1", undefined, "concert"), "foodFestival"))).toEqual(["day", "day", ""]);

    const described = readFirstDescription(
      findEventTemplate("festival")!,
      "2 days. Saturday £30, day visitor £25, adult weekend £50, youth weekend £20, under 16s £9, 500 people",
      { t },
    ).state;
    const { edits, answers } = described;
    const { values } = buildWizardValuesFromTemplate(findEventTemplate("festival")!, answers, t, { edits });
    // A name with nothing after it has no daily rule. These tickets come from free text, so the
    // day visitor and Saturday tickets are told from the weekend ones by what they are called.
    // Sorting leaves their order out of the test.
    const named = values.tickets.map(({ displayName }, i) => `${displayName} ${entriesOf(values)[i]}`.trim());
    expect(named.toSorted()).toEqual([
      "Adult weekend day",
      "Day visitor",
      "Saturday",
      "Under 16s day",
      "Youth weekend day",
    ]);
  });

  it("lets in as a ticket's new name says, not as the one did that had its place", () => {
    // The added ticket comes last in the list, which is where isPass looks for it.
    const named = (name: string, base?: EventWizardValues) => {
      const edits = { overrides: {}, additions: [{ kind: "tickets" as const, name }] };
      return buildWizardValuesFromTemplate(findEventTemplate("festival")!, {}, t, { base, edits }).values;
    };
    const isPass = ({ tickets }: EventWizardValues) => tickets.at(-1)?.ticketRules.ticket_scan_rules.length === 1;
    // The pass takes the place that Saturday had in the base. A rule carried over by place would
    // leave it without daily entry.
    const pass = named("Two-day pass", named("Saturday"));
    // The page's language has to be set before the rows are built, as the German names are judged
    // while building.
    document.documentElement.lang = "de-DE";
    const german = ["Samstag", "Tageskarte Samstag", "Wochenendticket", "Kinder"].map((name) => named(name));
    // Put back before the next line, which still builds the Sunday ticket and needs its English
    // name understood.
    document.documentElement.lang = "";
    expect([pass, named("Sunday", pass), ...german].map(isPass)).toEqual([true, false, false, false, true, true]);
  });

  it.each([
    ["06-02T23:00:00", "06-03T23:00:00"],
    ["06-03T18:00:00", "06-03T18:00:00"],
  ])("gives two days from 1 June until %s a third, unless it is there", (endDate, expected) => {
    // An end on 2 June at 23:00 moves one day on and keeps its hour. An end on 3 June at 18:00
    // already makes three days, so it stays.
    const typed = { ...lasting("2"), startDate: "2031-06-01T12:00:00", endDate: `2031-${endDate}` };
    expect(lasting("3", typed).endDate).toBe(`2031-${expected}`);
  });

  it.each([
    ["as its template set them", "06-01T12:00:00", "06-01T22:00:00", "06-02T04:00:00"],
    ["of the organiser's own", "06-01T14:00:00", "06-01T14:00:00", "06-01T23:00:00"],
  ])("moves hours %s to those of another template or not", (_, start, startDate, endDate) => {
    // The festival's own start is 12:00, so a base that still has it takes the club night's 22:00
    // to 04:00 of the next day. A start at 14:00 is the organiser's choice, and then the end stays
    // as well.
    const typed = { ...lasting("1"), startDate: `2031-${start}`, endDate: "2031-06-01T23:00:00" };
    const { values } = buildWizardValuesFromTemplate(findEventTemplate("clubNight")!, {}, t, { base: typed });
    expect(values).toMatchObject({ startDate: `2031-${startDate}`, endDate: `2031-${endDate}` });
  });

  it("sells single days only while the dates are several", () => {
    const festival = findEventTemplate("festival")!;
    const answers = { capacity: "3000", days: "2" };
    const { values } = buildWizardValuesFromTemplate(festival, answers, t);
    const start = { message: "", choice: { templateId: "festival", answers } };
    // Takes the end as a day and an hour, such as "01T23", and lets followLength adapt the tickets
    // and answers to the new dates.
    const until = (form: WizardForm, end: string) => {
      const dates = { startDate: "2031-06-01T16:00:00", endDate: `2031-06-${end}:00:00` };
      return { ...form, ...dates, ...followLength({ ...form, ...dates }, t, festival) };
    };
    const quantities = ({ tickets }: WizardForm) => tickets.map(({ maxInventory }) => maxInventory);
    const oneDay = until({ ...values, start, slugSeed: "", eventId: "" }, "01T23");
    // One day shares the 3000 places as 750 + 1500 + 750. With a second day, 500 go to the
    // single-day ticket and the others shrink to 625 + 1250 + 625, which makes 3000 again.
    expect(quantities(oneDay)).toEqual(["750", "1500", "750"]);
    expect(oneDay.start.choice.answers).toEqual({ ...answers, days: "1" });
    expect(quantities(until(oneDay, "02T23"))).toEqual(["625", "1250", "625", "500"]);
    // From 1 June at 16:00 to 3 June at 14:00 is less than 48 hours, but it touches three dates
    // and counts as three days.
    expect(until(oneDay, "03T14").start.choice.answers).toEqual({ ...answers, days: "3" });
  });

  it("leaves saved rows and the organiser's own when the template is dropped", () => {
    // The general ticket goes although it was given a badge: it was neither stored nor the
    // organiser's own.
    expect(withoutTemplate(typed).tickets.map((row) => row.displayName)).toEqual(["earlyBird", "Own"]);
  });
});
