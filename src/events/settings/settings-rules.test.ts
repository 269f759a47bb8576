/*
 * Tests the rules behind the settings screens as plain functions, with no page rendered. The
 * tables lay edits over the values read from an event and compare the problems found or the
 * attributes to be sent; the tests after them cover custom fields, tracking links and the answers
 * about a contract. Small shared values at the top, such as the brand's codes, give the rows
 * something to clash with.
 */
import { describe, expect, test } from "vitest";
import type { Event } from "@/kernel/events/event";
import { newField, parseCustomFieldGroups, validateCustomField, type CustomField } from "./custom-fields/custom-fields";
import { contractSaveProblems, pendingInteractionsOf } from "./nft/contract";
import { changedAttributes, settingsOf, settingsProblems, type Settings } from "./settings-values";
import { ticketOptionsOf, toLinkInput } from "./tracking/sales-tracking";
import { trackingCodesOf } from "./tracking/tracking-codes";

/**
 * Sales end six days after the event does. Without edits that goes unreported; a sales start among
 * the edits brings the error out, on salesEndDate.
 */
const event: Partial<Event> = {
  startDate: "2031-05-14 19:00:00",
  endDate: "2031-05-14 23:00:00",
  salesEndDate: "2031-05-20 23:00:00",
};
const CONTRACT = `0x${"a1".repeat(20)}`;
const SOLANA = "11111111111111111111111111111111";
/**
 * What the brand has set already. Page code counts as a repeat even with other spacing, and the
 * analytics key in small letters; the same tag manager key is accepted.
 */
const brandCodes = trackingCodesOf({
  pagePixels: "track('view');",
  googleAnalyticsKey: "UA-12345-1",
  googleTagManagerKey: "GTM-ABCD",
});
const gated = { flagNftOwnershipRequired: true };

// Addresses are checked only while ownership is required, so "nonsense" passes without it. Once it
// is, one good address on any chain is enough, but every chain filled in has to be valid, and
// mainnet can't be combined with the others. The wallet link is likewise left unchecked when
// passes are off.
test.each<[Partial<Settings>, Record<string, string>]>([
  [{}, {}],
  [{ salesStartDate: "2031-05-01T10:00:00" }, { salesEndDate: "errorSalesEndBeforeEventEnd" }],
  [{ ethereum: ["nonsense"] }, {}],
  [gated, { ethereum: "atLeastOneNftAddress", polygon: "atLeastOneNftAddress", mainnet: "atLeastOneNftAddress" }],
  [{ ...gated, ethereum: [CONTRACT], polygon: ["0x12"] }, { polygon: "invalid" }],
  [{ ...gated, mainnet: [SOLANA] }, {}],
  [{ ...gated, mainnet: ["z".repeat(50)] }, { mainnet: "invalid" }],
  [{ ...gated, ethereum: [CONTRACT], mainnet: [SOLANA] }, { mainnet: "ethPolygonSolanaNotAllowed" }],
  [{ flagAdditionalCurrencies: true }, { additionalCurrencies: "selectAtLeastOneCurrency" }],
  [{ flagSupersededByEvent: true }, { supersededByEventId: "supersededByEventRequired" }],
  [{ walletPassLinkLabel: "Map" }, { walletPassLinkUrl: "linkUrlRequired" }],
  [{ walletPassLinkLabel: "Map", walletPassesEnabled: false }, {}],
  [
    { walletPassLinkLabel: " ", walletPassLinkUrl: "javascript:x" },
    { walletPassLinkLabel: "linkLabelRequired", walletPassLinkUrl: "linkUrlInvalid" },
  ],
  [
    { walletPassLinkLabel: "Map", walletPassLinkUrl: `https://a.example/${"x".repeat(500)}` },
    { walletPassLinkUrl: "linkUrlTooLong" },
  ],
  [{ confirmationEmailReplyTo: "nobody" }, { confirmationEmailReplyTo: "replyToInvalid" }],
  [{ pagePixels: "mine();\ntrack( 'view' );" }, { pagePixels: "errorCodeAlreadyImportedAtBrandLevel" }],
  [{ googleAnalyticsKey: "ua-12345-1" }, { googleAnalyticsKey: "errorTrackingIdAlreadyImportedAtBrandLevel" }],
  [
    { googleAnalyticsKey: "UA-123-1", googleAnalyticsMeasurementId: "G-ABC", googleTagManagerKey: "GTM-ABCDEFGHIJ" },
    {
      googleAnalyticsKey: "errorInvalidTrackingId",
      googleAnalyticsMeasurementId: "errorInvalidMeasurementId",
      googleTagManagerKey: "errorInvalidId",
    },
  ],
  [{ googleAnalyticsMeasurementId: "g-abcd", googleTagManagerKey: "GTM-ABCD" }, {}],
])("the settings %j have the problems %j", (edits, expected) => {
  const found = settingsProblems({ ...settingsOf(event), ...edits }, { event, brandCodes, hasWalletPasses: true });
  // Problems come as pairs of field and translation key. Only the key's last part is compared, so
  // the rows don't depend on where the text is filed.
  expect(Object.fromEntries(found.map(([name, key]) => [name, key.split(".").at(-1)]))).toEqual(expected);
});

