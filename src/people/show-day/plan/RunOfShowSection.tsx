/*
 * Puts together the page for planning a show day: the cues by stage, the problems in their order,
 * and the panels for teams, days, rooms and load-in. The chosen day and stage live in the address,
 * and everything below is derived from them, from the run-of-show query and from the stages. The
 * days must be loaded before the run is asked for, as the starting day depends on them. Panels
 * change the day by writing to the address, while cue and header buttons set one state value that
 * decides which dialog is open. Writes refresh the queries, and the page follows from there.
 */
import { useQuery } from "@tanstack/react-query";
import { useMemo, useState } from "react";
import { stages as stageList } from "@/artists/stages";
import { UnpublishedLineupNotice } from "@/artists/UnpublishedLineupNotice";
import { useListAddress } from "@/kernel/lists/useListAddress";
import { notifySuccess } from "@/kernel/store/notices";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Select } from "@/kit/select/Select";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { runOfShowWalkthrough } from "@/kit/walkthrough/definitions/people";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { groupBy } from "@/kit/values/group-by";
import { useCollection } from "@/workspace/useCollection";
import { useWorkspace } from "@/workspace/useWorkspace";
import type { Cue } from "../../cues";
import { departments as departmentList } from "../../departments";
import { orderSettingsQuery } from "../running-order";
import { useRunningOrderLabels } from "../useRunningOrderLabels";
import { useSendRegularly } from "../../useSendRegularly";
import { useShowDayLabels } from "../useShowDayLabels";
import { CueForm } from "./CueForm";
import { DaySelect } from "../DaySelect";
import { DepartmentsPanel } from "./DepartmentsPanel";
import { DraftDialog } from "./DraftDialog";
import { DressingRoomsPanel } from "../rooms/DressingRoomsPanel";
import { LoadInPanel } from "./LoadInPanel";
import { MoveCueDialog } from "../MoveCueDialog";
import { OrderSettingsDialog } from "./OrderSettingsDialog";
import { ProblemCount, ProblemsPanel } from "./ProblemsPanel";
import { ProductionDaysPanel } from "./ProductionDaysPanel";
import { isStageLocked, laterCues, runOfShowQuery, useCueWrites } from "../run-of-show";
import { ShowCallersPanel } from "./ShowCallersPanel";
import { startDay, useShowDays } from "../show-days";
import { StageCues } from "./StageCues";

/**
 * One value for all dialogs, so two can't be open at once. A "cue" without a cue means adding a
 * new one, whereas "move" needs one.
 */
type Open = { what: "cue"; cue?: Cue } | { what: "move"; cue: Cue } | { what: "draft" | "settings" };

