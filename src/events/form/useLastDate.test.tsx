/*
 * Replays typed edits of an event's dates against the start-moving function of each form, to show
 * that they agree on where the end goes. Each step passes the remembered dates from `useLastDates`
 * to that function, then rerenders the hook with the outcome.
 */
import { renderHook } from "@testing-library/react";
import { expect, test } from "vitest";
import { datesWithStart } from "../cards/duplicate";
import { chooseStart } from "../wizard/basics/event-times";
import { chooseStartDate } from "./field-rules";
import { useLastDates } from "./useLastDate";

const forms = { details: chooseStartDate, wizard: chooseStart, copy: datesWithStart };

// The first row moves the start seven days, from the 4th to the 11th, so the end goes from the 5th
// to the 12th.
test.each([
  ["start 11", "12T02"],
  ["start -, start 11", "12T02"],
  ["end 12, start 11", "12T02"],
  ["end 12, end -, start 11", "12T02"],
  ["end -, start 11", "12T02"],
  ["end 12, hour, start 11", "12T02"],
  ["start 11, end 19, start 18", "19T02"],
  // The end of a longer event, which then moves with it.
  ["end 06, start 11", "13T02"],
  ["end 06, start 05, start 11", "12T02"],
  ["end 06, leave, start 01", "03T02"],
])("an event on the 4th until the 5th at two, after %s, ends on the %s", (steps, end) => {
  for (const [form, moveStart] of Object.entries(forms)) {
    let dates = { startDate: "2030-03-04T20:00:00", endDate: "2030-03-05T02:00:00" };
    const fields = renderHook(({ isLeft }) => useLastDates(dates, isLeft), { initialProps: { isLeft: false } });
    for (const step of steps.split(", ")) {
      const [name, day = "-"] = step.split(" ");
      const typed = (hour: string) => (day === "-" ? "" : `2030-03-${day}T${hour}:00:00`);
      // An empty string is a cleared start and must reach `moveStart`; only `false`, from an end
      // or leave step, skips it.
      const start = name === "hour" ? "2030-03-04T21:00:00" : name === "start" && typed("20");
      if (start !== false) dates = { ...dates, ...moveStart({ ...dates, ...fields.result.current }, start) };
      if (name === "end") dates = { ...dates, endDate: typed("02") };
      fields.rerender({ isLeft: name === "leave" });
    }
    expect(`${form} ${dates.endDate}`).toBe(`${form} 2030-03-${end}:00:00`);
  }
});
