/*
 * Runs parsed programme items through timeSlotsOf and then withFirstSets, the same path that gives
 * artists their set times.
 */
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { artists } from "./artists";
import { programmingItems, timeSlotsOf, withFirstSets } from "./programming-items";

/**
 * No kind is given, so the record's default, "stage_performance", is what lets these items pass as
 * sets.
 */
const set = (id: number, start_at: string, end_at?: string) =>
  parse(programmingItems.of, { id, start_at, end_at, participants: [{ talent_booking_id: 7 }] });

test("an artist has the day, time and length of their first set", () => {
  // Item 4 has a day but no time and is dropped. Items 2 and 3 start together, and the earlier in
  // the list stays, so the end is 00:45: 45 - 1410 + 1440 = 75 minutes.
  const slots = timeSlotsOf([
    set(1, "2027-06-13 20:00:00", "2027-06-13 21:00:00"),
    set(2, "2027-06-12 23:30:00", "2027-06-13 00:45:00"),
    set(3, "2027-06-12 23:30:00"),
    set(4, "2027-06-11"),
  ]);
  const [nightjar, other] = withFirstSets(
    [7, 8].map((id) => parse(artists.of, { id, set_time: "TBC" })),
    slots,
  );
  expect(nightjar).toMatchObject({ date: "2027-06-12T23:30", setTime: "23:30", setDuration: "75 min" });
  expect(other).toMatchObject({ setTime: "TBC" });
});
