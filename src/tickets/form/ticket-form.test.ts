/*
 * Checks the ticket form's plain functions without rendering anything: amounts, the event's
 * context, the way from a stored type to form values and back to a payload, validation, deposit
 * deadlines and time slots. Most cases start from one valid ticket and lay a few changes over it,
 * so an expected error comes from those changes alone. The context, the base values and the
 * translator below are shared and never altered. Many expectations are sums over their dates and
 * figures, so a change to one of these moves results further down.
 */
import { describe, expect, test } from "vitest";
import { toTicketType, type TicketKind } from "../ticket-type";
import { isNameTaken } from "./checks";
import { depositTermsHash, refundDepositTimingOptions } from "./deposit";
import { amountText, readAmount } from "./figures";
import { buildTicketFormContext, draftTicketFormContext, type TicketFormContext } from "./ticket-form-context";
import { ticketTypeToPayload } from "./ticket-payload";
import { validateTicketTypeValues } from "./ticket-validation";
import { asUnsavedTicketType, toTicketTypeFormValues, type TicketTypeFormValues } from "./ticket-values";
import { buildTimeSlots, latestHours, planTimeSlots, MAX_TIME_SLOTS } from "./time-slots";

type Changes = Partial<TicketTypeFormValues>;

/**
 * Keeps what follows the last point or colon, so "events:tickets.refundDepositHoursAfterStart"
 * becomes "refundDepositHoursAfterStart". Expected messages can thus be bare key endings.
 */
const t = (key: string) => key.replace(/.*[.:]/, "");
/**
 * The event lasts 150 minutes; the deposit cases below count on exactly that.
 */
const [START, END] = ["2030-05-04 19:00:00", "2030-05-04 21:30:00"];
const context = draftTicketFormContext({ currencyCode: "GBP", eventStartDate: START, eventEndDate: END });
/**
 * The changes are laid over finished form values, so they must be written as the form holds them:
 * figures as texts, in major units. Cases that don't say otherwise have a price of 10 and an
 * inventory of 50.
 */
const valuesWith = (changes: Changes): TicketTypeFormValues => ({
  ...toTicketTypeFormValues({ displayName: "Standard", faceValue: "10", maxInventory: "50" }, context),
  ...changes,
});
const errorsOf = (changes: Changes, kind: TicketKind = "ticket", event: Partial<TicketFormContext> = {}) =>
  validateTicketTypeValues(valuesWith(changes), { ...context, ...event }, kind, t);

// The currency decides the decimals: three for KWD, two for GBP, none for JPY. "100" and "1500"
// make sure that zeros are dropped only behind a point, since both ways strip trailing zeros.
test.each([
  ["19.99", "GBP", 1999],
  ["1.005", "KWD", 1005],
  ["1500", "JPY", 1500],
  ["0", "GBP", 0],
  ["100", "GBP", 10_000],
  ["0.07", "EUR", 7],
])("%s %s is %i minor units, there and back", (text, currency, minor) => {
  expect(readAmount(text, currency)).toBe(minor);
  expect(amountText(minor, currency)).toBe(text);
});

test("the context follows the event, and trusts only a true for card payments", () => {
  // Parsed from text because the types would forbid these values. The text "true" is not the
  // boolean, a list stands for no additional currencies, and an unknown inventory mode falls back
  // to "maximum".
  const event = JSON.parse('{"inventoryMode":"other","flagFundlarkPaymentsReady":"true","additionalCurrencies":[{}]}');
  expect(buildTicketFormContext(event)).toMatchObject({
    inventoryMode: "maximum",
    allowPriceEditing: true,
    fundlarkPaymentsReady: false,
    additionalCurrencies: [],
  });
  // An absent flag counts as true, but a stored false must survive the default.
  expect(buildTicketFormContext({ allowPriceEditing: false }).allowPriceEditing).toBe(false);
});

