/*
 * Checks the rules that lock an event's status, the validation of a postponement and the round
 * trip from a stored event through form values to the payload. The event is built once from a bare
 * id, and the table tests spread their changes over copies of it, so no case affects another.
 */
import { expect, test } from "vitest";
import { loadTexts } from "@/test/texts";
import { normalizeEventResource } from "@/kernel/events/event";
import { postponementOf, toPostponePayload, validatePostponement } from "./postponement";
import { statusRules } from "./status-rules";

const event = normalizeEventResource({ id: 1 });

test.each([{ flagFundsRemitted: true }, { flagCancelled: true }, { isPlxEvent: true }])(
  "an event with %o is neither postponed nor cancelled",
  (change) => expect(statusRules({ ...event, ...change }, null).isLocked).toBe(true),
);

// The end may equal the start: 19:00 against 19:00 passes, and 18:59 is one minute too early.
test.each([
  [{ postponedEnd: "2030-05-01T19:00:00" }, {}],
  [{ postponedEnd: "2030-05-01T18:59:00" }, { postponedEnd: "End date must be after start date." }],
  [{ postponedUntil: "" }, { postponedUntil: "Postponement banner date is required." }],
  [{ postponedUntil: "soon" }, { postponedUntil: "Please provide a valid postponement date." }],
])("a postponement with %o has the errors %o", async (change, errors) => {
  const { t } = await loadTexts(["events"]);
  const dates = { postponedStart: "2030-05-01T19:00:00", postponedUntil: "2030-04-01T00:00:00" };
  // The order of the spreads matters: the row's change comes last, so it overrides the valid
  // dates.
  expect(validatePostponement({ ...postponementOf(event), ...dates, ...change }, t)).toEqual(errors);
});

test("a postponement that is updated keeps its promise of refunds and its hidden date, though the server tells neither", () => {
  const known = { flagPostponed: true, startDate: "2030-03-01 19:00:00", postponedStart: "2030-05-01 19:00:00" };
  const sent = toPostponePayload(postponementOf(known));
  expect(sent).toMatchObject({ postponedStart: known.postponedStart, flagPostponedDateHidden: true });
  // The payload has the refund keys with undefined values, which JSON leaves out, so the request
  // doesn't overwrite a policy that the form never knew.
  expect(JSON.stringify(sent)).not.toContain("Refund");
  // "vouchers" isn't among the selectable policies, yet has to pass through unchanged.
  const promised = { flagPostponed: true, postponedRefundPolicy: "vouchers" };
  expect(toPostponePayload(postponementOf(normalizeEventResource({ id: 1, attributes: promised })))).toMatchObject(
    promised,
  );
});

test("a new postponement doesn't keep what an earlier one said about refunds", () => {
  // With `flagPostponed` false, the stored text is replaced by an empty one, which is sent
  // explicitly.
  const before = { flagPostponed: false, startDate: "", postponedRefundPolicyText: "Refunds until Friday." };
  expect(toPostponePayload(postponementOf(before))).toMatchObject({ postponedRefundPolicyText: "" });
});
