/*
 * Feeds `settleSuggestion` a scripted list of answers and checks which one stands and how many
 * reads it took.
 */
import { expect, it, vi } from "vitest";
import { settleSuggestion, type SuggestionAnswer } from "./template-service";

const answer = (id: string, pending: boolean): SuggestionAnswer => ({
  pending,
  suggestion: { template: { id }, eventCount: 1, latestEventName: "" },
});

// Failed reads count too: in the second case the error is read 2, and answer "a" stands.
it.each([
  ["the first ready answer", [answer("a", true), answer("b", true), answer("c", false), answer("d", false)], "c", 3],
  ["the last answer before a failure", [answer("a", true), new Error("down")], "a", 2],
  ["the last answer of a server that never finishes", Array.from({ length: 50 }, () => answer("a", true)), "a", 10],
])("a suggestion settles on %s", async (_, answers, id, reads) => {
  // Must precede the call, so that its waits between reads run on the fake clock.
  vi.useFakeTimers();
  let asked = 0;
  const settled = settleSuggestion(async () => {
    const next = answers[asked++]!;
    if (next instanceof Error) throw next;
    return next;
  });
  await vi.runAllTimersAsync();
  expect([(await settled).suggestion?.template.id, asked]).toEqual([id, reads]);
});
