/*
 * Checks the readers of the assistant's answers from both sides: what is filled in or tidied when
 * an answer is sound, and which odd field makes the whole of it throw. Each refusal case changes
 * or adds one field of a valid object, so a failure points at that field.
 */
import { expect, test } from "vitest";
import { readContentAssistantJob, readContentPlanDraft } from "./content-assistant";

/**
 * Sixteen hex digits twice make the 32 that an id needs; the letters among them let the upper-case
 * variant fail.
 */
const job = { id: "0123456789abcdef".repeat(2), job_type: "improve", status: "running" };
const idea = {
  planned_on: "2027-05-01",
  phase: "reveal",
  title: " The line-up ",
  concept: " One name a day ",
  media_kind: "photo",
};

test("a job without result or error is read as it stands", () => {
  expect(readContentAssistantJob({ data: { ...job, result: null } })).toMatchObject({ result: null, error: null });
  expect(readContentAssistantJob({ ...job, error: {} }).error).toEqual({ code: "unavailable", message: "" });
});

test.each([{ id: job.id.toUpperCase() }, { job_type: "summary" }, { status: "paused" }])(
  "a job with %o is refused",
  (odd) => {
    expect(() => readContentAssistantJob({ ...job, ...odd })).toThrow("Invalid content assistant job response");
  },
);

test("an idea's texts are trimmed, and its assets sorted", () => {
  const { items } = readContentPlanDraft({ items: [{ ...idea, asset_ids: [5, 3, 5] }, idea] });
  expect(items[0]).toMatchObject({ title: "The line-up", concept: "One name a day", captionDirection: "" });
  expect(items.map(({ assetIds }) => assetIds)).toEqual([[3, 5], []]);
});

// 161 characters is one past the title's limit, and 2027-02-30 has the right shape but is no day.
test.each([
  { title: " " },
  { title: "a".repeat(161) },
  { planned_on: "2027-02-30" },
  { phase: "later" },
  { media_kind: "poster" },
  { asset_ids: [0] },
  { asset_ids: ["3"] },
])("one idea with %o makes the whole plan unreadable", (odd) => {
  expect(() => readContentPlanDraft({ items: [idea, { ...idea, ...odd }] })).toThrow("Invalid content plan response");
});
