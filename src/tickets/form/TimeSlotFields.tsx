/*
 * Turns a plan of days, hours and slot length into the time slots of a new type; for a stored slot
 * it shows just the times and the group. The user's picks are local state in chosen, planTimeSlots
 * completes them with the event's dates, and the form receives the resulting slots. The day, time
 * and length controls go through replan, which merges the pick, plans again and overwrites
 * timeSlots. Edits made in the slot list are lost with that, so leaving the group name checks for
 * them first.
 */
import { useId, useState } from "react";
import { FigureInput } from "@/kernel/form/FigureInput";
import { isSame } from "@/kernel/form/form-values";
import { readDate, toDayText } from "@/kernel/format/dates";
import { DatePicker } from "@/kit/date-picker/DatePicker";
import { FormControl } from "@/kit/form/FormControl";
import { TimePicker } from "@/kit/date-picker/TimePicker";
import { TextField } from "@/kit/form/TextField";
import { TagsField } from "@/kit/form/fields";
import { Field, FieldRow } from "@/kit/form/Field";
import { useEventTicketsQuery } from "../inventory-queries";
import { slotDayKey } from "../slot-groups";
import { DateField, FlagField, Setting } from "./fields";
import type { TicketFormContext } from "./ticket-form-context";
import { buildTimeSlots, latestHours, planTimeSlots, type TimeSlotPlan } from "./time-slots";
import { TimeSlotList } from "./TimeSlotList";
import { useTicketFields } from "./useTicketFields";

/** Sells a new type as time slots, or edits the group and times of a stored slot. */
export function TimeSlotFields({ context }: { context: TicketFormContext }) {
  const { t, values, change } = useTicketFields();
  const id = useId();
  const [chosen, setChosen] = useState<Partial<TimeSlotPlan>>({});
  // Only a new type looks for a group to join. The typed name is trimmed, so "Tour " finds the
  // group "Tour", but upper and lower case must match.
  const joined = values.id
    ? undefined
    : context.timeSlotGroups.find(({ groupName }) => groupName === values.slotGroupName.trim());
  const tickets = useEventTicketsQuery(context.eventId).data ?? [];
  /** A group may have slots for adults and for children. */
  const planOf = (group: string) => {
    const slots = tickets.filter(({ slotGroupName }) => slotGroupName === group.trim());
    const timesOf = (some: typeof slots) =>
      some.map(({ slotStartDate, slotEndDate }) => ({ start: slotStartDate ?? "", end: slotEndDate ?? "" }));
    const own = slots.filter(({ displayName }) => displayName === values.displayName.trim());
    const ownDays = timesOf(own).map(({ start }) => slotDayKey(start));
    // The three parts look at different slots of the group. groupTimes leaves out those that are
    // switched off, with a missing active counting as on. lastDay uses just the slots that bear
    // this type's display name, so the children's slots don't count for the adults' type; it is
    // undefined when there are none. groupHours takes in the whole group, switched off or not.
    return {
      groupTimes: timesOf(slots.filter(({ active }) => active !== false)),
      lastDay: ownDays.toSorted().at(-1),
      groupHours: latestHours(timesOf(slots)),
    };
  };
  const planFor = (choice: Partial<TimeSlotPlan>) =>
    planTimeSlots(context.eventStartDate, context.eventEndDate, choice);
  const plan = planFor(chosen);
  const { startTime, endTime, durationHours, durationMinutes } = plan;
  // The four figures are stored as a set. If the plan shows 10:00 to 18:00 and the user sets the
  // end to 17:00, the start of 10:00 and the length on screen become part of the choice too.
  const hours = { startTime, endTime, durationHours, durationMinutes };

  // Serves both the stored slot and the new type. On blur, the form's slots are compared with what
  // the current plan builds; if they are equal, planning again for the group just entered loses no
  // edit.
  const groupName = (
    <>
      <TextField
        name="slotGroupName"
        label={t("tickets.slots.groupName")}
        hint={joined && t("tickets.slots.groupExists")}
        list={`${id}-groups`}
        onBlur={() => {
          // Slots that were changed by hand stay.
          if (isSame(values.timeSlots, buildTimeSlots(plan, plan.days))) replan(planOf(values.slotGroupName));
        }}
        required
      />
      <datalist id={`${id}-groups`}>
        {context.timeSlotGroups.map((group) => (
          <option key={group.id}>{group.groupName}</option>
        ))}
      </datalist>
      <TagsField name="nestedGroups" label={t("tickets.slots.nestedGroups")} />
    </>
  );

  if (values.id && values.flagTicketHasTimeSlots)
    return (
      <FieldRow>
        <DateField name="checkInStart" label={t("common:startTime")} required />
        <DateField name="checkInEnd" label={t("common:endTime")} required />
        {groupName}
      </FieldRow>
    );
  // From here on the type is new and the event allows time slots. A stored type without slots
  // can't be switched to them here.
  if (values.id || !context.flagTimeSlotsEnabled) return null;

  // Being a hoisted declaration, it can be used by the blur handler above, although it stands
  // after the returns.
  function replan(changes: Partial<TimeSlotPlan>) {
    const choice = { ...chosen, ...changes };
    setChosen(choice);
    // Planned from choice and not read from plan, which keeps the old picks until the next render.
    const next = planFor(choice);
    change({ timeSlots: buildTimeSlots(next, next.days) });
  }

  return (
    <FlagField
      name="flagTicketHasTimeSlots"
      label={t("tickets.slots.enable")}
      description={t("tickets.slots.description")}
      onChange={(isOn) => {
        const slotGroupName = isOn ? values.slotGroupName || values.displayName : "";
        // Must run before replan: this empties timeSlots and replan fills them, so the reverse
        // order would end with no slots. The group name goes to planOf directly, because values
        // still holds the one from before this change.
        change({ flagTicketHasTimeSlots: isOn, timeSlots: [], slotGroupName, flagDifferentTime: false });
        if (isOn) replan(planOf(slotGroupName));
      }}
    >
      <FieldRow>{groupName}</FieldRow>
      <FormControl label={t("tickets.slots.days")} htmlFor={`${id}-days`}>
        <DatePicker
          id={`${id}-days`}
          selectsMultiple
          isClearable
          selectedDates={plan.days.flatMap((day) => readDate(day) ?? [])}
          onChange={(days) => replan({ days: days.map(toDayText) })}
        />
      </FormControl>
      <div className="tw:grid tw:grid-cols-2 tw:gap-4 tw:md:grid-cols-4">
        {(["startTime", "endTime"] as const).map((name) => (
          // The form holds no such values, but waits for a time that can't be read.
          <Field key={name} name={name} label={t(`common:${name}`)}>
            {({ id: fieldId }) => (
              <TimePicker
                id={fieldId}
                value={plan[name]}
                start={name === "endTime" ? plan.startTime : null}
                onChange={(time) => replan({ ...hours, [name]: time })}
              />
            )}
          </Field>
        ))}
        {(["durationHours", "durationMinutes"] as const).map((name) => (
          <FormControl key={name} label={t(`tickets.slots.${name}`)} htmlFor={id + name}>
            <FigureInput
              id={id + name}
              decimals={name === "durationHours" ? 2 : 0}
              value={plan[name]}
              onChange={(length) => replan({ ...hours, [name]: length })}
            />
          </FormControl>
        ))}
      </div>
      <Setting
        label={t("tickets.slots.continues")}
        isOn={plan.flagContinues}
        onChange={(flagContinues) => replan({ flagContinues })}
      />
      <Field name="timeSlots">{() => <TimeSlotList />}</Field>
    </FlagField>
  );
}
