/*
 * Shows the ticket choices as checkboxes over one flat list of chosen ids. A choice counts as
 * checked when at least one of its ids is in the list, so a partly chosen group is checked too.
 * The checkbox and the day selector both report through the same function, which swaps that
 * choice's ids and leaves the others alone.
 */
import { Fragment } from "react";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { TimeSlotDaySelector } from "./TimeSlotDaySelector";
import type { useTicketChoices } from "./useTicketChoices";

interface TimeSlotGroupSelectorProps {
  choices: ReturnType<typeof useTicketChoices>["choices"];
  value: readonly string[];
  onChange: (ids: string[]) => void;
}

/** A checkbox for each type and each group of slots; a checked group offers its days and times. */
export const TimeSlotGroupSelector = ({ choices, value, onChange }: TimeSlotGroupSelectorProps) =>
  choices.map(({ value: key, label, ids, days }) => {
    const own = new Set(ids);
    const chosen = value.filter((each) => own.has(each));
    // Ids outside this choice are kept, including those that belong to no choice shown; the new
    // ones go to the end, so the order of the list can change.
    const replace = (next: string[]) => onChange([...value.filter((each) => !own.has(each)), ...next]);
    return (
      <Fragment key={key}>
        <TwCheckbox
          label={label}
          checked={chosen.length > 0}
          className="tw:self-start"
          onChange={({ target }) => replace(target.checked ? ids : [])}
        />
        {days && chosen.length > 0 && <TimeSlotDaySelector days={days} value={chosen} onChange={replace} />}
      </Fragment>
    );
  });
