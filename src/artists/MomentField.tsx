import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { DatePicker } from "@/kit/date-picker/DatePicker";
import { Field, type FieldProps } from "@/kit/form/Field";
import { fromZonedInputValue, toZonedInputValue } from "./event-clock";

/** A moment, typed as the clocks at the event show it. */
export function MomentField(frame: FieldProps<string | null>) {
  const { timezone } = useOpenEvent();
  return (
    <Field {...frame}>
      {({ id, value, set, leave }) => (
        <DatePicker
          id={id}
          isClearable
          value={toZonedInputValue(value, timezone)}
          onChange={(text) => set(fromZonedInputValue(text, timezone))}
          onBlur={leave}
        />
      )}
    </Field>
  );
}
