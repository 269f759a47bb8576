/*
 * Shows the calendar with three entries and an extra button on each day. Whichever is pressed, its
 * title or date goes into the output above.
 */
import { useState } from "react";
import { Button } from "../actions/Button";
import { Icon } from "../icons/Icon";
import { EntryCalendar } from "./EntryCalendar";

/**
 * Keeps the year, the month and the hyphen after it, such as "2025-03-", so the entries fall in
 * the current month whenever the example is opened.
 */
const month = new Date().toISOString().slice(0, 8);
/**
 * A span of whole days, one with both times, and one without an end.
 */
const entries = [
  { id: "1", title: "Build days", start: `${month}08`, end: `${month}10`, color: "var(--tw-color-chart-2)" },
  { id: "2", title: "Sound check", start: `${month}11 14:00`, end: `${month}11 16:30`, note: "Main stage" },
  { id: "3", title: "Doors", start: `${month}11 18:00`, note: "Gates A and B" },
];

export default function EntryCalendarExample() {
  const [chosen, setChosen] = useState("Choose an entry or a day");
  return (
    <div className="tw:flex tw:flex-col tw:gap-2">
      <output>{chosen}</output>
      <EntryCalendar
        entries={entries}
        details={({ note }) => note}
        onOpen={({ title }) => setChosen(title)}
        dayAction={(day) => (
          <Button
            variant="ghost"
            size="icon-compact"
            aria-label={`Add on ${day}`}
            startIcon={<Icon name="plus" size={12} />}
            onClick={() => setChosen(day)}
          />
        )}
      />
    </div>
  );
}
