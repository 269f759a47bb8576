import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { fromFieldTime, toFieldTime } from "@/kernel/format/dates";
import { DatePicker } from "@/kit/date-picker/DatePicker";
import type { DatePickerValue } from "@/kit/date-picker/date-values";
import { Field, type FieldProps } from "@/kit/form/Field";
import { fromZonedInputValue, toZonedInputValue } from "./event-clock";

interface MomentFieldProps extends FieldProps<string | null> {
  /** For a moment that the lists show so. */
  onViewersClock?: boolean;
  /** When something ends: a day without a time then counts until its last minute. */
  isEnd?: boolean;
  /** As in `DatePicker`. */
  usualTime?: string;
  /** Of which day a time is until one is picked; today by default. */
  usualDay?: DatePickerValue;
}

/** A moment, typed as the clocks at the event show it. */
export function MomentField({ onViewersClock, isEnd, usualTime, usualDay, ...frame }: MomentFieldProps) {
  const { timezone } = useOpenEvent();
  return (
    <Field {...frame}>
      {({ id, value, set, leave }) => (
        <DatePicker
          id={id}
          isClearable
          isEnd={isEnd}
          usualTime={usualTime}
          usualDay={usualDay}
          value={onViewersClock ? toFieldTime(value) : toZonedInputValue(value, timezone)}
          onChange={(text) => set(onViewersClock ? fromFieldTime(text) : fromZonedInputValue(text, timezone))}
          onBlur={leave}
        />
      )}
    </Field>
  );
}
