/*
 * Checks that a callback's result can be taken once and then is gone, and that an empty query
 * leaves none.
 */
import { expect, test } from "vitest";
import { leaveAccountLinkResult, takeAccountLinkResult } from "../account-link";

const refusal = (text: string) => `error_message=${encodeURIComponent(Buffer.from(text).toString("base64"))}`;

// The second row leaves two results before taking one: the message stays First, while
// accountAttached comes out true.
test.each([
  [[`${refusal("Refusé")}&state=accountAttached`], "Refusé", false],
  [[refusal("First"), `${refusal("Second")}&state=accountAttached`], "First", true],
  [["error_message=not Base64!"], "not Base64!", false],
])("the callbacks %j leave their result once", (queries, errorMessage, accountAttached) => {
  expect(queries.every(leaveAccountLinkResult)).toBe(true);
  expect(takeAccountLinkResult()).toEqual({ errorMessage, accountAttached });
  expect(takeAccountLinkResult()).toEqual({ errorMessage: null, accountAttached: false });
});

test("a callback without a result keeps its window", () => {
  expect(leaveAccountLinkResult("")).toBe(false);
});
