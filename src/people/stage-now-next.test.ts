/*
 * Checks what `stageNowNext` finds on one stage, first by the clock alone, then with live cues and
 * server timing. Each case runs a short list of cues through the real parser and compares ids and
 * minutes.
 */
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { LiveShowDay } from "./cues";
import { clockNumber, stageNowNext } from "./stage-now-next";

const at = (time: string) => `2027-07-03 ${time}:00`;
/**
 * Written as the server sends it; parsing turns the numeric ids into the strings that the cases
 * expect.
 */
const cue = (id: number, from: string, until: string, more: object = {}) => ({
  id,
  stage_id: 1,
  title: `Cue ${id}`,
  kind: "set",
  starts_at: at(from),
  ends_at: at(until),
  status: "planned",
  ...more,
});

const nowAndNext = (time: string, cues: object[], timing: object = {}, isCaller = false) => {
  const day = parse(LiveShowDay, { stages: [{ id: 1, name: "Lakeside", colour: "#123456" }], cues, timing });
  // One stage goes in, so one comes out, and `isCaller` answers for it whatever its id.
  const [stage] = stageNowNext(day, clockNumber(at(time)), () => isCaller);
  const { now, next, restFrom, lateMinutes, changeoverMinutes, tracking } = stage!;
  return { now: now?.id, next: next?.id, restFrom, lateMinutes, changeoverMinutes, tracking };
};

/**
 * Half an hour lies between the sets, hence the changeover of 30 minutes below.
 */
const SETS = [cue(1, "18:00", "19:00"), cue(2, "19:30", "20:30"), cue(3, "21:00", "22:00")];

// A set is over at its very end: at 22:00 the third one is no longer on.
test.each([
  ["before the first", "17:00", { now: undefined, next: "1" }],
  ["during a set", "18:30", { now: "1", next: "2", changeoverMinutes: 30 }],
  ["a minute after a set that nobody called", "19:01", { now: undefined, next: "2" }],
  ["after the last", "22:00", { now: undefined, next: undefined }],
])("without anybody timing it, a stage goes by the clock: %s", (_, time, expected) => {
  expect(nowAndNext(time, SETS)).toMatchObject({ ...expected, lateMinutes: 0, tracking: false });
});

// A caller's uncalled set isn't dropped at its end. At 19:01 the first is still the last to have
// started; at 19:30 the second is.
test.each([
  ["stays until the next one's time", "19:01", { now: "1", next: "2" }],
  ["then gives way to it", "19:30", { now: "2", next: "3" }],
])("for who calls them, a set that nobody called %s", (_, time, expected) => {
  expect(nowAndNext(time, SETS, {}, true)).toMatchObject(expected);
});

test("a live set that runs on makes the stage late", () => {
  const [first, ...others] = SETS;
  // Lateness counts from the planned end: 19:12 less 19:00.
  expect(nowAndNext("19:12", [{ ...first, status: "live" }, ...others])).toMatchObject({ now: "1", lateMinutes: 12 });
});

test("the live timing goes before the clock, and a stage that is ahead isn't late", () => {
  // By the clock, 21:30 would be the third set; the server's cue ids overrule that, and -3 is
  // raised to 0.
  const stage = { stage_id: 1, state: "running", current_cue_id: 1, next_cue_id: 2, lateness_minutes: -3 };
  const cues = [{ cue_id: 1, projected_end: at("19:40") }];
  expect(nowAndNext("21:30", SETS, { stages: [stage], cues })).toEqual({
    now: "1",
    next: "2",
    restFrom: "2",
    lateMinutes: 0,
    // The second set starts before the first has ended.
    changeoverMinutes: 0,
    tracking: true,
  });
});

test.each([
  ["by the clock", {}],
  ["by a server that names the changeover", { state: "running", current_cue_id: 1, next_cue_id: 9 }],
  ["by a server that names the act", { state: "running", current_cue_id: 1, next_cue_id: 2 }],
])("the rest of a late stage's day begins with the changeover before the next act: %s", (_, stage) => {
  const [first, ...others] = SETS;
  const changeover = cue(9, "19:00", "19:20", { kind: "changeover" });
  // Cue 7 was never called, but it starts before the current set, so the rest of the day must not
  // begin with it.
  const cues = [cue(7, "17:00", "17:30"), { ...first, status: "live" }, changeover, ...others];
  const timing = { stages: [{ stage_id: 1, ...stage }] };
  expect(nowAndNext("19:12", cues, timing)).toMatchObject({ now: "1", next: "2", restFrom: "9" });
});

test("a changeover isn't what comes next, nor is a set that is skipped", () => {
  const cues = [
    SETS[0]!,
    cue(9, "19:00", "19:20", { kind: "changeover" }),
    cue(8, "19:20", "19:30", { status: "skipped" }),
    ...SETS.slice(1),
  ];
  // The changeover is the next cue by time. The search goes on from it past the skipped set to cue
  // 2, and 19:00 to 19:30 makes the 30 minutes.
  expect(nowAndNext("18:30", cues)).toMatchObject({ now: "1", next: "2", changeoverMinutes: 30 });
});
