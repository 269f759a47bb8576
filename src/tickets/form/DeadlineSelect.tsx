/*
 * Shows a deposit deadline's mode and its offset in minutes as one select, and turns the picked
 * option back into the two values. Offset options join both with a colon, while "none" and
 * "specific_time" stand alone.
 */
import { useTranslation } from "react-i18next";
import { Select } from "@/kit/select/Select";
import type { DepositDeadlineMode } from "../ticket-type";
import { isOffsetMode, refundDepositTimingOptions } from "./deposit";

interface DeadlineSelectProps {
  id: string;
  eventMinutes: number;
  mode: DepositDeadlineMode;
  /** Empty where the user types minutes of their own. */
  minutes: string;
  onChange: (mode: DepositDeadlineMode, minutes: string) => void;
}

/** By when a holder checks in to get the deposit back. */
export function DeadlineSelect({ id, eventMinutes, mode, minutes, onChange }: DeadlineSelectProps) {
  const { t } = useTranslation("events");
  const options = [
    { value: "none", label: t("tickets.refundDepositThroughoutEvent") },
    ...refundDepositTimingOptions(eventMinutes, mode, Number(minutes), t),
    { value: "specific_time", label: t("tickets.refundDepositSpecificTime") },
  ];
  const chosen = isOffsetMode(mode) ? `${mode}:${minutes}` : mode;

  function choose(value = "none") {
    // "after_start:30" gives the side "after_start" and the offset "30"; a value without a colon
    // leaves the offset empty. A cleared select or an unknown side becomes "none".
    const [side = "", offset = ""] = value.split(":");
    onChange(isOffsetMode(side) || side === "specific_time" ? side : "none", offset);
  }

  // Picking the current option again is ignored.
  return (
    <Select
      id={id}
      options={options}
      value={options.find(({ value }) => value === chosen)}
      onChange={(option) => option?.value !== chosen && choose(option?.value)}
    />
  );
}
