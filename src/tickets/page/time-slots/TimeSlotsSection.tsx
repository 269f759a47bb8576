/*
 * Shows an event's time slots one group and one day at a time, with ways to create, edit, switch
 * on or off, and remove them. The ticket types from the query are narrowed to time slots, sorted
 * and grouped; the group and day in view are then derived on each render from the last choice and
 * from what still exists. A removal is confirmed first, then fixes the current view as the choice,
 * then goes to `useTimeSlotRemoval`, which reloads the inventory and reads back which ids that
 * choice still shows. The selects are disabled meanwhile, so the watched choice stays put.
 */
import type { UseQueryResult } from "@tanstack/react-query";
import { useQueryClient } from "@tanstack/react-query";
import { useMemo, useState } from "react";
import { useTranslation } from "react-i18next";
import { asyncComponent } from "@/kernel/async-component";
import type { Event } from "@/kernel/events/event";
import { dayAt, isEventCancelled } from "@/kernel/events/event-time";
import { useLocale } from "@/kernel/format/useLocale";
import { ActionsMenu } from "@/kit/actions/ActionsMenu";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { LoadState } from "@/kit/status/LoadState";
import { Select } from "@/kit/select/Select";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { sentenceList } from "@/kit/values/sentence-list";
import { eventTicketsInventoryWalkthrough } from "@/kit/walkthrough/definitions/tickets";
import { refreshInventory } from "../../inventory-queries";
import { slotDayKey, slotDayLabel, slotsByGroup, slotTimeNamer } from "../../slot-groups";
import { SlotDaysNotice } from "../../SlotDaysNotice";
import { isTimeSlot, type TicketType } from "../../ticket-type";
import { useDeletionEffects } from "../../useDeletionEffects";
import { CreateButton, InventoryCard, InventoryEmpty } from "../InventoryCard";
import { useTypeActions } from "../useTypeActions";
import { useTimeSlotRemoval } from "./useTimeSlotRemoval";

/**
 * The dynamic import lets a bundler keep the table in a chunk of its own; the callback picks the
 * named export out of the loaded module.
 */
const TimeSlotsTable = asyncComponent(async () => (await import("./TimeSlotsTable")).TimeSlotsTable);

const startOf = (slot: TicketType) => slot.slotStartDate ?? "";
const dayOf = (slot: TicketType) => slotDayKey(startOf(slot));
/**
 * Keeps a choice only while it is still on offer. Passing `undefined` as `other` triggers the
 * default, so a failed search for a better candidate ends at the first entry, and an empty list
 * gives an empty string.
 */
const chosenOr = (chosen: string, all: string[], other = all[0]) => (all.includes(chosen) ? chosen : (other ?? ""));

