/*
 * Tests the form's validation, its save, the questions asked before saving and the merging of two
 * people's edits, all on plain values without a server or a rendered form. Apart from the bank
 * account at the end, the cases start from one stored event: saved is that event as form values,
 * and edited lays a change over a copy of it. The tests leave these shared values unchanged and so
 * need no order.
 */
import { describe, expect, test } from "vitest";
import type { Event } from "@/kernel/events/event";
import { toEventCurrency } from "../form/event-currency";
import { validateDetails, type DetailsContext } from "./details-validation";
import { toDetailsSave, toDetailsValues, type DetailsValues } from "./details-values";
import { changedNames, followMove, mergeEdits } from "./edits";
import { saveQuestions } from "./save-questions";
import { UNDIVIDED } from "./useDetailsForm";

/**
 * An in-person event, as isOnlineEvent is absent. What it lacks matters too: minimumAge,
 * buttonColour and nftLists are mere fallbacks in the form, and a test below expects them to stay
 * out of a save.
 */
const event: Event = {
  id: "7",
  version: 3,
  status: "published",
  owner: { id: "10", displayName: "Lantern Hall" },
  displayName: "Gala",
  shortName: "Gala",
  slug: "gala",
  startDate: "2030-03-05 19:00:00",
  endDate: "2030-03-05 23:00:00",
  salesEndDate: "2030-03-05 23:00:00",
  timezone: "Europe/London",
  currency: toEventCurrency("GBP"),
  venue: { displayName: "The Hall", city: "Bristol", country: "United Kingdom" },
  descriptions: { en: "Hello", id: "Halo" },
  eventType: { concert: true, festival: false },
};
const saved = toDetailsValues(event);
/**
 * The copy is shallow, so a case replaces a list or record whole instead of changing it.
 */
const edited = (change: Partial<DetailsValues>) => ({ ...saved, ...change });
/**
 * 0x and 40 hex digits, the shape of an address on Ethereum or Polygon.
 */
const evm = `0x${"a".repeat(40)}`;

// The empty first row shows that the event itself has no errors, so those below come from their
// row's change or context. Sales that end at midnight are an hour late for an event that ends at
// 23:00, unless its day is unknown.
test.each<[Partial<DetailsValues>, Record<string, string>, DetailsContext?]>([
  [{}, {}],
  [{ salesEndDate: "2030-03-06T00:00:00" }, { salesEndDate: "validation.salesEndBeforeEventEnd" }],
  [{ salesEndDate: "2030-03-06T00:00:00" }, {}, { isDayUnknown: true }],
  [{ checkInStart: "2030-03-05T18:00:00" }, { checkInEnd: "validation.fieldRequired" }],
  [
    { checkInStart: "2030-03-05T19:30:00", checkInEnd: "2030-03-05T23:30:00" },
    { checkInStart: "validation.doorsOpenBeforeStart", checkInEnd: "validation.doorsCloseBeforeEnd" },
  ],
  [
    { venueName: " ", eventType: {} },
    { venueName: "common:required", eventType: "validation.eventTypeRequired" },
  ],
  [{ venueName: "", eventType: {}, startDate: "" }, {}, { asDraft: true }],
  [{ venueName: "", flagDonation: true }, { donationType: "validation.donationTypeRequired" }, { isOnline: true }],
  [{}, { oneOfTags: "validation.oneEventTagRequired" }, { isVlDomain: true }],
  [{ facebookEvent: "https://facebook.com.evil.example/e" }, { facebookEvent: "validation.invalidFacebookUrl" }],
  [{ externalUrl: "javascript:alert(1)" }, { externalUrl: "validation.invalidUrl" }],
  [{ buttonColour: "#12" }, { buttonColour: "validation.buttonColourInvalid" }],
  [{ flagNftOwnershipRequired: true }, { ethereum: "validation.nftAddressRequired" }],
  [
    { flagNftOwnershipRequired: true, polygon: [evm], mainnet: ["1".repeat(32)] },
    { mainnet: "validation.nftChainCombinationInvalid" },
  ],
  [
    { flagPaymentDetails: true, countryPayout: "United Kingdom", accountName: "A", sortCode: "12-34-5" },
    { sortCode: "validation.sortCodeFormat", accountNumber: "validation.fieldRequired" },
  ],
  [
    {
      flagPaymentDetails: true,
      countryPayout: "United Kingdom",
      accountName: "A",
      sortCode: "12-34-56",
      accountNumber: "5577991",
    },
    { accountNumber: "validation.mistypedNumber" },
  ],
  [
    {
      flagPaymentDetails: true,
      countryPayout: "France",
      accountName: "A",
      accountNumber: "FR14 2004 1010 0505 0001 3M02 660",
      swiftCode: "PSSTFRPP",
    },
    { accountNumber: "validation.mistypedIban" },
  ],
])("the details %o have the errors %o", (change, errors, context = {}) => {
  // One error too many fails as well. Without a translator the messages come out as their keys,
  // and without `saved` in the context the payout rules run in each row.
  expect(validateDetails(edited(change), context)).toEqual(errors);
});

