// Choosing among an event's ticket types, table types and time slots. All three share one range of ids.
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useEvent } from "@/kernel/events/event-query";
import { dayAt } from "@/kernel/events/event-time";
import { Field, type FieldProps } from "@/kit/form/Field";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { Select } from "@/kit/select/Select";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { RetryPanel } from "@/kit/status/RetryPanel";
import { TimeSlotGroupSelector } from "./picker/TimeSlotGroupSelector";
import { useTicketChoices, type ChoiceLabel, type TicketScope } from "./picker/useTicketChoices";
import { firstDayToCome, slotDayLabel } from "./slot-groups";
import type { TicketType } from "./ticket-type";

interface TicketPickerProps extends TicketScope {
  /** The id; "" for none, and while a group's day and time are still to be chosen. */
  value: string;
  /**
   * `type` is looked up by the id among the loaded types, so it is undefined when nothing is
   * chosen.
   */
  onChange: (id: string, type?: TicketType) => void;
  id?: string;
  ariaLabel?: string;
  placeholder?: string;
  /**
   * Clearing reaches `onChange` as "", not as undefined.
   */
  isClearable?: boolean;
  disabled?: boolean;
}

/** One type or table, or one slot by its group, day and time. Nobody is booked into a day that is over. */
export function TicketPicker({ eventId, withTables, filter, value, onChange, ...select }: TicketPickerProps) {
  const { t } = useTranslation();
  const { types, choices, isLoading, hasFailed, retry } = useTicketChoices({ eventId, withTables, filter });
  // Holds the group and day between the first select and the last. The caller's value is "" all
  // that time, so it can't say how far the user has come.
  const [halfway, setHalfway] = useState<{ group?: string; day?: string }>({});
  const timeZone = useEvent(eventId).data?.timezone;
  // Earlier days are left out of the day list, except the chosen one, so an existing booking still
  // shows its day.
  const firstDay = firstDayToCome(timeZone);
  // A chosen id wins over the halfway group. The group's own value is looked up among `ids` as
  // well, so it has to be one of them for the group to stay selected.
  const choice = choices.find(({ ids }) => ids.includes(value || (halfway.group ?? "")));
  // With a slot chosen, its day is the one that contains it; before that, the day comes from
  // `halfway`.
  const day = choice?.days?.find((each) =>
    value ? each.times.some((time) => time.value === value) : each.value === halfway.day,
  );

  // The one way out for all three selects, which keeps `halfway` and the caller's value in step.
  // Choosing a group and then a day reports "" both times and remembers the stop; choosing a time
  // reports the slot's id and, by the default, empties `halfway`.
  function choose(id = "", stop: typeof halfway = {}): void {
    setHalfway(stop);
    onChange(
      id,
      types.find((type) => type.id === id),
    );
  }

  if (hasFailed) return <RetryPanel onRetry={retry} />;
  return (
    <div className="tw:grid tw:grid-cols-2 tw:gap-2">
      <Select
        {...select}
        className="tw:col-span-2"
        isDropdownSearchable={choices.length > 10}
        isLoading={isLoading}
        options={choices}
        value={choice}
        onChange={(next) => {
          // A plain type or table is final at once, and a cleared select ends here too, with "". A
          // group only opens the day and time. Picking the same group again does nothing, as it
          // would otherwise throw away the day and time already chosen.
          if (!next?.days) choose(next?.value);
          else if (next.value !== choice?.value) choose("", { group: next.value });
        }}
      />
      {choice?.days && (
        <>
          <Select
            ariaLabel={t("ticketPicker.day")}
            placeholder={t("ticketPicker.day")}
            disabled={select.disabled}
            options={choice.days.filter((each) => each === day || each.value >= firstDay)}
            noOptionsMessage={t("ticketPicker.over", { day: slotDayLabel(dayAt(timeZone)) })}
            value={day}
            onChange={(next) => next?.value !== day?.value && choose("", { group: choice.value, day: next?.value })}
          />
          <Select
            ariaLabel={t("time")}
            placeholder={t("time")}
            disabled={select.disabled || !day}
            options={day?.times ?? []}
            value={day?.times.find((time) => time.value === value)}
            onChange={(time) => choose(time?.value)}
          />
        </>
      )}
    </div>
  );
}

type TicketFieldProps = FieldProps<string> & TicketScope & Pick<TicketPickerProps, "placeholder" | "disabled">;

/** `TicketPicker` in a form. */
export const TicketField = ({ eventId, withTables, filter, placeholder, disabled, ...frame }: TicketFieldProps) => (
  <Field {...frame}>
    {({ id, value, set }) => (
      <TicketPicker
        {...{ id, eventId, withTables, filter, placeholder, disabled }}
        isClearable={!frame.required}
        value={value ?? ""}
        onChange={set}
      />
    )}
  </Field>
);

type TicketsFieldProps = FieldProps<string[]> &
  TicketScope & {
    /**
     * Required here because it also names the fieldset for screen readers.
     */
    label: string;
    /** Names a checkbox that chooses everything at once. */
    allLabel?: string;
    /** In place of the usual names, which tell only what is off sale. */
    labelOf?: ChoiceLabel;
    /**
     * Set on the fieldset, through which the browser disables the native controls inside.
     */
    disabled?: boolean;
  };

/** The ids of any number of types, tables and slots. A group counts whole until it is narrowed to days and times. */
export function TicketsField(props: TicketsFieldProps) {
  // What belongs to the choices is taken out, so that `frame` holds just what `Field` is given.
  const { eventId, withTables, withEveryType, filter, allLabel, labelOf, disabled, ...frame } = props;
  const { t } = useTranslation();
  const scope = { eventId, withTables, withEveryType, filter };
  const { choices, isLoading, hasFailed, retry } = useTicketChoices(scope, labelOf);
  // Slots of groups are in here one by one: a type 241 and a group of three give four ids. The
  // checkbox for everything is checked when the value has them all, half-checked when it has
  // something but not all, and writes either this list or an empty one over the whole value.
  const all = choices.flatMap(({ ids }) => ids);
  return (
    <Field {...frame}>
      {({ id, value, set }) => (
        <fieldset
          id={id}
          aria-label={frame.label}
          disabled={disabled}
          className="tw:flex tw:min-w-0 tw:flex-col tw:gap-2"
        >
          {hasFailed && <RetryPanel onRetry={retry} />}
          {isLoading && <LoadingPanel />}
          {!hasFailed && !isLoading && !choices.length && <p className="tw:text-ink-soft">{t("ticketPicker.none")}</p>}
          {allLabel && choices.length > 1 && (
            <TwCheckbox
              label={allLabel}
              checked={all.every((each) => value?.includes(each))}
              indeterminate={!!value?.length && !all.every((each) => value.includes(each))}
              className="tw:self-start"
              onChange={({ target }) => set(target.checked ? all : [])}
            />
          )}
          <TimeSlotGroupSelector choices={choices} value={value ?? []} onChange={set} />
        </fieldset>
      )}
    </Field>
  );
}