describe("saving", () => {
  test("a stored type comes out of the form as it went in", () => {
    // Amounts are in minor units here, as stored. Each optional part has its switch or figures
    // set, because a part that is switched off would be saved empty and could not come back.
    const attributes = {
      displayName: "Balcony",
      faceValue: 12_345,
      currencies: [{ currency: "JPY", faceValue: 6000 }],
      maxInventory: 80,
      maxQuantity: 4,
      maxQuantityPerAccount: 8,
      ticketScanRules: [{ period: "hour", quantity: 2 }],
      flagHidden: true,
      hidingOption: "on_date",
      hidingOptionDate: START,
      ticketHolds: [{ id: "7", description: "Press", quantity: 5 }],
      checkInStart: START,
      checkInEnd: END,
      externalRedirect: "https://example.com",
      venueName: "Annex",
      city: "Bath",
      flagAlwaysAvailable: false,
      salesStart: START,
      salesEnd: END,
      flagSlidingScale: true,
      minPrice: 1001,
      priceRanges: [{ from: 1001, to: 20_000 }],
    };
    // The currency is added only on the way in, so the payload isn't compared for it. With three
    // decimals, 12345 becomes "12.345".
    const values = toTicketTypeFormValues(toTicketType({ id: 1, attributes: { ...attributes, currency: "KWD" } }));
    expect(values).toMatchObject({ faceValue: "12.345", optionSaleDates: "2", initialMaxInventory: "80" });
    expect(ticketTypeToPayload(values)).toMatchObject(attributes);
    // A copy that is still to be saved must not carry the id of the original's hold; its
    // description and quantity stay.
    expect(ticketTypeToPayload(asUnsavedTicketType(values, "KWD")).ticketHolds).toEqual([
      { description: "Press", quantity: 5 },
    ]);
  });

  test("what is switched off is saved empty", () => {
    // Each figure is typed while its switch is off. The payload must still name these fields with
    // null, or an empty list for holds, so that stored values are cleared.
    const typed = { maxQuantity: "4", externalRedirect: "https://example.com", minPrice: "3", salesStart: START };
    expect(ticketTypeToPayload(valuesWith(typed))).toMatchObject({
      maxQuantity: null,
      externalRedirect: null,
      minPrice: null,
      salesStart: null,
      ticketHolds: [],
    });
  });

  test("in stock mode a ticket type or a slot saves its stock, and a table its maximum and never slots", () => {
    const slot = { flagTicketHasTimeSlots: true, slotGroupName: "Tour" };
    // A plain ticket and a slot that is already stored, which its id tells. The base values also
    // hold a maximum of 50, so the undefined shows that it is left out on purpose.
    for (const changes of [{}, { ...slot, id: "1" }]) {
      const ticket = ticketTypeToPayload(valuesWith({ stock: "7", ...changes }), { inventoryMode: "stock" });
      expect([ticket.stock, ticket.maxInventory]).toEqual([7, undefined]);
    }
    // Without an id the same switch creates new slots. Then the type itself sends no maximum,
    // while its slots take the form's 50.
    const timeSlots = buildTimeSlots(planTimeSlots(START, END), ["2030-05-04"]);
    const values = valuesWith({ stock: "7", flagTicketHasTimeSlots: true, timeSlots });
    const newSlots = ticketTypeToPayload(values, { inventoryMode: "stock" });
    expect([newSlots.maxInventory, newSlots.timeSlots?.[0]?.maxInventory]).toEqual([undefined, 50]);
    // The very same values saved as a table: its stock and slots are ignored although both are
    // filled in.
    const table = ticketTypeToPayload(values, { kind: "table", inventoryMode: "stock" });
    expect([table.stock, table.maxInventory, table.timeSlots]).toEqual([undefined, 50, undefined]);
  });
});