/** The slots of one group on one day, with the ways to remove a slot, a day or the group. */
export function TimeSlotsSection({ event, query }: { event: Event; query: UseQueryResult<TicketType[]> }) {
  const { t } = useTranslation("events", { keyPrefix: "ticket.timeSlots" });
  const { t: text } = useTranslation("events");
  const locale = useLocale();
  const client = useQueryClient();
  const { confirm, dialog } = useConfirm();
  const effectsOf = useDeletionEffects(event.id);
  // The order is settled once here: neither `days` nor `slotsOn` sorts again. The memo keeps the
  // array identical between renders until the query data changes, which in turn keeps `groups`
  // from being rebuilt.
  const all = useMemo(
    () => query.data?.filter(isTimeSlot).toSorted((a, b) => startOf(a).localeCompare(startOf(b))) ?? [],
    [query.data],
  );
  const groups = useMemo(() => slotsByGroup(all), [all]);
  // An unknown group or a day without slots gives an empty list. The removal relies on that: for a
  // date or a group, an empty list is the sign that everything has gone.
  const slotsOn = (group: string, day: string) => groups.get(group)?.filter((slot) => dayOf(slot) === day) ?? [];

  // Holds what was picked, which may no longer exist or may not have been picked yet. Rendering
  // uses the derived `group` and `day` below instead, so no effect has to repair the state after a
  // reload.
  const [chosen, setChosen] = useState({ group: "", day: "" });
  const group = chosenOr(chosen.group, [...groups.keys()]);
  const days = [...new Set(groups.get(group)?.map(dayOf))];
  const today = dayAt(event.timezone);
  // Without a valid choice, the first day that is not in the past opens. With days 2031-05-14 and
  // 2031-05-20 and today 2031-05-16, that is the 20th; once both are past, `find` yields nothing
  // and the 14th is shown. Switching groups carries the day over, and this same fallback applies
  // if the new group lacks it.
  const day = chosenOr(
    chosen.day,
    days,
    days.find((each) => each >= today),
  );
  const date = slotDayLabel(day, locale);

  const actions = useTypeActions({ event, kind: "ticket", types: all });
  // A removal watches the group and day that it was started on, also once the table has moved on to others.
  const removal = useTimeSlotRemoval(
    event.id,
    () => refreshInventory(client, event.id, ["tickets", "addons", "slotGroups"]),
    () => slotsOn(chosen.group, chosen.day).map(({ id }) => id),
  );
  // A cancelled event blocks creating, editing and removing, but the two selects look at
  // `removal.isDeleting` alone, so its slots can still be browsed.
  const isLocked = removal.isDeleting || isEventCancelled(event);
  const create = { label: t("create"), disabled: isLocked, onClick: actions.createSlots };

  // Shared path of all three removals. `slots` serves only to describe the consequences in the
  // dialog; what is really deleted is decided by the `remove` callback, so the two must cover the
  // same slots.
  async function removeIfConfirmed(title: string, slots: readonly TicketType[], remove: () => Promise<void>) {
    const message = sentenceList(text("common:thisActionCannotBeUndone"), ...effectsOf(slots.map(({ id }) => id)));
    if (!(await confirm({ title, message, confirmLabel: t("delete.slotAction"), tone: "danger" }))) return;
    // The removal reads `chosen`, not the derived values, so the view must be written into it
    // before the request starts. Had the user never touched the selects, the watch would otherwise
    // look at a group and day that are not the ones on screen and could take the slots for gone.
    setChosen({ group, day });
    await remove();
  }
  const nameTime = slotTimeNamer(groups.get(group)?.map(({ displayName }) => displayName) ?? [], locale);
  const removeSlot = (slot: TicketType) =>
    removeIfConfirmed(t("delete.confirmSlot", { group, time: nameTime(startOf(slot), slot.displayName) }), [slot], () =>
      removal.deleteSlots([slot.id]),
    );
  // A date is removed across all groups, so the slots for the warning come from `all` and not from
  // the group in view.
  const removeDate = () => {
    const slots = all.filter((slot) => dayOf(slot) === day);
    return removeIfConfirmed(t("delete.confirmDate", { date }), slots, () => removal.deleteDate(day, date));
  };
  // The slots shown under one name may carry several group ids, and each needs its own request.
  // Slots with ids 7, 7, none and 8 give "7" and "8": the empty array drops the missing id and the
  // set drops the repeat.
  const removeGroup = () =>
    removeIfConfirmed(t("delete.confirmGroup", { group }), groups.get(group) ?? [], () =>
      removal.deleteGroup(
        [...new Set(groups.get(group)?.flatMap((slot) => slot.slotGroupId?.toString() ?? []))],
        group,
      ),
    );

  // The count and the empty state go by all time slots, not by the filtered view. The short create
  // button in the header appears only when there are slots, because the empty state brings its
  // own.
  return (
    <InventoryCard
      title={text("eventTickets.timeSlotsTitle")}
      icon="upcoming"
      anchor={eventTicketsInventoryWalkthrough.anchors.timeSlots}
      count={all.length}
      actions={all.length > 0 && event.flagTimeSlotsEnabled && <CreateButton {...create} isShort />}
    >
      <LoadState
        of={query}
        isEmpty={() => all.length === 0}
        empty={
          <InventoryEmpty
            title={t("emptyTitle")}
            description={t("emptyMessage")}
            actions={<CreateButton {...create} />}
          />
        }
      >
        {() => (
          <>
            <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:px-4 tw:pb-4 tw:md:px-5">
              <Select
                size="sm"
                ariaLabel={t("group")}
                className="tw:w-full tw:sm:w-56"
                disabled={removal.isDeleting}
                options={[...groups.keys()].map((name) => ({ value: name, label: name }))}
                value={{ value: group, label: group }}
                onChange={(option) => option && setChosen({ group: option.value, day })}
              />
              <Select
                size="sm"
                ariaLabel={t("day")}
                className="tw:w-40 tw:grow tw:sm:w-48 tw:sm:grow-0"
                disabled={removal.isDeleting}
                options={days.map((value) => ({ value, label: slotDayLabel(value, locale) }))}
                value={{ value: day, label: date }}
                onChange={(option) => option && setChosen({ group, day: option.value })}
              />
              <ActionsMenu
                trigger={
                  <Button
                    variant="tertiary"
                    size="sm"
                    className="tw:ml-auto"
                    disabled={isLocked}
                    isLoading={removal.isDeleting && removal.pendingScope !== "slots"}
                    endIcon={<Icon name="caret-down" size={14} />}
                  >
                    {t("delete.more")}
                  </Button>
                }
                items={[
                  { key: "date", variant: "danger", label: t("delete.dateAction", { date }), onClick: removeDate },
                  { key: "group", variant: "danger", label: t("delete.groupAction", { group }), onClick: removeGroup },
                ]}
              />
            </div>
            <SlotDaysNotice event={event} types={all} className="tw:mx-4 tw:mb-4 tw:md:mx-5" />
            <TimeSlotsTable
              event={event}
              slots={slotsOn(group, day)}
              removingIds={removal.pendingSlotIds}
              busyId={actions.busyId}
              disabled={isLocked}
              onAction={(action, slot) => {
                // This group stays in view, also where another one is the first afterwards.
                setChosen({ group, day });
                actions.run(action, slot);
              }}
              onRemove={removeSlot}
            />
          </>
        )}
      </LoadState>
      {actions.dialogs}
      {dialog}
    </InventoryCard>
  );
}
