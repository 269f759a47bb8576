/*
 * Checks the pure webhook rules without a screen or a server: merging two edits of one webhook,
 * judging a typed address and choosing the words for a failure. The merge cases state only what
 * differs from a shared starting point, and partial matching lets each row name just the fields it
 * is about.
 */
import { expect, test } from "vitest";
import { addressProblem, mergeWebhookEdit, webhookErrorMessage, type WebhookInput } from "./webhook";

/**
 * What both people started from. Its format belongs to orders, so a row that changes neither type
 * nor format starts from a pair that fits.
 */
const base: WebhookInput = { url: "A", notificationType: "orders", responseFormat: "zapier", enabled: true };
const published = { notificationType: "event_published", responseFormat: "summary" };

// Each row gives my changes, the teammate's changes, whether the address is hidden from me, and
// the part of the result that matters.
test.each<[string, Partial<WebhookInput>, Partial<WebhookInput>, boolean, object]>([
  [
    "my address stays, and theirs is told",
    { url: "B" },
    { url: "C" },
    false,
    { values: { url: "B" }, teammateAddress: "C" },
  ],
  ["the same new address is no news", { url: "B" }, { url: "B" }, false, { teammateAddress: null }],
  ["an untouched address follows theirs", {}, { url: "C" }, false, { values: { url: "C" }, teammateAddress: null }],
  [
    "a hidden one may have changed",
    { url: "B" },
    { url: "C" },
    true,
    { hiddenAddressMayHaveChanged: true, teammateAddress: null },
  ],
  ["we agree", { enabled: false }, { enabled: false }, false, { values: { enabled: false }, bothChanged: false }],
  [
    "only I changed it",
    { responseFormat: "iterable" },
    {},
    false,
    { values: { responseFormat: "iterable" }, bothChanged: false },
  ],
  [
    "we differ",
    { responseFormat: "iterable" },
    { responseFormat: "standard" },
    false,
    { values: { responseFormat: "standard" }, bothChanged: true },
  ],
  [
    "their choice of what to send isn't undone",
    { enabled: false },
    published,
    false,
    { values: { ...published, enabled: false }, bothChanged: false },
  ],
  [
    "a format never lands on a type without it",
    { responseFormat: "standard", notificationType: "new_events" },
    { responseFormat: "iterable" },
    false,
    { values: { notificationType: "orders", responseFormat: "iterable" }, bothChanged: true },
  ],
])("merging: %s", (_, mine, theirs, isHidden, merged) => {
  // Both sides are spread over the base, so a field that a row leaves out counts as unchanged by
  // that person.
  expect(mergeWebhookEdit({ ...base, ...mine }, base, { ...base, ...theirs }, isHidden)).toMatchObject(merged);
});

// The last address passes despite the spaces around it, since they are trimmed before the check,
// whereas the ellipsis in the fourth makes it invalid.
test.each([
  ["http://example.com", "https"],
  ["https://", "invalid"],
  ["https://orders", "invalid"],
  ["https://example.com/…2", "invalid"],
  [" https://example.com/orders?key=1 ", undefined],
])("the address %s", (url, problem) => expect(addressProblem(url)).toBe(problem));

test.each([
  [{ status: 429 }, "test", "errors.testRateLimited"],
  [{ status: 429 }, "save", "errors.rateLimited"],
  [{ status: 409 }, "save", "errors.changed"],
  [{ status: 409 }, "toggle", "errors.changedList"],
  [{ status: 422, details: "Not that host" }, "save", "Not that host"],
  [{ status: 422 }, "delete", "errors.deleteFailed"],
  [{}, "test", "errors.connection"],
] as const)("the words for %o on %s", (failure, action, words) => {
  // The translator returns its key, so the expected words are translation keys, except where the
  // server's own details are shown.
  expect(webhookErrorMessage(failure, action, (key) => key)).toBe(words);
});