describe("checks", () => {
  // One hold per quantity, in order, so the index in an error's path is the place of the argument.
  const holds = (...quantities: string[]): Changes => ({
    holdTicketsEnabled: true,
    ticketHolds: quantities.map((quantity) => ({ description: "Crew", quantity })),
  });
  const nft = { flagNftOwnershipRequired: true };

  // Each row gives changes and the complete set of errors. Holds of 30 and 20 fill the inventory
  // of 50 and pass; 30 and 21 make 51, and the error falls on the second hold, which goes over.
  // "1.005" has a decimal too many for GBP, and "12.5" has one where JPY allows none. An account
  // limit of 1 can't be met when tickets sell in twos. An end of sales may stand alone, whereas an
  // end of check-in needs its start.
  test.each<[Changes, Record<string, string>]>([
    [{ faceValue: "0" }, {}],
    [{ displayName: " " }, { displayName: "required" }],
    [{ displayName: 'The "Pit"' }, { displayName: "nameInvalidSymbols" }],
    [{ faceValue: "-1" }, { faceValue: "nonNegative" }],
    [{ faceValue: "1.005" }, { faceValue: "amount" }],
    [{ faceValue: "12.5", selectedCurrency: "JPY" }, { faceValue: "wholeNumber" }],
    [{ maxInventory: "0" }, { maxInventory: "atLeastOne" }],
    [{ currencies: [{ currency: "EUR", faceValue: "" }] }, { "currencies.0.faceValue": "priceRequiredPerCurrency" }],
    [holds("30", "20"), {}],
    [holds("30", "21"), { "ticketHolds.1.quantity": "holdsExceedInventory" }],
    [holds(""), { "ticketHolds.0.quantity": "quantityAtLeastOne" }],
    [{ displayMaxQuantityPerAccount: true }, { maxQuantityPerAccount: "required" }],
    [
      { displayMaxQuantityPerAccount: true, maxQuantityPerAccount: "1", quantityIncrement: "2" },
      { maxQuantityPerAccount: "maxBelowMultiple" },
    ],
    [{ displaySaleDates: true, salesEnd: END }, {}],
    [{ displaySaleDates: true }, { salesStart: "required" }],
    [{ displaySaleDates: true, salesStart: END, salesEnd: START }, { salesEnd: "salesEndAfterStart" }],
    [{ flagDifferentTime: true, checkInEnd: END }, { checkInStart: "required" }],
    [{ flagHidden: true, hidingOption: "user_location" }, { hideUnhideLocation: "selectAtLeastOneCountry" }],
    [nft, { "nftContracts.ethereum": "nftAddressRequired" }],
    [
      { ...nft, nftContracts: { ethereum: [], polygon: ["a"] }, nftLists: { "solana-mainnet": ["b"] } },
      { "nftLists.solana-mainnet": "nftCombinationInvalid" },
    ],
    [
      { flagDifferentTicketingPlatform: true, externalRedirect: "javascript:alert(1)" },
      { externalRedirect: "invalidWebAddress" },
    ],
    [{ flagSlidingScale: true, minPrice: "10.01" }, { minPrice: "minPriceAbovePrice" }],
    [{ flagTicketHasTimeSlots: true, slotGroupName: "Tour" }, { timeSlots: "timeSlotsRequired" }],
  ])("%j gives %j", (changes, errors) => {
    // Compared as a whole, so a further error that the changes bring about fails the case too.
    expect(errorsOf(changes)).toEqual(errors);
  });

  test("where prices are fixed, a stored type can be changed without one in the event's new currency", () => {
    // The EUR entry lacks both prices. The guest price and the number of guests are there for the
    // table, which could otherwise miss more than a face value.
    const unpriced = { currencies: [{ currency: "EUR", faceValue: "" }], guestPrice: "5", maxGuests: "4" };
    const problems = (kind: TicketKind, id?: string) =>
      Object.keys(errorsOf({ ...unpriced, id }, kind, { allowPriceEditing: false }));
    // Only the row without an id must be priced: fixed prices apply to stored types, and a new one
    // has none to keep.
    expect([problems("ticket", "1"), problems("table", "1"), problems("ticket")]).toEqual([
      [],
      [],
      ["currencies.0.faceValue"],
    ]);
  });

  test("a table's guests and deposit", () => {
    // Both errors come back from one call; the first doesn't hide the second.
    expect(errorsOf({ minGuests: "10", maxGuests: "9", depositPercent: "101" }, "table")).toEqual({
      minGuests: "minGuestsMax",
      depositPercent: "atMostHundred",
    });
  });

  test("a deposit needs an amount, a deadline inside the event, and a confirmation of these very terms", () => {
    // 150 minutes after the start is the very end of the event, the last deadline that is allowed.
    const terms: Changes = {
      flagRefundedUponCheckIn: true,
      flagRefundedUponCheckInDeadlineMode: "after_start",
      flagRefundedUponCheckInDeadlineOffsetMinutes: "150",
    };
    // The hash doesn't cover the confirmation itself, so it can be taken from values that lack it.
    const confirmed = {
      ...terms,
      fundlarkConfirmed: true,
      fundlarkConfigurationHash: depositTermsHash(valuesWith(terms)),
    };
    expect(errorsOf(confirmed)).toEqual({});
    // The box is still ticked, but the hash was made for a price of 10, which it holds as 1000
    // minor units; 11 gives 1100 and no longer matches.
    expect(errorsOf({ ...confirmed, faceValue: "11" })).toEqual({ fundlarkConfirmed: "fundlarkConfirmationRequired" });
    // One minute past the end. Matched loosely, because the new offset also changes the hash and
    // so may bring the confirmation error along.
    expect(errorsOf({ ...confirmed, flagRefundedUponCheckInDeadlineOffsetMinutes: "151" })).toMatchObject({
      flagRefundedUponCheckInDeadlineOffsetMinutes: "fundlarkDeadlineOutsideEvent",
    });
    // A price of 0 is fine for an ordinary ticket. Here the event's flag alone makes the ticket a
    // deposit, though its own switch is off.
    expect(errorsOf({ faceValue: "0" }, "ticket", { fundlarkEnabled: true })).toEqual({
      faceValue: "fundlarkDepositRequired",
    });
  });

  // Names are compared without regard to case and outer spaces. A row must not clash with itself:
  // a stored one is known by its id, where "1" and 1 are the same, and an unsaved one by the name
  // it had when its form was opened. Renaming "Early" to "Late" therefore clashes with another
  // "Late", and a stored "Early" is never taken for the unsaved row itself.
  test.each([
    [{ id: "1", name: "VIP" }, [{ id: "2", name: " vip " }], "", true],
    [{ id: "1", name: "VIP" }, [{ id: 1, name: "VIP" }], "VIP", false],
    [{ name: "Early" }, [{ name: "Early" }], "early", false],
    [{ name: "Late" }, [{ name: "Early" }, { name: "Late" }], "Early", true],
    [{ name: "Early" }, [{ id: "2", name: "Early" }], "Early", true],
  ])("the name of %j among %j, first called '%s', is taken: %s", (row, rows, initialName, isTaken) => {
    expect(isNameTaken(row, rows, initialName)).toBe(isTaken);
  });
});

