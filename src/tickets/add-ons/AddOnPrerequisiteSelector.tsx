/*
 * Lets an organiser pick ticket types, time slots and table types as one flat list of ids. The
 * list belongs to the host: every control works out a complete new list with `exchanger` and
 * reports it through `onChange`. Plain types get a checkbox each, while slots of one group share a
 * checkbox that opens a choice of days and times. Which days and times appear chosen is derived
 * from the ids on each render; the only state kept here is whether a group shows day rows although
 * all its slots are chosen.
 */
import { useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { useLocale } from "@/kernel/format/useLocale";
import { Hint } from "@/kit/popups/Hint";
import { Select } from "@/kit/select/Select";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { RowButton } from "../form/RowButton";
import { slotDayKey, slotDayLabel, slotsByGroup, slotTimeNamer } from "../slot-groups";
import type { PrerequisiteOption } from "./add-on-values";

interface Selection {
  value: string[];
  onChange: (ids: string[]) => void;
}

interface Props extends Selection {
  tickets: PrerequisiteOption[];
  /** Left out where tables aren't offered. */
  tables?: PrerequisiteOption[];
}

const idsOf = (options: readonly { value: string }[]) => options.map(({ value }) => value);

/** Takes some options out of the selection and puts others in; the rest stays. */
const exchanger =
  ({ value, onChange }: Selection) =>
  (removed: PrerequisiteOption[], added: readonly { value: string }[] = []) => {
    // Added ids are taken out first as well, so that one already selected isn't listed twice. From
    // a, b, c, removing b and adding c and d leaves a, and the result is a, c, d.
    const gone = new Set(idsOf([...removed, ...added]));
    // Removal and addition must go out in one call. Two calls in a row would both start from the
    // same `value`, and the second would undo the first.
    onChange([...value.filter((id) => !gone.has(id)), ...idsOf(added)]);
  };

/** The ticket types, time slots and table types whose holders may buy an add-on. */
export function AddOnPrerequisiteSelector({ tickets, tables, ...selection }: Props) {
  const { t } = useTranslation("events");
  const exchange = exchanger(selection);
  // One box can stand for several options. It is ticked as soon as one of them is selected, so a
  // click on a partly chosen group clears it, and the next click selects all of it.
  const checkbox = (label: string, options: PrerequisiteOption[]) => (
    <TwCheckbox
      key={options[0]?.value}
      label={label}
      checked={options.some(({ value }) => selection.value.includes(value))}
      onChange={({ target }) => exchange(options, target.checked ? options : [])}
    />
  );
  // Slots are left out of the plain boxes because their group has one. An empty `tables` list
  // shows a hint, while a missing one drops the column.
  return (
    <div className="tw:flex tw:flex-wrap tw:gap-x-6 tw:gap-y-4">
      <Choices title={t("addons.ticketType")} className="tw:grow-2 tw:basis-64">
        {tickets.filter((ticket) => !ticket.slotGroupName).map((ticket) => checkbox(ticket.label, [ticket]))}
        {[...slotsByGroup(tickets)].map(([name, slots]) => (
          <div key={name} className="tw:flex tw:flex-col tw:gap-2">
            {checkbox(name, slots)}
            <SlotChoice slots={slots} {...selection} />
          </div>
        ))}
        {!tickets.length && <Hint text={t("addons.noTicketTypesAvailable")} />}
      </Choices>
      {tables && (
        <Choices title={t("addons.tableType")} className="tw:grow tw:basis-40">
          {tables.map((table) => checkbox(table.label, [table]))}
          {!tables.length && <Hint text={t("addons.noTableTypesAvailable")} />}
        </Choices>
      )}
    </div>
  );
}

function Choices({ title, className, children }: { title: string; className: string; children: ReactNode }) {
  return (
    <fieldset className={`tw:flex tw:min-w-0 tw:flex-col tw:gap-2.5 ${className}`}>
      <legend className="tw:mb-2 tw:text-sm tw:font-medium">{title}</legend>
      {children}
    </fieldset>
  );
}

/** The days and times of one group, while any of its slots is chosen. */
function SlotChoice({ slots, ...selection }: Selection & { slots: PrerequisiteOption[] }) {
  const { t } = useTranslation("events");
  const locale = useLocale();
  const exchange = exchanger(selection);
  const isChosen = (slot: PrerequisiteOption) => selection.value.includes(slot.value);
  // A day picked from "All" keeps its row even when it is the group's only day, or its times could never be narrowed.
  const [showsDays, setShowsDays] = useState(false);
  // This return has to stay below the hooks, which must run in the same order on every render.
  if (!slots.some(isChosen)) return null;

  const nameTime = slotTimeNamer(
    slots.map(({ label }) => label),
    locale,
  );
  const dayOf = (slot: PrerequisiteOption) => slotDayKey(slot.slotStartDate ?? "");
  const all = { value: "all", label: t("common:all"), slots };
  // Each day occurs once, ordered by its key as text, and carries its slots so that a choice of
  // the day can be exchanged as a whole.
  const days = [...new Set(slots.map(dayOf))].toSorted().map((day) => ({
    value: day,
    label: slotDayLabel(day, locale),
    slots: slots.filter((slot) => dayOf(slot) === day),
  }));
  // Days without a chosen slot. A day that has its own row is left out, so no two rows can show
  // the same day.
  const openDays = days.filter((day) => !day.slots.some(isChosen));
  // `current` is what the select stands for now: all slots, one day, or null for the extra select
  // that adds a day.
  const daySelect = (current: typeof all | null, offered: (typeof all)[]) => (
    <Select
      size="sm"
      ariaLabel={t("slotSelectors.selectDay")}
      placeholder={t("slotSelectors.selectDay")}
      options={[all, ...offered]}
      value={current}
      className="tw:w-44 tw:shrink-0"
      onChange={(day) => {
        // Clearing the select or picking the same day again changes nothing; otherwise times
        // already narrowed would be widened to the whole day.
        if (!day || day.value === current?.value) return;
        setShowsDays(day !== all);
        // The slots of the old choice make way for those of the new one. Going from day 1 to day 3
        // leaves a row for day 2 alone, while "All" brings in every slot of the group.
        exchange(current?.slots ?? [], day.slots);
      }}
    />
  );
  if (slots.every(isChosen) && !showsDays) return <div className="tw:pl-7">{daySelect(all, days)}</div>;

  return (
    <div className="tw:flex tw:flex-col tw:gap-2 tw:pl-7">
      {days
        .filter((day) => !openDays.includes(day))
        .map((day) => {
          // The slot's id and date stay, and only the label is shortened to its time within the
          // day.
          const times = day.slots.map((slot) => ({ ...slot, label: nameTime(slot.slotStartDate ?? "", slot.label) }));
          // A fully chosen day shows no times, just the placeholder for all slots. The next pick
          // therefore narrows it: with 10:00, 12:00 and 14:00 all chosen, picking 12:00 leaves
          // only that one. Clearing the times takes out the whole day, and its row goes with it.
          return (
            <div key={day.value} className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
              {daySelect(day, [day, ...openDays])}
              <Select
                isMulti
                size="sm"
                ariaLabel={t("slotSelectors.selectTime")}
                placeholder={t("slotSelectors.allTimeSlots")}
                options={times}
                value={times.every(isChosen) ? [] : times.filter(isChosen)}
                className="tw:min-w-0 tw:flex-1 tw:basis-32"
                onChange={(chosen) => exchange(day.slots, chosen)}
              />
              <RowButton
                icon="trash"
                label={t("tickets.removeNamed", { name: day.label })}
                onClick={() => exchange(day.slots)}
              />
            </div>
          );
        })}
      {openDays.length > 0 && daySelect(null, openDays)}
    </div>
  );
}
