/*
 * Checks the plan for approving the suggestions of an event, and the run that carries it out in
 * batches. The plan tests pass a fixed clock and two accounts, so what goes out now doesn't depend
 * on the day they run. The run tests replace the server with a function that answers from a list
 * of outcomes and records the ids of each batch.
 */
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { AssistantSuggestion } from "./assistant-suggestion";
import type { BulkResult } from "./suggestion-decisions";
import { approveInBatches, buildApproveEventPlan } from "./approve-event-plan";

const NOW = Date.parse("2026-05-20T12:00:00Z");
const ACCOUNTS = [
  { id: 1, platform: "instagram" },
  { id: 2, platform: "facebook" },
];

/**
 * Reads through the real schema; `more` comes last, so it can override the defaults, also the
 * approve action.
 */
const suggestion = (id: number, more: object = {}) =>
  parse(AssistantSuggestion, { id, kind: "reply", status: "pending", available_actions: ["approve"], ...more });
const post = (id: number, payload: object, more: object = {}) =>
  suggestion(id, { kind: "post", payload: { account_ids: [2], ...payload }, ...more });
const media = [{ url: "a.jpg", kind: "image" }];

test("the plan leaves out what can't be approved, and says what goes out at once", () => {
  // Suggestion 1 appears twice: the later copy wins but takes the place of the first, which is why
  // "new" heads the eligible list.
  const plan = buildApproveEventPlan(
    [
      suggestion(1, { title: "old" }),
      post(2, { scheduled_at: "2026-05-19 12:00:00", media }),
      post(3, { scheduled_at: "2026-05-21 12:00:00" }, { event_name: "Lights" }),
      post(4, {}),
      post(5, { account_ids: [1] }),
      post(6, {}, { available_actions: [] }),
      suggestion(7, { kind: "story" }),
      suggestion(1, { title: "new" }),
    ],
    ACCOUNTS,
    false,
    NOW,
  );
  // Posts 2 and 4 go out at once, one with its time in the past and one with no time; post 3 is
  // due a day after NOW.
  expect(plan).toMatchObject({ eventName: "Lights", postsGoingOutNow: 2 });
  expect(plan.eligible.map(({ id, title }) => title || id)).toEqual(["new", 2, 3, 4, 7]);
  expect(plan.excluded.map(({ suggestion: { id }, reason }) => [id, reason])).toEqual([
    [5, "needs_image"],
    [6, "not_allowed"],
  ]);
  expect(plan.countsByKind).toEqual([
    { kind: "post", count: 3 },
    { kind: "reply", count: 1 },
    { kind: "unknown", count: 1 },
  ]);
});

test("while an event update pauses promotion, only the posts that it asked for are approved", () => {
  // Post 1 also lacks the approve action, yet the pause is the reason given because it is checked
  // first.
  const posts = [post(1, {}, { available_actions: [] }), post(2, { event_update_id: 9 }), suggestion(3)];
  const plan = buildApproveEventPlan(posts, ACCOUNTS, false, NOW, { promotionsPaused: true });
  expect(plan.eligible.map(({ id }) => id)).toEqual([2, 3]);
  expect(plan.excluded).toMatchObject([{ reason: "paused_for_update" }]);
});

type Outcome = "done" | "failed" | "refused" | "later" | "lost";

/** Runs over as many suggestions as there are outcomes; what the server puts off is done the next time. */
async function run(outcomes: Outcome[], { isStuck = false, stopAfter = Infinity } = {}) {
  const seen: number[][] = [];
  const left = new Map(outcomes.map((outcome, at) => [at + 1, outcome]));
  const eligible = outcomes.map((_, at) => suggestion(at + 1));
  const result = await approveInBatches(eligible, {
    isStopped: () => seen.length >= stopAfter,
    onProgress: () => {},
    async approve(batch) {
      seen.push(batch.map(({ id }) => id));
      return batch.flatMap(({ id }): BulkResult[] => {
        const outcome = left.get(id)!;
        // After its first answer a suggestion succeeds the next time, unless the run is meant to
        // be stuck.
        if (!isStuck) left.set(id, "done");
        if (outcome === "lost") return [];
        const item = suggestion(id, { status: outcome === "failed" ? "failed" : "applied" });
        return [{ id, item, outcome: outcome === "refused" ? "refused" : "done", notAttempted: outcome === "later" }];
      });
    },
  });
  return { ...result, seen };
}

test("what the server didn't get to comes first in the next batch, and what it refused counts as failed", async () => {
  const many = Array.from({ length: 26 }, (): Outcome => "done");
  const { seen, ...result } = await run([...many.slice(0, 21), "later", "failed", "refused", "lost", "done"]);
  // The first batch holds 1 to 25: 21 done, 22 put off, and 23 to 25 failed, refused or
  // unanswered. The second takes 22 and 26, which makes 23 done and 3 failed.
  expect(result).toEqual({ done: 23, failed: 3, left: 0 });
  expect(seen[1]).toEqual([22, 26]);
});

test("a run ends when it is stopped, or when the server does nothing any more", async () => {
  const many = Array.from({ length: 30 }, (): Outcome => "done");
  expect(await run(many, { stopAfter: 1 })).toMatchObject({ done: 25, left: 5 });
  // Three batches without progress end the run, and the suggestion remains in `left` rather than
  // counting as failed.
  expect(await run(["later"], { isStuck: true })).toEqual({ done: 0, failed: 0, left: 1, seen: [[1], [1], [1]] });
});