/** Every timed moment of a day, by stage, and all that it stands on. */
export function RunOfShowSection() {
  const { t } = useShowDayLabels();
  const order = useRunningOrderLabels();
  const { eventId, canManage, canExport, sectionName } = useWorkspace();
  const { days, today, isLoading } = useShowDays();
  // Both filters are "" when the address doesn't name them: no day means the starting day, and no
  // stage means all of them.
  const address = useListAddress({ filters: { day: "", stage: "" } }).controls;
  const start = startDay(days, today, "show");
  // A day in the address wins over the starting day. Setting the filter to "", as the days panel
  // does after a deletion, therefore leads back to the start.
  const day = address.filters.day || start;
  // The address may name a date that isn't among the days. A bare show day without times then
  // stands in, so the cue form and the rooms panel still get a day to work with.
  const shownDay = days.find(({ date }) => date === day) ?? { date: day, kind: "show", startTime: "", endTime: "" };
  // Held back while the days load, since until then the starting day isn't settled and a request
  // could go out for the wrong date.
  const run = useQuery({ ...runOfShowQuery(eventId, day), enabled: !isLoading });
  const stages = useCollection(stageList);
  const departments = useCollection(departmentList);
  const settings = useQuery(orderSettingsQuery(eventId));
  const write = useCueWrites(eventId);
  const [open, setOpen] = useState<Open>();
  const close = () => setOpen(undefined);
  // The tour waits for the run to be read, as some of its targets, such as the lock on the first
  // stage, are drawn only with the cues.
  useWalkthrough(runOfShowWalkthrough, { enabled: run.isSuccess });

  const { anchors } = runOfShowWalkthrough;
  // Empty until the run is read, so the panels can be drawn at once.
  const cues = run.data?.cues ?? [];
  // As others have left it meanwhile.
  const opened = open && "cue" in open ? (cues.find(({ id }) => id === open.cue?.id) ?? open.cue) : undefined;
  // Cues without a stage are filed under "", the id that wholeSite bears below. The memo hangs on
  // run.data and not on cues, which is a fresh array on each render while there is no data.
  const byStage = useMemo(() => new Map(groupBy(run.data?.cues ?? [], ({ stageId }) => stageId ?? "")), [run.data]);
  const regularly = useSendRegularly(eventId, "run_of_show");
  // Stands for cues that belong to no stage. Its empty id must match the key used in the grouping,
  // or those cues would count as being on a removed stage.
  const wholeSite = { id: "", name: t("filters.wholeSite"), color: "" };
  // The whole site comes first, and this order carries over to the groups, the stage filter and
  // the choices in the cue form.
  const places = [wholeSite, ...stages.rows];
  // Cues may still point to a stage that is no longer listed. Each such id gets a group of its own
  // under a common name, so its cues stay in view. With cues on "", "s1" and "s9" and only s1
  // among the stages, this gives one group for s9.
  const removed = [...byStage.keys()]
    .filter((stageId) => !places.some(({ id }) => id === stageId))
    .map((id) => ({ id, name: t("showCallers.removedStage"), color: "" }));
  /** "" until the stages are read. */
  const stageName = (stageId: string | null) =>
    places.find(({ id }) => id === (stageId ?? ""))?.name ?? (stages.data ? t("showCallers.removedStage") : "");
  // Used as it stands in the cue form, where "" means the whole site. The filter can't use it so,
  // because there "" already means all stages.
  const stageOptions = places.map(({ id, name }) => ({ value: id, label: name }));
  // "site" in the address, where nothing stands for all stages.
  const filterOptions = [
    { value: "", label: t("filters.allStages") },
    ...stageOptions.map((option) => ({ ...option, value: option.value || "site" })),
  ];
  // An empty filter lets all through. With "site" only the whole site matches, because its empty
  // id is read as "site" here too.
  const shown = places.filter(({ id }) => !address.filters.stage || address.filters.stage === (id || "site"));
  // Removed stages join only when no stage is filtered, as the filter has no option for them.
  // Places without cues fall out, which also makes sure that byStage has an entry for each group
  // drawn below.
  const groups = [...shown, ...(address.filters.stage ? [] : removed)].filter(({ id }) => byStage.has(id));

  // The cues wait for the stages as well as for the run, since without the stages a known one
  // couldn't be told from a removed one. Emptiness is judged by the groups: a day with cues but
  // none on the filtered stage gets another message than a day with no cues, and only the latter
  // shows managers the hint.
  return (
    <DashboardSectionShell
      title={sectionName("run_of_show")}
      walkthroughId={anchors.header}
      secondaryActions={[
        canManage && {
          label: t("draft.open"),
          startIcon: "intelligence",
          walkthroughId: anchors.draft,
          // The draft dialog takes the event's own changeover, with 15 minutes while the settings
          // are unread. An empty day is passed as undefined, which leaves the choice of day to the
          // draft, and the day it settles on is then written to the address.
          onClick: () => setOpen({ what: "draft" }),
        },
        canManage && {
          label: order.t("settings.button"),
          startIcon: "settings",
          onClick: () => setOpen({ what: "settings" }),
        },
        canExport && regularly.action,
      ]}
      actions={
        canManage && (
          <Button startIcon={<Icon name="plus" />} onClick={() => setOpen({ what: "cue" })}>
            {t("cueForm.add")}
          </Button>
        )
      }
    >
      {regularly.dialog}
      <div data-walkthrough={anchors.filters} className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
        <DaySelect
          className="tw:w-52 tw:max-sm:w-36 tw:max-sm:grow"
          days={days}
          value={day}
          start={start}
          onChange={(next) => address.setFilters({ day: next })}
        />
        <Select
          className="tw:w-52 tw:max-sm:w-36 tw:max-sm:grow"
          ariaLabel={t("filters.stage")}
          options={filterOptions}
          value={filterOptions.find(({ value }) => value === address.filters.stage) ?? null}
          onChange={(option) => address.setFilters({ stage: option?.value ?? "" })}
        />
        <ProblemCount eventId={eventId} day={day} />
      </div>
      {canManage && <UnpublishedLineupNotice />}
      <ProblemsPanel eventId={eventId} day={day} cues={cues} canManage={canManage} stageName={stageName} />
      <LoadState
        of={stages.data ? run : { ...stages, data: undefined }}
        isEmpty={() => !groups.length}
        empty={
          <EmptyState
            iconName="clock-2"
            title={t(cues.length ? "runOfShow.noneOnStage" : "runOfShow.empty")}
            description={canManage && !cues.length && t("runOfShow.emptyHint")}
          />
        }
      >
        {(data) => (
          <div className="tw:flex tw:flex-col tw:gap-5">
            {groups.map(({ id, name, color }, place) => (
              <StageCues
                key={id}
                eventId={eventId}
                day={day}
                stageId={id}
                name={name}
                colour={color}
                cues={byStage.get(id)!}
                departments={departments.data}
                isLocked={isStageLocked(data, id)}
                canManage={canManage}
                onOpen={setOpen}
                data-walkthrough={place ? undefined : anchors.lock}
              />
            ))}
          </div>
        )}
      </LoadState>
      <div className="tw:grid tw:items-start tw:gap-4 tw:xl:grid-cols-2 tw:*:flex tw:*:min-w-0 tw:*:flex-col tw:*:gap-4">
        <div>
          <DepartmentsPanel canManage={canManage} />
          <ShowCallersPanel stages={stages.rows} {...{ stageName, canManage }} />
        </div>
        <div>
          <ProductionDaysPanel
            days={days}
            today={today}
            chosen={day}
            canManage={canManage}
            onChoose={(next) => address.setFilters({ day: next })}
          />
          <DressingRoomsPanel day={shownDay} days={days} cues={cues} stages={stages.rows} canManage={canManage} />
          <LoadInPanel slots={run.data?.loadInSlots ?? []} />
        </div>
      </div>

      {open?.what === "cue" && (
        <CueForm
          cue={opened}
          day={shownDay}
          days={days}
          stageId={shown.length === 1 ? shown[0]!.id : ""}
          stages={stageOptions}
          departments={departments.rows}
          onSave={async (draft, before) => {
            // Awaited so that a failed save rejects to the form and the notice below is skipped.
            // Whether there was a cue before decides between "saved" and "added". A new cue starts
            // on the filtered stage when just one place is shown, and otherwise on the whole site.
            await write.save({ before, draft });
            notifySuccess(t(before ? "toasts.cueSaved" : "toasts.cueAdded"));
          }}
          onClose={close}
        />
      )}
      {open?.what === "move" && opened && (
        <MoveCueDialog cue={opened} laterCues={laterCues(opened, cues)} onMove={write.shift} onClose={close} />
      )}
      {open?.what === "draft" && (
        <DraftDialog
          eventId={eventId}
          day={day || undefined}
          changeoverMinutes={settings.data?.minChangeoverMinutes ?? 15}
          stageName={stageName}
          onSaved={(drafted) => address.setFilters({ day: drafted })}
          onClose={close}
        />
      )}
      {open?.what === "settings" && <OrderSettingsDialog days={days} onClose={close} />}
    </DashboardSectionShell>
  );
}