test("deadlines are offered within the event's length, with the current one after the presets", () => {
  // Of the presets only 60 and 120 fit into 150 minutes. The current 90 is appended, not sorted
  // in, and the empty entry stands for minutes of one's own. Both sides offer the same list.
  const values = refundDepositTimingOptions(150, "after_start", 90, t).map(({ value }) => value);
  expect(values).toEqual(["after_start", "before_end"].flatMap((side) => [60, 120, 90, ""].map((m) => `${side}:${m}`)));
  expect(refundDepositTimingOptions(0, "none", null, t)).toEqual([]);
});

describe("time slots", () => {
  // Two and a half hours hold two slots of an hour; the half hour left over makes none.
  const hourly = {
    flagContinues: false,
    startTime: "10:00",
    endTime: "12:30",
    durationHours: "1",
    durationMinutes: "",
  };
  // Later day first on purpose: the slots must come out in order of time all the same. In much of
  // Europe the clocks go forward early on 31 March 2030.
  const days = ["2030-03-31", "2030-03-30"];

  test.each([
    ["each day, without the remainder", hourly, ["30 10:00", "30 11:00", "31 10:00", "31 11:00"]],
    [
      "across midnight, whatever the clocks do that night",
      { ...hourly, flagContinues: true, startTime: "22:00", endTime: "04:00", durationHours: "2" },
      ["30 22:00", "31 00:00", "31 02:00"],
    ],
    [
      "each night, until the next morning",
      { ...hourly, startTime: "22:00", endTime: "02:00", durationHours: "2" },
      ["30 22:00", "31 00:00", "31 22:00", "01 00:00"],
    ],
    ["of an hour and a half", { ...hourly, durationHours: "1.5" }, ["30 10:00", "31 10:00"]],
    ["none without a length", { ...hourly, durationHours: "0" }, []],
    ["none without a time", { ...hourly, endTime: "" }, []],
  ])("%s", (_, settings, starts) => {
    // Keeps the day of the month and the time, as in "30 10:00".
    expect(buildTimeSlots(settings, days).map((slot) => slot.checkInStart.slice(8, 16))).toEqual(starts);
  });

  // Slots last an hour by default. From 18:00 to 15:00 the next day is 21 hours, once for each of
  // two evenings; without a break, the whole event is 45 hours. In the last case a start at 18:00
  // on the 31st would come after the end, and the whole run is expected again.
  test.each([
    ["begin on their evenings", {}, "2030-03-30", 2 * 21],
    ["run without a break until the event ends", { flagContinues: true }, "2030-03-31", 45],
    ["never begin after it", { flagContinues: true, lastDay: "2030-03-30" }, "2030-03-31", 45],
  ])("those of two nights %s", (_, chosen, last, count) => {
    const plan = planTimeSlots("2030-03-29 18:00:00", "2030-03-31 15:00:00", chosen);
    expect(plan.days.at(-1)).toBe(last);
    expect(buildTimeSlots(plan, plan.days)).toHaveLength(count);
  });

  // February to April 2030 has 89 days, each with 8 slots of an hour. Quarter hours make 32 a day,
  // so the plan stops after 31 days with 992; a 32nd day would bring 1024.
  test.each([
    ["all its days", {}, "2030-04-30", 89 * 8],
    ["as many as one save may create", { durationHours: "0", durationMinutes: "15" }, "2030-03-03", 31 * 32],
    ["the days that were chosen", { days: ["2030-03-12"], durationHours: "2" }, "2030-03-12", 4],
  ])("those of a long exhibition cover %s", (_, chosen, last, count) => {
    const plan = planTimeSlots("2030-02-01 10:00:00", "2030-04-30 18:00:00", chosen);
    expect(plan.days.at(-1)).toBe(last);
    expect(buildTimeSlots(plan, plan.days)).toHaveLength(count);
  });

  // Two Sundays, each with a break from 12:00 to 14:00.
  const sundays = ["2030-02-03", "2030-02-10"].flatMap((day) => [
    { start: `${day} 10:00:00`, end: `${day} 12:00:00` },
    { start: `${day} 14:00:00`, end: `${day} 16:00:00` },
  ]);

  // The group's own times leave the break free, but hours that are chosen win over them, even when
  // they lie right in it.
  test.each([
    ["keeps to its breaks", {}, ["10:00", "11:00", "14:00", "15:00"]],
    ["comes at the hours that were chosen", { startTime: "12:00", endTime: "14:00" }, ["12:00", "13:00"]],
  ])("a new kind of ticket in a group %s", (_, hours, starts) => {
    const plan = planTimeSlots("2030-02-01 10:00:00", "2030-02-28 16:00:00", { groupTimes: sundays, ...hours });
    expect(buildTimeSlots(plan, ["2030-02-03"]).map((slot) => slot.checkInStart.slice(11, 16))).toEqual(starts);
  });

  // The last day is the one the group already reaches, so the plan goes on with the day after it.
  // When that was the event's last day, nothing is left and the plan starts over. Where other
  // tickets of the group have times, only their days count: after 3 February comes the 10th.
  test.each([
    ["those that are left", { lastDay: "2030-06-05" }, "2030-06-06"],
    ["all, where it has had the last one", { lastDay: "2031-01-31" }, "2030-02-01"],
    ["those of its other tickets", { groupTimes: sundays }, "2030-02-03"],
    ["the next of them", { groupTimes: sundays, lastDay: "2030-02-03" }, "2030-02-10"],
  ])("a group that is continued gets new days: %s", (_, chosen, first) =>
    expect(planTimeSlots("2030-02-01 10:00:00", "2031-01-31 18:00:00", chosen).days[0]).toBe(first),
  );

  // The hours are read back from the slots alone, so these spans are whole multiples of the
  // length: 14:00 to 17:00 is four times 45 minutes. The night must come back as one span,
  // although its second slot begins on the next date.
  test.each([
    ["of its last day", { startTime: "14:00", endTime: "17:00", durationHours: "0", durationMinutes: "45" }],
    ["of its last night", { startTime: "22:00", endTime: "02:00", durationHours: "2", durationMinutes: "0" }],
  ])("a group that is continued keeps the hours %s", (_, hours) => {
    const slots = buildTimeSlots({ ...hourly, ...hours }, days);
    expect(
      latestHours(slots.map(({ checkInStart, checkInEnd }) => ({ start: checkInStart, end: checkInEnd }))),
    ).toEqual(hours);
  });

  test("too many are refused", () => {
    // From 10:00 to 12:30 the next day would be 1590 slots of a minute. Building stops one past
    // the limit, which is enough for the validation to notice.
    const timeSlots = buildTimeSlots({ ...hourly, flagContinues: true, durationHours: "", durationMinutes: "1" }, days);
    expect(timeSlots).toHaveLength(MAX_TIME_SLOTS + 1);
    expect(errorsOf({ flagTicketHasTimeSlots: true, slotGroupName: "Tour", timeSlots })).toEqual({
      timeSlots: "tooManyTimeSlots",
    });
  });
});