test("settings that the event leaves out or holds oddly open with sound values", () => {
  // Payment approval reads as off without order approval, null counts as on for the wallet, and -5
  // hours is raised to 0. The empty accessSubGroup gives way to the one in the metadata.
  const odd = { flagRequirePaymentApproval: true, walletAppleEnabled: null, walletBarcodeReleaseHours: -5 };
  expect(
    settingsOf({ ...odd, accessSubGroup: "", vlEventMetadataObj: { eventGrade: 120, accessSubGroup: "vip" } }),
  ).toMatchObject({
    flagRequirePaymentApproval: false,
    walletPassesEnabled: true,
    walletAppleEnabled: true,
    walletRotatingBarcode: false,
    walletBarcodeReleaseHours: 0,
    eventGrade: 120,
    accessSubGroup: "vip",
  });
});

// Each row holds the saved event, the edits and what is sent. Untouched settings stay out, but an
// edit takes along what hangs on it: one metadata value sends the whole object, including the
// "brief" that no setting shows, dropping the ownership rule empties its addresses, and a blank
// link label clears the URL.
test.each<[Partial<Event>, Partial<Settings>, object]>([
  [{ flagCarer: true }, { flagRefunds: false }, { flagRefunds: false }],
  [
    { vlEventMetadataObj: { eventGrade: 120, accessSubGroup: "vip", brief: "Loud" } },
    { accessSubGroup: " " },
    {
      accessSubGroup: "",
      metadata: {
        eventGrade: 120,
        isAccessFeatured: false,
        accessSubGroup: null,
        eventGenres: null,
        eventCategory: null,
        flagPrivate: false,
        flagRecommended: false,
        brief: "Loud",
        sendToVL: true,
      },
    },
  ],
  [{ supersededByEventId: 7 }, { flagSupersededByEvent: false }, { supersededByEventId: null }],
  [
    { flagRequirePaymentApproval: true },
    { flagRequireOrderApproval: true },
    { flagRequireOrderApproval: true, flagRequirePaymentApproval: false },
  ],
  [
    { ...gated, nftContracts: { ethereum: [CONTRACT] } },
    { flagNftOwnershipRequired: false },
    { flagNftOwnershipRequired: false, nftContracts: { ethereum: [], polygon: [] } },
  ],
  [
    { walletPassLinkLabel: "Map", walletPassLinkUrl: "https://a.example" },
    { walletPassLinkLabel: "  " },
    { walletPassLinkLabel: "", walletPassLinkUrl: "" },
  ],
])("over %j the edits %j send %j", (saved, edits, sent) => expect(changedAttributes(edits, saved)).toEqual(sent));

