import { expect, test } from "vitest";
import { loadTexts } from "@/test/texts";
import { normalizeEventResource } from "@/kernel/events/event";
import { postponementOf, validatePostponement } from "./postponement";
import { statusRules } from "./useEventStatusActions";

const event = normalizeEventResource({ id: 1 });

test("released funds lock every action; only a postponed event can lose that status", () => {
  const locked = {
    cancelDisabled: true,
    postponeDisabled: true,
    discloseDisabled: true,
    removePostponedDisabled: true,
  };
  expect(statusRules({ ...event, flagPostponed: true, flagFundsRemitted: true }, null)).toMatchObject(locked);
  expect(statusRules(event, null)).toMatchObject({ postponeDisabled: false, removePostponedDisabled: true });
});

test.each([
  [{ postponedEnd: "2030-05-01T19:00:00" }, {}],
  [{ postponedEnd: "2030-05-01T18:59:00" }, { postponedEnd: "End date must be after start date." }],
  [{ postponedUntil: "" }, { postponedUntil: "Postponement banner date is required." }],
  [{ postponedUntil: "soon" }, { postponedUntil: "Please provide a valid postponement date." }],
])("a postponement with %o has the errors %o", async (change, errors) => {
  const { t } = await loadTexts(["events"]);
  const dates = { postponedStart: "2030-05-01T19:00:00", postponedUntil: "2030-04-01T00:00:00" };
  expect(validatePostponement({ ...postponementOf(event), ...dates, ...change }, t)).toEqual(errors);
});
