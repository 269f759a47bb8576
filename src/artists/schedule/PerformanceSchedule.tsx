/*
 * Puts the schedule page together: it reads the schedule once, narrows its days and sets by search
 * and filters, and gives the result to the timeline or the table. Selecting a set opens the
 * drawer, and the menus open the forms and dialogs, each of which is shown for as long as its
 * piece of state is set. Whoever may not manage the schedule gets the same views without the ways
 * to change anything. A notice above counts the overlapping pairs and leads to a table of them.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { useListAddress } from "@/kernel/lists/useListAddress";
import { useOpenRecord } from "@/kernel/lists/useOpenRecord";
import { useOpenRow } from "@/kernel/lists/useStaying";
import type { Actions } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { Select } from "@/kit/select/Select";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { FilterBar } from "@/kit/table/FilterBar";
import { searchFor } from "@/kit/values/typed-search";
import { scheduleWalkthrough } from "@/kit/walkthrough/definitions/artists";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useCollection } from "@/workspace/useCollection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { eventDays, type EventDayRecord } from "../event-days";
import type { TimeSlotRecord } from "../programming-items";
import type { ScheduleDay } from "./schedule-days";
import { useSchedule } from "./useSchedule";
import { EventDayFormModal } from "../EventDayFormModal";
import { PerformanceDeleteDialog } from "./PerformanceDeleteDialog";
import { PerformanceDrawer } from "./PerformanceDrawer";
import { PerformanceForm, type PerformanceStart } from "./PerformanceForm";
import { PerformanceTable } from "./PerformanceTable";
import { ScheduleTimeline } from "./ScheduleTimeline";
import { usePerformanceWrites } from "./usePerformanceWrites";
import { useScheduleFormat } from "./useScheduleFormat";
import { useScheduleMode } from "./useScheduleMode";

/** The sets on the event's stages, as a timeline or as a table. */
export function PerformanceSchedule() {
  const { t } = useTranslation("eventManagement", { keyPrefix: "schedule" });
  const { participant, permissions } = useWorkspace();
  const mayEdit = permissions.canManageSchedule;
  const { longDayText } = useScheduleFormat();
  const noun = useFormat().inSentence(participant.singular);
  const schedule = useSchedule();
  const { days, slots, stages, conflicts, performerLabel } = schedule;
  const removeDay = useCollection(eventDays).remove;
  const { updateTimeSlot, deleteTimeSlot } = usePerformanceWrites();

  // PerformanceForm looks for `day` and `stage` in the address under these same names, so that a
  // new set starts where one is looking. Rename them in both places.
  const { filterBar, filters, setFilters, isNarrowed } = useListAddress({
    filters: { day: "", stage: "", show: "" },
  }).controls;
  const [mode, setMode] = useScheduleMode();
  useWalkthrough(scheduleWalkthrough, { enabled: slots.length > 0 });
  const opened = useOpenRecord("performance");
  const open = useOpenRow(slots, opened.id);
  // Undefined while closed. An empty object opens a blank form, `performanceId` an existing
  // performance, and `start` a new one with a day and stage.
  const [form, setForm] = useState<{ performanceId?: string; start?: PerformanceStart }>();
  // "new" opens the form for a day that doesn't exist yet, since undefined already means closed.
  const [editedDay, setEditedDay] = useState<EventDayRecord | "new">();
  // The slot that waits for confirmation; nothing is deleted by setting it.
  const [deleted, setDeleted] = useState<TimeSlotRecord>();
  const question = useConfirm();

  const search = filterBar.search.value.trim();
  const isFound = searchFor(search);
  const stageOf = (slot: TimeSlotRecord) => stages.find(({ id }) => id === slot.stageId);
  // A set has to pass each filter that is set. The day is missing here because it is compared by
  // event day further down: a set after midnight carries the next date and would be lost from its
  // own day.
  const isShown = (slot: TimeSlotRecord) =>
    (!filters.stage || slot.stageId === filters.stage) &&
    (!filters.show || conflicts.has(slot.id)) &&
    isFound(performerLabel(slot), stageOf(slot)?.name, slot.setType, slot.notes);
  // The day filter is left out on purpose of this test: a chosen day alone still shows that day
  // whole, even with no sets.
  const isWhole = !search && !filters.stage && !filters.show;
  // Days without a match disappear only once something other than the day narrows the list. Of
  // three days with 5, 2 and 0 sets, all three are shown at first; a stage that is used on the
  // first day alone leaves one; choosing just the third day shows it empty.
  const shownDays = days
    .filter((day) => !filters.day || day.date === filters.day)
    .map((day) => (isWhole ? day : { ...day, slots: day.slots.filter(isShown) }))
    .filter((day) => isWhole || day.slots.length > 0);
  const shownSlots = shownDays.flatMap((day) => day.slots);

  // Cancelling ends it here. The removal isn't waited for once it is confirmed.
  async function askToRemove(day: EventDayRecord) {
    const name = longDayText(day.date);
    const request = { title: t("deleteDay.title", { day: name }), message: t("deleteDay.message") };
    if (await question.confirm({ ...request, confirmLabel: t("deleteDay.confirm"), tone: "danger" }))
      void removeDay(day);
  }

  // A day of the schedule may have no record of its own; then there is nothing to edit or delete,
  // and adding a performance is the one entry left. The day's own date goes into the new form,
  // whatever the day filter says.
  const dayMenu = ({ date: on, day }: ScheduleDay): Actions =>
    mayEdit
      ? [
          {
            label: t("actions.addPerformance"),
            // Without a stage filter this is an empty string, which matches no stage in the form.
            onClick: () => setForm({ start: { date: on, stageId: filters.stage } }),
          },
          day && { label: t("actions.editEventDay"), onClick: () => setEditedDay(day) },
          day && { label: t("deleteDay.confirm"), variant: "danger", onClick: () => void askToRemove(day) },
        ]
      : [];
  // Doesn't ask for permission itself: it is handed to the table just for those who may edit.
  const slotMenu = (slot: TimeSlotRecord): Actions => [
    { label: t("actions.edit"), onClick: () => setForm({ performanceId: slot.id }) },
    { label: t("deleteModal.confirm"), variant: "danger", onClick: () => setDeleted(slot) },
  ];

  // For a schedule without days, as distinct from `nothing` below, which is for days without a set
  // to show.
  const noDays = (
    <EmptyState
      iconName="calendar-2"
      title={t("timeline.emptyTitle")}
      description={t("timeline.emptyDescription")}
      actions={mayEdit && <Button onClick={() => setEditedDay("new")}>{t("actions.addEventDay")}</Button>}
    />
  );
  // Chooses the wording for an empty list. If day and stage are both set, the branch below shows
  // another text, so "byDay" is used for a day on its own.
  const emptied = filters.day ? "byDay" : filters.stage ? "byStage" : "all";
  // A search, the conflict filter, or day and stage together may simply be too narrow, so clearing
  // them is offered. Otherwise the place is really empty and a performance can be added. The blank
  // form gets no start, and so takes the filtered day or stage from the address.
  const nothing =
    search || filters.show || (filters.day && filters.stage) ? (
      <EmptyState
        title={t("empty.noMatchesTitle")}
        description={t("empty.noMatchesDescription")}
        actions={
          <Button variant="tertiary" onClick={filterBar.onClear}>
            {t("actions.clearFilters")}
          </Button>
        }
      />
    ) : (
      <EmptyState
        iconName="music"
        title={t("empty.title")}
        description={mayEdit && <span className="tw:whitespace-pre-line">{t(`empty.${emptied}`)}</span>}
        actions={mayEdit && <Button onClick={() => setForm({})}>{t("actions.addPerformance")}</Button>}
      />
    );

  // The days stand in for the data once it has been read, so `noDays` depends on them and not on
  // the number of sets. An unfiltered timeline is drawn even without any sets, whereas an empty
  // table gives way to `nothing`.
  return (
    <>
      <LoadState of={{ ...schedule.reading, data: schedule.reading.data && days }} empty={noDays}>
        {() => (
          <>
            <ConflictNotice
              conflicts={conflicts}
              shown={shownSlots}
              onInspect={() => {
                // The day and stage are cleared along with the switch, or conflicts outside them
                // would stay hidden.
                setMode("table");
                setFilters({ day: "", stage: "", show: "conflicts" });
              }}
              isInspecting={!!filters.show}
            />
            <FilterBar
              {...filterBar}
              search={{
                ...filterBar.search,
                placeholder: t("searchPlaceholder", { participant: noun }),
              }}
            >
              <Select
                ariaLabel={t("filters.stage")}
                placeholder={t("filters.allStages")}
                isClearable
                options={stages.map(({ id, name }) => ({ value: id, label: name }))}
                value={named(stages.find(({ id }) => id === filters.stage))}
                onChange={(option) => setFilters({ stage: option?.value ?? "" })}
              />
              <Select
                ariaLabel={t("filters.eventDay")}
                placeholder={t("filters.allDays")}
                isClearable
                options={days.map((day) => ({ value: day.date, label: longDayText(day.date) }))}
                value={filters.day ? { value: filters.day, label: longDayText(filters.day) } : null}
                onChange={(option) => setFilters({ day: option?.value ?? "" })}
              />
            </FilterBar>
            {!shownSlots.length && (isNarrowed || mode === "table") ? (
              nothing
            ) : mode === "timeline" ? (
              <ScheduleTimeline
                days={shownDays}
                stages={stages}
                conflicts={conflicts}
                performerLabel={performerLabel}
                selectedSlotId={opened.id}
                onEditSlot={({ id }) => opened.open(id)}
                onResizeSlot={mayEdit ? updateTimeSlot : undefined}
                dayMenu={dayMenu}
              />
            ) : (
              <PerformanceTable
                schedule={schedule}
                days={shownDays}
                onOpen={({ id }) => opened.open(id)}
                rowMenu={mayEdit ? slotMenu : undefined}
              />
            )}
          </>
        )}
      </LoadState>
      {open && (
        <PerformanceDrawer
          slot={open}
          schedule={schedule}
          onEdit={() => setForm({ performanceId: open.id })}
          onClose={opened.close}
        />
      )}
      {form && <PerformanceForm {...form} onClose={() => setForm(undefined)} />}
      {editedDay && (
        <EventDayFormModal day={editedDay === "new" ? undefined : editedDay} onClose={() => setEditedDay(undefined)} />
      )}
      {deleted && (
        <PerformanceDeleteDialog
          artistName={performerLabel(deleted)}
          stage={stageOf(deleted)}
          onClose={() => setDeleted(undefined)}
          onConfirm={() => {
            // Clearing the state first closes the dialog. `deleted` still holds the slot in this
            // render, so the next line gets it all the same.
            setDeleted(undefined);
            deleteTimeSlot(deleted);
          }}
        />
      )}
      {question.dialog}
    </>
  );
}

