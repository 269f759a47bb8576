/*
 * Checks that a message from the creator counts only with the right origin, window and content.
 */
import { expect, test } from "vitest";
import { readCreatorMessage } from "./creator-messages";

const creator = { origin: "https://creator.example", window: {} };
const exit = { origin: creator.origin, source: creator.window, data: '{"type":"EXIT"}' };

test.each([
  ["another origin", { origin: "https://creator.example.org" }],
  ["another window of the same origin", { source: {} }],
  ["no text", { data: { type: "EXIT" } }],
  ["no JSON", { data: "{type" }],
  ["JSON that is no record", { data: "null" }],
  ["an unknown type", { data: '{"type":"SEND_DATA"}' }],
])("a message is ignored for %s", (_, change) => {
  // The unchanged message must be accepted first; otherwise the next check could pass for a reason
  // other than the changed field.
  expect(readCreatorMessage(exit, creator)).toEqual({ type: "EXIT" });
  expect(readCreatorMessage({ ...exit, ...change }, creator)).toBeUndefined();
});