describe("custom fields", () => {
  const groupOf = (...fields: object[]) => ({ group: { fields } });
  // Options come both as bare text and as objects, and the default as a list. Reading turns the
  // options into objects and keeps the first default, "M".
  const size = { id: 1, type: "select", name: "size", options: ["S", { value: "M" }], defaultValue: ["M", "S"] };
  const groups = parseCustomFieldGroups({
    attributes: [{ ticket: groupOf(size) }, { attendee: groupOf(), order: groupOf({ id: 2, name: "diet" }) }],
  });

  test("are read by group, orders and tickets first", () => {
    // The input has ticket, attendee, order; the result follows a fixed order, which the index 1
    // used below for the ticket group relies on.
    expect(groups.map(({ type }) => type)).toEqual(["order", "ticket", "attendee"]);
    expect(groups[1]?.fields).toMatchObject([
      { parentType: "ticket", defaultValue: "M", options: [{ value: "S" }, { value: "M" }] },
    ]);
  });

  // Names have to be unique within their group only: "diet" belongs to the orders and is free
  // here. "size" is taken, except for the field with id 1 itself, whether the id is text or a
  // number. Options that differ just in case or outer spaces, such as "a" and "A ", are
  // duplicates.
  test.each<[Partial<CustomField>, object]>([
    [{ name: "diet" }, {}],
    [{ name: "size", id: "1" }, {}],
    [{ name: "size" }, { name: "uniqueFieldName" }],
    [{ name: "line 2" }, { name: "invalid" }],
    [{ type: "radio", options: [{ value: " " }] }, { options: "atLeastOneOption" }],
    [{ type: "select", options: [{ value: "a" }, { value: "A " }] }, { options: "duplicateOptions" }],
    [{ type: "multiSelect", options: [{ value: "a" }], defaultValue: "b" }, { defaultValue: "invalidDefaultValue" }],
  ])("%j in the ticket group: %j", (draft, problems) => {
    expect(validateCustomField({ ...newField(groups[1]!), ...draft }, groups)).toEqual(problems);
  });
});

test("a sales tracking link tells a group of slots from a table with the same id", () => {
  // Both slots belong to group 5 and collapse into one option, while the booth is a ticket type
  // whose own id is 5.
  const slot = { name: "10:00", slotGroupId: "5", slotGroupName: "Entry" };
  const types = [
    { ...slot, id: "1" },
    { ...slot, id: "2" },
    { id: "5", name: "Booth" },
  ];
  const options = ticketOptionsOf(types as never, (name) => `${name} - Slots`);
  expect(options.map(({ label }) => label)).toEqual(["Entry - Slots", "Booth"]);

  const draft = { name: "Agent", tickets: options.map(({ value }) => value), addOnIds: [], hideDateBreakdowns: false };
  // The two options' values must therefore differ, or one 5 couldn't go to the types and the other
  // to the groups.
  expect(toLinkInput(draft).items).toEqual({ ticketTypeIds: ["5"], ticketGroupIds: ["5"], addOnIds: [] });
});

test("a contract's answers tell what is pending and what has failed", () => {
  const attributes = {
    a: { action: "x", status: "new" },
    b: { action: "x", status: "pending" },
    c: { action: "y", status: "done" },
  };
  // Two answers share the action x and come out as one pending entry; y is done and left out.
  expect(pendingInteractionsOf({ attributes })).toEqual({ x: "pending" });
  // Messages arrive as a list or sorted by field, and both are flattened. The contract's come
  // first, although the token's stand first in the input.
  expect(
    contractSaveProblems({
      tokenUpdate: { error: true, message: ["c", "d"] },
      contractUpdate: { error: true, message: { name: ["a"], symbol: ["b"] } },
    }),
  ).toEqual(["a", "b", "c", "d"]);
  // A message without an error is no problem to report.
  expect(contractSaveProblems({ contractUpdate: { error: false, message: "Fine" } })).toEqual([]);
});