describe("a save", () => {
  test("carries the version it saw, the venue as one record, and no cleared description", () => {
    // Neither id nor fr survives: the first is missing from the edited record, the second is
    // empty.
    const { attributes } = toDetailsSave(edited({ descriptions: { en: "Hello", fr: "" } }), event);
    expect(attributes).toMatchObject({ version: 3, startDate: event.startDate, venue: event.venue });
    expect(attributes?.descriptions).toEqual({ en: "Hello" });
    expect(attributes).not.toHaveProperty("venueName");
  });

  test("leaves out what the server didn't send and nobody has changed", () => {
    const { attributes } = toDetailsSave(edited({ displayName: "Gala night", tags: ["late"] }), event);
    expect(attributes).toMatchObject({ displayName: "Gala night", tags: ["late"], eventType: { concert: true } });
    // The form holds "0", an empty text and an empty list for these, none of them stored or
    // edited.
    for (const name of ["minimumAge", "buttonColour", "nftLists"]) expect(attributes).not.toHaveProperty(name);
  });

  // The pair is what the save should have for the image and its SVG: an empty text clears it,
  // undefined means that it isn't sent.
  test.each([
    ["goes when it is turned off", { useImageInsteadOfTitle: false }, ["", ""]],
    ["stays when something else changes", { displayName: "Gala night" }, [undefined, undefined]],
  ])("a logo that is kept as SVG %s", (_, change, [image, svg]) => {
    const withLogo = { ...event, titleReplacementImageSvg: "/logo.svg" };
    const { attributes } = toDetailsSave({ ...toDetailsValues(withLogo), ...change }, withLogo);
    expect(attributes?.titleReplacementImage).toBe(image);
    expect(attributes?.titleReplacementImageSvg).toBe(svg);
  });

  test("leaves alone what a newer server says in words that the form doesn't know", () => {
    // Number("18+") is NaN, and "holo" isn't zoom and so would go out without its meetingUrl.
    // Sending either attribute back would lose what the server has stored.
    const newer: Event = { ...event, minimumAge: "18+", hostingDetails: { provider: "holo", meetingUrl: "https://x" } };
    // minimumAge belongs to the in-person attributes and hostingDetails to the online ones, so
    // each kind of event puts one of them to the test.
    for (const isOnlineEvent of [false, true]) {
      const { attributes } = toDetailsSave({ ...toDetailsValues(newer), city: "Bath" }, { ...newer, isOnlineEvent });
      expect(attributes).toMatchObject({ displayName: "Gala", venue: { displayName: "The Hall", city: "Bath" } });
      for (const name of ["minimumAge", "hostingDetails"]) expect(attributes).not.toHaveProperty(name);
      // Left out, the location may still be hidden.
      expect(attributes?.venue).not.toHaveProperty("flagHidden");
    }
  });

  test("names another brand among its attributes", () => {
    // The event has its owner as an object; the form and the save have the id alone.
    expect(toDetailsSave(edited({ owner: "11" }), event).attributes?.owner).toBe("11");
  });

  test.each<[Record<string, string>, string]>([
    [{ accountName: "A", accountNumber: "1", bsb: "123456" }, "Australia"],
    [{ accountName: "A", accountNumber: "1" }, "United Kingdom"],
  ])("leaves the stored payout details %o alone until they are edited", (bankingDetails, countryPayout) => {
    const paidOut = { ...event, bankingDetails };
    const values = toDetailsValues(paidOut);
    // With the same values as `saved` the payout isn't edited, so its rules are skipped. The
    // second account has no sort code and still passes.
    expect(validateDetails(values, { saved: values })).toEqual({});
    expect(toDetailsSave(values, paidOut).attributes).not.toHaveProperty("accountName");
    // One changed number sends the whole account, name and country included.
    const { attributes } = toDetailsSave({ ...values, accountNumber: "2" }, paidOut);
    expect(attributes).toMatchObject({ flagPaymentDetails: true, countryPayout, accountName: "A", accountNumber: "2" });
  });

  test("keeps a payout account under its bank's country, wherever the event is", () => {
    const account = { accountName: "A", accountNumber: "1", routingNumber: "021 000 021", accountType: "checking" };
    // country is the venue's and countryPayout the bank's; countryCode has to follow the second.
    const values = edited({ ...account, flagPaymentDetails: true, countryPayout: "United States", country: "France" });
    const { attributes } = toDetailsSave(values, event);
    expect(attributes).toMatchObject({ countryCode: "US", countryPayout: "United States", routingNumber: "021000021" });
  });

  test("of an online event names no country", () => {
    // The stored venue does have a country, which would go along like its city if attributesOf
    // didn't take it out.
    expect(toDetailsSave(saved, { ...event, isOnlineEvent: true }).attributes?.venue).not.toHaveProperty("country");
  });

  test("on the partner domain keeps the listing values that the form doesn't show", () => {
    const listed = {
      ...event,
      vlEventMetadataObj: { eventGrade: 250, accessSubGroup: "members", flagPrivate: true },
    };
    // Without isVlDomain the save would have no metadata at all.
    const { attributes } = toDetailsSave(edited({ eventGenres: { Jazz: true } }), listed, { isVlDomain: true });
    // The three stored values have no field in the form, so they must come from the event. A
    // category with nothing chosen goes as null.
    expect(attributes?.metadata).toMatchObject({
      ...listed.vlEventMetadataObj,
      isAccessFeatured: true,
      eventGenres: { Jazz: true },
      eventCategory: null,
      sendToVL: true,
    });
  });

  // A hidden location without a date asks about its disclosure, and with a date in 2030 about
  // nothing. With one in 2020, long past, the question about the changed venue is back.
  test.each<[Partial<DetailsValues>, boolean, string[]]>([
    [{ city: "Bath" }, true, ["venueChanged"]],
    [{ city: "Bath" }, false, []],
    [{ city: "Bath", flagHidden: true }, true, ["locationDisclosure"]],
    [{ city: "Bath", flagHidden: true, hideUntil: "2030-03-01T00:00:00" }, true, []],
    [{ city: "Bath", flagHidden: true, hideUntil: "2020-03-01T00:00:00" }, true, ["venueChanged"]],
    [{ city: "Bath", flagRegionHasTax: true }, true, ["localTaxes", "venueChanged"]],
  ])("of %o (tickets sold: %s) first asks about %o", (change, hasSales, questions) => {
    expect(saveQuestions(saved, edited(change), { hasSales }, true)).toEqual(questions);
  });

  test("nobody is offered to email where a cancelled event takes place", () => {
    // The same change with tickets sold asks venueChanged in the table above.
    expect(saveQuestions(saved, edited({ city: "Bath" }), { hasSales: true, flagCancelled: true })).toEqual([]);
  });
});

