/*
 * Opens screens on answers that are well-formed JSON but odd in content, by wrapping `fetch` and
 * rewriting what it returns. Records full of nulls must still show; a list answer without its list
 * must offer another try.
 */
import { screen } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { openScreen } from "@/test/screen";
import { isObject } from "../api/loose-values";

/** Has the local API's answers to some reads rewritten on their way. */
function rewrite(path: RegExp, change: (name: string, value: unknown) => unknown): void {
  // Taken before the stub replaces it; otherwise the wrapper would call itself.
  const ask = fetch;
  vi.stubGlobal("fetch", async (address: string, request: RequestInit) => {
    const answer = await ask(address, request);
    // The reviver works from the inside out and meets the root last, under an empty name.
    return answer.ok && path.test(address) ? Response.json(JSON.parse(await answer.text(), change)) : answer;
  });
}

const RECORDS = /api\/(events\/(\?|101\/$|101\/brand|101\/relationships)|brands\/)/;

/**
 * Attributes with `add_ons` or `role` stay whole. The name comes after the nulls, so 1999 wins.
 */
const allNull = (name: string, value: unknown) =>
  name === "attributes" && isObject(value) && !("add_ons" in value) && !("role" in value)
    ? { ...Object.fromEntries(Object.keys(value).map((field) => [field, null])), displayName: 1999 }
    : value;

test.each(["/events", "/event/101/details", "/event/101/tickets"])(
  "%s stands when every field is null and every name a number",
  async (path) => {
    const faults = vi.spyOn(console, "error");
    await openScreen(path, { before: () => rewrite(RECORDS, allNull) });
    // The details page has the name in an input, the others as text.
    await (path.endsWith("details")
      ? screen.findAllByDisplayValue("1999")
      : screen.findAllByText("1999", { selector: "main *" }));
    expect(faults.mock.calls.flat().filter((each) => each instanceof Error)).toEqual([]);
  },
);

test.each([
  ["/events", /api\/events\/\?/],
  ["/event/101/tickets", /relationships\/tickets/],
  ["/event/101/tickets", /relationships\/add-ons/],
])("at %s, an answer to %s without its list is a failure", async (path, read) => {
  await openScreen(path, {
    // Only the root has the empty name, so just the whole answer is swapped, and its status still
    // says success.
    before: () => rewrite(read, (name, value) => (name ? value : { data: null, message: "Later" })),
  });
  await screen.findByRole("button", { name: /try again|retry/i });
});
