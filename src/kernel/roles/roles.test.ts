import { expect, test } from "vitest";
import { isIdentityPending, isIdentityVerified } from "./roles";

test.each([
  [["verified", "approved", "complete"], true, false],
  [["processing", "pending"], false, true],
  [["", "unverified", "not_started", "requires_input", "expired"], false, false],
])("whoever's proof of identity is %j counts as verified: %s", (words, isVerified, isPending) => {
  for (const status of words)
    expect([status, isIdentityVerified({ status }), isIdentityPending({ status })]).toEqual([
      status,
      isVerified,
      isPending,
    ]);
  expect(isIdentityVerified(null)).toBe(false);
});