test("equal lists and emptied languages are no edits", () => {
  // The new empty list is compared by content, and de has no text, so both count as unchanged.
  expect(changedNames(saved, edited({ tags: [], descriptions: { ...saved.descriptions, de: "" } }))).toEqual([]);
});

test("two people's edits go together, language by language; where they clash both are kept", () => {
  // Both sides change the slug, but to the same text, which is no clash. Only displayName differs
  // from saved in two ways.
  const mine = edited({ displayName: "Mine", slug: "same", descriptions: { en: "Hi", id: "Halo" } });
  const theirs = edited({
    displayName: "Theirs",
    slug: "same",
    city: "Bath",
    descriptions: { en: "Hello", id: "Hai" },
  });
  // The text for en comes from mine and the one for id from theirs, as each side changed just that
  // language.
  expect(mergeEdits(saved, mine, theirs)).toEqual({
    values: { ...mine, city: "Bath", descriptions: { en: "Hi", id: "Hai" } },
    overruled: { displayName: "Theirs" },
  });
});

test("a tag of each stays, and of two currencies the user's stays whole", () => {
  const chosen = (tag: string, code: string) => edited({ tags: ["gala", tag], currency: toEventCurrency(code) });
  const [before, mine, theirs] = [edited({ tags: ["gala"] }), chosen("late", "USD"), chosen("jazz", "JPY")];
  const { values, overruled } = mergeEdits(before, mine, theirs, UNDIVIDED);
  // Compared as sets, so the merged tags may come in another order.
  expect(new Set(values.tags)).toEqual(new Set(["gala", "late", "jazz"]));
  expect(values.currency).toEqual(mine.currency);
  expect(overruled).toEqual({ currency: theirs.currency });
});

