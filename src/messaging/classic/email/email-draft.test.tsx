/*
 * Pins down how a draft gets its audience, what is sent for it, when a body counts as text and
 * which slots the filters let through. The functions are pure, so each table lists inputs beside
 * the expected result.
 */
import { expect, test } from "vitest";
import { ANY_SLOT, attributesOf, audienceOf, draftOf, hasText, matchingSlotIds, type EmailDraft } from "./email-draft";

// An empty list counts as not set. Where several attributes are set the narrower audience wins, so
// a test beats chosen tickets.
test.each([
  [{}, "all"],
  [{ toSelected: [] }, "all"],
  [{ toTestEmailFlag: true, toSelected: ["1"] }, "test"],
  [{ toSelected: ["1"], toCheckedInCustomersOnly: true }, "ticket_holders"],
  [{ toWaitingList: true, toWaitingListWithoutOrders: true }, "waiting_list_no_orders"],
])("a composer prefilled with %j writes to %s", (given, audience) => expect(audienceOf(given)).toBe(audience));

test.each<[Partial<EmailDraft>, object]>([
  [{ audience: "refunded" }, { toRefundedTicketHolders: true }],
  [{ audience: "ticket_holders" }, { toSelected: ["1"] }],
  [
    { audience: "all", isScheduled: true },
    { toAll: true, scheduleDate: "2027-03-01 09:30:00" },
  ],
  [
    { audience: "test", isScheduled: true },
    { toTestEmailFlag: true, toTestEmail: "me@example.com" },
  ],
])("%j leaves earlier choices behind", (choice, sent) => {
  // Leaves three earlier choices in the draft; any that leaked into the result would be an extra
  // key and fail toEqual. A scheduled test still gets no scheduleDate.
  const earlier = { toAbandonedCarts: true, toSelected: ["1"], specificEmailAddresses: ["a@example.com"] };
  const draft = draftOf(earlier, { subject: "Doors", testAddress: "me@example.com" });
  expect(attributesOf({ ...draft, scheduleDate: "2027-03-01T09:30:00", ...choice })).toEqual({
    subject: "Doors",
    body: "",
    ...sent,
  });
});

test.each([
  ["<p><br></p>", false],
  ["<p>+</p>", false],
  ["<p>1</p>", true],
])("%s is a message: %s", (body, is) => expect(hasText(body)).toBe(is));

const slots = [
  { id: "1", group: "Tour", date: "03-01", time: "10:00" },
  { id: "2", group: "Tour", date: "03-01", time: "12:00" },
  { id: "3", group: "Late", date: "03-02", time: "10:00" },
  { id: "4", group: "Late", date: "03-02", time: "22:00" },
];

// Fields within a filter must all match, while filters add up: date 03-01 gives 1 and 2, time
// 10:00 adds 3. An open filter beside a chosen one adds nothing.
test.each([
  [[{}], ["1", "2", "3", "4"]],
  [[{ date: ["03-01"], time: ["10:00"] }], ["1"]],
  [[{ date: ["03-01"], time: ["10:00"] }, {}], ["1"]],
  [
    [{ date: ["03-01"] }, { time: ["10:00"] }],
    ["1", "2", "3"],
  ],
  [[{ group: ["Tour"], time: ["22:00"] }], []],
])("the filters %j match the slots %j", (filters, ids) =>
  expect(
    matchingSlotIds(
      slots,
      filters.map((filter) => ({ ...ANY_SLOT, ...filter })),
    ),
  ).toEqual(ids),
);
