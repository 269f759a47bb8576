/*
 * Shows the single, range and multiple forms of the date field beside a time field, with the
 * values held as state here. The doors field and the three small fields share one string, so that
 * a pick in any of them changes the text of all four, each in its own locale.
 */
import { useState } from "react";
import { DatePicker } from "./DatePicker";
import type { DateRange } from "./date-values";
import { FormControl } from "../form/FormControl";
import { TimePicker } from "./TimePicker";

export default function DatePickerExample() {
  const [doors, setDoors] = useState("2031-05-14T18:30:00");
  // An empty string is no day: "Required" shows until one is picked, and returns if the text is
  // emptied, because clearing sends "" again.
  const [day, setDay] = useState("");
  // Months count from zero, so this is 6 to 17 May. Clearing the field stores two nulls in place
  // of the dates.
  const [range, setRange] = useState<DateRange>([new Date(2031, 4, 6), new Date(2031, 4, 17)]);
  const [days, setDays] = useState([1, 2, 3, 5].map((date) => new Date(2031, 4, date)));
  const [time, setTime] = useState("23:00");
  return (
    <div className="tw:grid tw:gap-5 tw:md:grid-cols-2">
      <FormControl label="Doors open" htmlFor="doors" hint={doors} required>
        <DatePicker id="doors" value={doors} onChange={setDoors} minDate={new Date(2031, 4, 5)} isClearable />
      </FormControl>
      <FormControl label="Payment due" htmlFor="due" error={!day && "Required"}>
        <DatePicker id="due" placeholder="Choose a day" showTimeSelect={false} value={day} onChange={setDay} />
      </FormControl>
      <FormControl label="Report period" htmlFor="period">
        <DatePicker id="period" selectsRange range={range} onChange={setRange} isClearable />
      </FormControl>
      <FormControl label="Show days" htmlFor="days">
        <DatePicker id="days" selectsMultiple selectedDates={days} onChange={setDays} />
      </FormControl>
      <FormControl label="Curfew" htmlFor="curfew">
        <TimePicker id="curfew" value={time} onChange={setTime} />
      </FormControl>
      <div className="tw:grid tw:gap-2">
        {["en-US", "de", "ja"].map((locale) => (
          <DatePicker
            key={locale}
            size="sm"
            ariaLabel={locale}
            calendarLocale={locale}
            value={doors}
            onChange={setDoors}
          />
        ))}
      </div>
    </div>
  );
}
