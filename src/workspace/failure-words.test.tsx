/*
 * Pins the exact sentence that a failed request turns into. The first table covers the workspace
 * as a whole, where the same failure can read differently on load and on save; the second covers
 * sections that keep such sentences among their own texts. Failures are built by hand, so no
 * request is sent.
 */
import { renderHook } from "@testing-library/react";
import { expect, test } from "vitest";
import { ClientError } from "@/kernel/api/api-client";
import { loadTexts } from "@/test/texts";
import { describeEventManagementFailure } from "./describe-failure";
import { useSectionLabels } from "./useSectionLabels";

// Has to finish before the tests run, since they compare real wording from these four namespaces.
await loadTexts(["eventManagement", "eventKit", "eventStaffing", "eventSmallItems"]);

/**
 * A status marks an answer from the server. An error built without one, as "Lost" below, is
 * expected to read as a lost connection.
 */
const refusal = (status: number, data: object = {}) =>
  new ClientError("Refused", { status, data, headers: new Headers() });

// The code note_empty gets a prefix on save and none on load; the unlisted code "odd" falls back
// to general words.
test.each([
  [new ClientError("Lost"), "save", "We couldn't reach the server. Check your connection and try again."],
  [refusal(403, { code: "staff_only" }), "save", "Only Kestrune staff can change Orin's instructions."],
  [refusal(401), "save", "You don't have permission to do this. Ask the event owner for access."],
  [refusal(422, { error: "note_empty" }), "save", "Your change wasn't saved: Enter the note before you save it."],
  [refusal(422, { error: "note_empty" }), "load", "Enter the note before you save it."],
  [refusal(422, { error: "odd" }), "load", "Some details weren't accepted. Check them and try again."],
  [refusal(500), "load", "This information didn't load. Please try again."],
] as const)("%o while a workspace is to %s says: %s", (failure, mode, words) => {
  expect(describeEventManagementFailure(failure, mode)).toBe(words);
});

test.each([
  ["eventKit", refusal(422, { code: "name_required" }), "errors.codes.name_required"],
  ["eventKit", refusal(422, { code: "odd" }), "errors.generic"],
  ["eventSmallItems", new ClientError("Lost"), "errors.offline"],
  ["eventStaffing", refusal(409, { code: "odd" }), "errors.conflict"],
  ["eventStaffing", refusal(403), "errors.forbidden"],
])("the section %s says of %o what stands under %s", (namespace, failure, key) => {
  const { t, errorMessage } = renderHook(() => useSectionLabels(namespace)).result.current;
  expect(errorMessage(failure)).toBe(t(key));
});