/**
 * Null is what an empty select shows, so a filter for a stage that is gone looks like no choice.
 */
const named = (record?: { id: string; name: string }) => (record ? { value: record.id, label: record.name } : null);

interface ConflictNoticeProps {
  /**
   * From a set's id to the ids of those that it overlaps.
   */
  conflicts: ReadonlyMap<string, readonly string[]>;
  /**
   * The sets that are left after search and filters, for the second count.
   */
  shown: readonly TimeSlotRecord[];
  isInspecting: boolean;
  onInspect: () => void;
}

/** How many pairs of sets overlap on their stage. */
function ConflictNotice({ conflicts, shown, isInspecting, onInspect }: ConflictNoticeProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "schedule.conflicts" });
  // Sorting the two ids gives a pair the same key from either side, and the set counts it once. If
  // a overlaps b and c, the entries of all three give "a,b" and "a,c" twice each, so the size is
  // 2.
  const pairsOf = (ids: Iterable<string>) =>
    new Set([...ids].flatMap((id) => (conflicts.get(id) ?? []).map((other) => [id, other].toSorted().join())));
  const all = pairsOf(conflicts.keys()).size;
  // One shown set is enough for its pair to count. In that example b alone gives 1 of 2, and the
  // smaller number is added to the text; when both counts are equal it is left out.
  const here = pairsOf(shown.map(({ id }) => id)).size;
  if (!all) return null;
  return (
    <Callout iconName="warning">
      <p>
        {[t("summary", { count: all }), here < all && t("visibleOnThisView", { count: here })]
          .filter(Boolean)
          .join(" · ")}
        {!isInspecting && (
          <>
            {" · "}
            <button type="button" className="tw:link" onClick={onInspect}>
              {t("switchView")}
            </button>
          </>
        )}
      </p>
    </Callout>
  );
}