test("doors that open at another hour do so on the day to which somebody else has moved the event", () => {
  // Mine changes the hour and theirs the day, from 5 to 12 March. The merge joins them to 12 March
  // at 18:30, yet still reports the time in theirs as overruled.
  const [before, mine, theirs] = ["2030-03-05T18:00:00", "2030-03-05T18:30:00", "2030-03-12T18:00:00"].map(
    (checkInStart) => edited({ checkInStart }),
  );
  expect(mergeEdits(before!, mine!, theirs!)).toEqual({
    values: edited({ checkInStart: "2030-03-12T18:30:00" }),
    overruled: { checkInStart: "2030-03-12T18:00:00" },
  });
});

test("doors that were typed for the old date open on the one to which somebody else has moved the event", () => {
  const dates = { startDate: "2030-03-05T19:00:00", endDate: "2030-03-05T22:00:00", checkInStart: "" };
  const moved = edited({ ...dates, startDate: "2030-03-12T19:00:00", endDate: "2030-03-12T22:00:00" });
  // Typed for 5 March. The event has moved by seven days, and the door time has to move with it.
  const mine = edited({ ...dates, checkInStart: "2030-03-05T18:30:00" });
  expect(followMove(edited(dates), mine, moved).checkInStart).toBe("2030-03-12T18:30:00");
  // Here the user has chosen another start as well, so nothing follows the other person's move,
  // and toBe expects the very same object back.
  const ownDay = { ...mine, startDate: "2030-03-06T19:00:00" };
  expect(followMove(edited(dates), ownDay, moved)).toBe(ownDay);
});

test("a bank account that two people have changed is one's or the other's, never a mixture", () => {
  const account = { sortCode: "111111", accountNumber: "1", accountHolder: "Ann" };
  const mine = { ...account, accountHolder: "Ann Lee" };
  const theirs = { ...account, sortCode: "222222", accountNumber: "2" };
  // Merged field by field, these would give Ann Lee with the sort code 222222, an account that
  // nobody entered. The last argument binds the three names together, so theirs is overruled
  // whole, even with the holder that it never changed.
  expect(mergeEdits(account, mine, theirs, [["sortCode", "accountNumber", "accountHolder"]])).toEqual({
    values: mine,
    overruled: theirs,
  });
});
