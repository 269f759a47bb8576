/*
 * Lets a user narrow a group of time slots by day and then by time, while the parent holds the one
 * list of chosen slot ids. The days shown as picked are worked out from that list on each render.
 * An empty select stands for everything, but the list passed to onChange always spells the ids
 * out. The one piece of local state tells "nothing picked" from "everything picked", which look
 * the same in the ids.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Select } from "@/kit/select/Select";
import type { SlotDay } from "./useTicketChoices";

interface TimeSlotDaySelectorProps {
  days: SlotDay[];
  /** The ids of the chosen slots. */
  value: readonly string[];
  onChange: (ids: string[]) => void;
}

const idsOf = (day: SlotDay) => day.times.map(({ value }) => value);

/** Narrows a group of time slots to some days, and each day to some times. Where nothing is picked, all count. */
export function TimeSlotDaySelector({ days, value, onChange }: TimeSlotDaySelectorProps) {
  const { t } = useTranslation();
  const chosen = new Set(value);
  const timesOf = (day: SlotDay) => day.times.filter((time) => chosen.has(time.value));
  const isWhole = (day: SlotDay) => timesOf(day).length === day.times.length;
  // Having picked every day isn't "all days" yet: its times may be next.
  const [hasPicked, setHasPicked] = useState(false);
  // With every slot chosen and nothing picked yet, the select stays empty and shows its "all days"
  // placeholder. Otherwise a day counts as picked once one of its times is chosen.
  const picked = hasPicked || !days.every(isWhole) ? days.filter((day) => timesOf(day).length) : [];

  function pickDays(next: SlotDay[]): void {
    setHasPicked(next.length > 0);
    // A day that was already picked keeps its narrowed times, and a newly added one brings all of
    // its own. With one of Friday's three times chosen, adding Saturday gives that one plus
    // Saturday's.
    const keptOf = (day: SlotDay) => idsOf(day).filter((id) => !picked.includes(day) || chosen.has(id));
    onChange(next.length ? next.flatMap(keptOf) : days.flatMap(idsOf));
  }
  function pickTimes(day: SlotDay, ids: string[]): void {
    // Without this, choosing the last missing time would make every day whole and the rows would
    // vanish in the middle of editing.
    setHasPicked(true);
    // Clearing a day's times selects them all again, so the day stays picked; it is removed
    // through the day select.
    onChange([...value.filter((id) => !idsOf(day).includes(id)), ...(ids.length ? ids : idsOf(day))]);
  }

  return (
    <div className="tw:flex tw:w-full tw:flex-col tw:gap-2 tw:pl-6.5">
      <Select
        isMulti
        ariaLabel={t("ticketPicker.days")}
        placeholder={t("ticketPicker.allDays")}
        options={days}
        value={picked}
        onChange={pickDays}
      />
      {picked.map((day) => (
        <TimeSlotDayRow
          key={day.value}
          day={day}
          times={isWhole(day) ? [] : timesOf(day)}
          onChange={(ids) => pickTimes(day, ids)}
        />
      ))}
    </div>
  );
}

interface TimeSlotDayRowProps {
  day: SlotDay;
  /** None stands for all. */
  times: SlotDay["times"];
  onChange: (ids: string[]) => void;
}

function TimeSlotDayRow({ day, times, onChange }: TimeSlotDayRowProps) {
  const { t } = useTranslation();
  return (
    <Select
      isMulti
      label={day.label}
      placeholder={t("ticketPicker.allTimes")}
      options={day.times}
      value={times}
      onChange={(next) => onChange(next.map(({ value }) => value))}
    />
  );
}
