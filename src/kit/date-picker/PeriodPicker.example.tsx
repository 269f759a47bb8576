/*
 * Keeps the period as one string, whether a preset's name or two days, and has `periodDays` turn
 * it into the days shown below the picker; each choice is also announced.
 */
import { useState } from "react";
import { announce } from "../status/announce";
import { periodDays } from "./period";
import { PeriodPicker } from "./PeriodPicker";

export default function PeriodPickerExample() {
  const [period, setPeriod] = useState("last30Days");
  const { from, to } = periodDays(period);
  function choose(chosen: string) {
    setPeriod(chosen);
    announce("The report now covers other days");
  }
  return (
    <div className="tw:flex tw:flex-col tw:gap-3 tw:sm:items-start">
      <PeriodPicker value={period} onChange={choose} />
      <p className="tw:text-sm tw:text-ink-soft">
        Asks the server for {from} to {to}.
      </p>
    </div>
  );
}
