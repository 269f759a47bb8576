/*
 * Narrows an e-mail's ticket holders to chosen time slots. slotsOf first turns ticket types into
 * flat slots of group, date and time; the component then offers the distinct values of these as
 * choices, one row per filter. The rows live in the composer's form under slotFilters, and
 * matchingSlotIds decides both the count in the hint and whether the rows are valid.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { MultiSelectField } from "@/kit/form/fields";
import { RowsField } from "@/kit/form/RowsField";
import { useForm } from "@/kit/form/useForm";
import { slotDayKey, slotTimeKey, slotTimeLabel } from "@/tickets/slot-groups";
import { isTimeSlot, type TicketType } from "@/tickets/ticket-type";
import { ANY_SLOT, matchingSlotIds, type EmailDraft, type Slot, type SlotFilter } from "./email-draft";

/** None for an event without time slots. A plain type beside them is a group of its own, so its holders can be reached. */
export function slotsOf(types: TicketType[]): Slot[] {
  if (!types.some(isTimeSlot)) return [];
  // A type without a group name goes under its own display name, and a missing start is read as an
  // empty text.
  return types.map(({ id, displayName, slotGroupName, slotStartDate }) => ({
    id,
    group: slotGroupName || displayName,
    date: slotDayKey(slotStartDate ?? ""),
    time: slotTimeKey(slotStartDate ?? ""),
  }));
}

export function TimeSlotTicketFilter({ slots }: { slots: Slot[] }) {
  const { t } = useTranslation("events", { keyPrefix: "emailTicketHolders.slotFilter" });
  const format = useFormat();
  const { slotFilters } = useForm<EmailDraft>().values;
  // With the single open row of a new draft every slot matches, so 4 slots give 4 of 4.
  const count = matchingSlotIds(slots, slotFilters).length;
  // Each value is offered once and empty ones are dropped. Sorting comes before labelling, so the
  // order follows the keys, not the translated or formatted labels.
  const optionsOf = (key: keyof SlotFilter, labelOf = (value: string) => value) =>
    [...new Set(slots.map((slot) => slot[key]))]
      .filter(Boolean)
      .toSorted()
      .map((value) => ({ value, label: labelOf(value) }));
  const groups = optionsOf("group");
  const dates = optionsOf("date", (day) => format.day(day));
  // The fixed day only completes the date and time that slotTimeLabel is given.
  const times = optionsOf("time", (time) => slotTimeLabel(`2000-01-01 ${time}`));
  return (
    <RowsField
      name="slotFilters"
      label={t("title")}
      hint={t("matches", { count, total: slots.length })}
      check={(filters) => !matchingSlotIds(slots, filters).length && t("noMatch")}
      newRow={ANY_SLOT}
      addLabel={t("add")}
      min={1}
    >
      {(at) => (
        <>
          <MultiSelectField
            name={`${at}.group`}
            ariaLabel={t("groups")}
            placeholder={t("allGroups")}
            options={groups}
          />
          <MultiSelectField name={`${at}.date`} ariaLabel={t("dates")} placeholder={t("allDates")} options={dates} />
          <MultiSelectField name={`${at}.time`} ariaLabel={t("times")} placeholder={t("allTimes")} options={times} />
        </>
      )}
    </RowsField>
  );
}
