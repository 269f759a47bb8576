/*
 * Checks the rules behind reviewing promoter applications by calling their functions directly,
 * without rendering anything or sending a request. Decision inputs go in as form values and are
 * compared with the request body they become. Server answers are first read through `parse`, so
 * the record definitions and the rules that use their results are tested together. The tables at
 * the end fix how a history entry and an API error are named.
 */
import type { TFunction } from "i18next";
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { ApplicationDecisionResult, historyEntryKind, PromoterApplication } from "./application";
import { parsePromoterApplicationError } from "./application-failures";
import { buildApplicationDecision, decisionNotices, NEW_DECISION, tallyDecisionResult } from "./decisions";

/**
 * `NEW_DECISION` has an empty message and team note, so a case lists just the fields it changes.
 */
const usual = { ...NEW_DECISION, language: "en-GB", applications: [{ id: "7", version: 2 }] };

test.each([
  [
    { decision: "approve", scope: "brand", message: " Hi ", commission: "none" },
    { scope: "brand", notify_applicant: true, message: "Hi", commission: { mode: "none" } },
  ],
  [
    { decision: "decline", scope: "brand", commission: "none", teamNote: " " },
    { scope: "event", notify_applicant: true },
  ],
  [
    { decision: "decline", notifyApplicant: false, message: "Sorry", teamNote: "Full" },
    { scope: "event", notify_applicant: false, team_note: "Full" },
  ],
] as const)("the decision %j is sent as %j", (input, sent) => {
  // `toEqual` treats a key holding undefined as absent, so `sent` can leave out the fields a
  // decision drops. In the third case "Sorry" disappears because the applicant is not notified,
  // while the team note stays.
  const always = { decision: input.decision, application_ids: [7], versions: { 7: 2 }, language: "en-GB" };
  expect(buildApplicationDecision({ ...usual, ...input })).toEqual({ ...always, ...sent });
});

test("more than a hundred applications are refused, not cut", () => {
  // One more than `MOST_AT_A_TIME`, with ids "0" to "100".
  const applications = Array.from({ length: 101 }, (_, id) => ({ id: String(id), version: 1 }));
  expect(() => buildApplicationDecision({ ...usual, decision: "approve", applications })).toThrow(RangeError);
});

test("an approval's notices count each outcome apart", () => {
  // The `{}` without an id must be dropped in parsing for the numbers to fit: 2 changed plus 1
  // "already" are 3 done, less 1 already on the team gives "approved 2". "gone" is neither
  // "already" nor "moved", so it counts as unavailable.
  const result = parse(ApplicationDecisionResult, {
    changed: [{ id: 1, commission: { result: "already_set" } }, { id: 2, already_on_team: true }, {}],
    skipped: [
      { id: 3, reason: "already" },
      { id: 4, reason: "moved" },
      { id: 5, reason: "gone" },
    ],
  });
  // Shows the last part of the key and the count, so the expectations don't depend on translated
  // wording.
  const t = ((key: string, { count }: { count: number }) =>
    `${key.split(".").at(-1)} ${count}`) as unknown as TFunction;
  const told = decisionNotices(t, "approve", tallyDecisionResult(result)).map(({ text }) => text);
  expect(told).toEqual(["approved 2", "alreadyOnTeam 1", "alreadySet 1", "moved 1", "unavailable 1"]);
});

test("a request's questions may be keys or objects, and a request needs a message", () => {
  // A bare key serves as its own label, as does the key of an object without one. The empty
  // question is dropped.
  const read = (info_request: object) => parse(PromoterApplication, { id: 1, info_request }).infoRequest;
  expect(
    read({ message: "?", questions: ["phone", { key: "q1", label: "Age" }, { key: "q2" }, ""] })?.questions.map(
      ({ label }) => label,
    ),
  ).toEqual(["phone", "Age", "q2"]);
  expect(read({ questions: ["phone"] })).toBeNull();
});

// The actor matters as well as the two statuses: support's approval is "other", although the
// status changed.
test.each([
  ["support", "applied", "approved", "other"],
  ["applicant", "", "applied", "applied"],
  ["applicant", "applied", "applied", "answers_changed"],
  ["applicant", "needs_info", "applied", "info_answered"],
  ["applicant", "declined", "applied", "applied_again"],
  ["user", "approved", "applied", "approval_undone"],
] as const)("%s going from '%s' to %s is %s", (actorKind, fromStatus, toStatus, kind) =>
  expect(historyEntryKind({ actorKind, fromStatus, toStatus })).toBe(kind),
);

// A code the parser knows goes before the one the status implies: a 403 keeps "not_available", but
// "other" falls back to "forbidden". A 500 without a code gives undefined.
test.each([
  [409, { error: "list_changed" }, "list_changed"],
  [409, {}, "version_conflict"],
  [403, { code: "not_available" }, "not_available"],
  [403, { code: "other" }, "forbidden"],
  [400, { field: "questions" }, "questions_invalid"],
  [400, { code: "too_many" }, "too_many"],
  [500, {}, undefined],
])("a %i with %j is %s", (status, data, code) =>
  expect(parsePromoterApplicationError({ response: { status, data } })).toBe(code),
);
