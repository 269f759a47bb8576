/*
 * Checks that `keepHigherVersion` keeps the held copy only when its version is strictly higher: 6
 * against 5 stays, 5 against 5 gives way.
 */
import { expect, test } from "vitest";
import { keepHigherVersion } from "./patch";

test("the higher version wins, and an equal one takes the incoming fields", () => {
  const incoming = { version: 5, name: "new" };
  expect(keepHigherVersion({ version: 5, name: "old" }, incoming).name).toBe("new");
  expect(keepHigherVersion({ version: 6, name: "old" }, incoming).name).toBe("old");
});
