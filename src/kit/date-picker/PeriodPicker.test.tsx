/*
 * Checks that switching from a preset to one's own days passes on the preset's days: "today" on 2
 * January 2031 becomes that date twice.
 */
import { expect, test, vi } from "vitest";
import { showPiece } from "@/test/piece";
import { choose } from "@/test/screen";
import { PeriodPicker } from "./PeriodPicker";

test("own days start as those of the preset, counted from the report's today", async () => {
  const onChange = vi.fn();
  await showPiece(
    <PeriodPicker label="Period" value="today" presets={["today"]} today={new Date(2031, 0, 2)} onChange={onChange} />,
  );
  await choose("Period", /Custom|Choose/);
  expect(onChange).toHaveBeenCalledWith("2031-01-02..2031-01-02");
});
