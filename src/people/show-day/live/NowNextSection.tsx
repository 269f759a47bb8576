/*
 * Runs the live view of one show day. The day and stage filters live in the address; the day
 * decides what is fetched, and the polled cues are sorted into stages, narrowed by the stage
 * filter and drawn as one StageShow each. Calls go straight from a stage to the cue writes, while
 * incidents, screen links, corrected times and moves go through a single open state, so one of
 * those dialogs shows at a time. Role checks decide which actions and panels are there at all.
 */
import { useQuery } from "@tanstack/react-query";
import { useMemo, useState } from "react";
import { useTranslation } from "react-i18next";
import { UnpublishedLineupNotice } from "@/artists/UnpublishedLineupNotice";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useFormat } from "@/kernel/format/useFormat";
import { useListAddress } from "@/kernel/lists/useListAddress";
import { whenWanted } from "@/kernel/when-wanted";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Select } from "@/kit/select/Select";
import { announce } from "@/kit/status/announce";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { showDayWalkthrough } from "@/kit/walkthrough/definitions/people";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useCollection } from "@/workspace/useCollection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { labelled } from "@/kit/values/labelled";
import { liveShowDayQuery, type Cue, type CueStatus } from "../../cues";
import { departments as departmentList } from "../../departments";
import { IncidentForm } from "../../incidents/IncidentForm";
import { clockNumber, stageNowNext } from "../../stage-now-next";
import { useLiveNow } from "../../useLiveNow";
import { useMessagePeople } from "../../messages/useMessagePeople";
import { useShowDayLabels } from "../useShowDayLabels";
import { useStaffingLabels } from "../../rota/useStaffingLabels";
import { ArrivalsPanel } from "./ArrivalsPanel";
import { DaySelect } from "../DaySelect";
import { FixTimesDialog } from "./FixTimesDialog";
import { MoveCueDialog } from "../MoveCueDialog";
import { OpenIncidents } from "./OpenIncidents";
import { isStageLocked, laterCues, runOfShowQuery, useCueWrites, useStageLock } from "../run-of-show";
import { startDay, useShowDays } from "../show-days";
import { StageShow } from "./StageShow";
import { TimingReport } from "./TimingReport";
import { useMayCall } from "./useMayCall";

/**
 * Brought in by a dynamic import, so that this module doesn't load the dialog's code along with
 * its own.
 */
const BackstageScreensDialog = whenWanted(
  async () => (await import("./BackstageScreensDialog")).BackstageScreensDialog,
);

const LONG_DAY = { weekday: "long", day: "numeric", month: "long" } as const;

/**
 * The dialog that is open. The last two kinds carry the cue as it was when clicked; for rendering,
 * opened swaps it for the latest one.
 */
type Open =
  | { what: "incident" }
  | { what: "screens" }
  | { what: "times"; cue: Cue }
  | { what: "move"; cue: Cue; minutes: number };

/** The running show, on a phone beside the stage: what is on and next, and the calls. */
export function NowNextSection() {
  const { t, clock, statusLabel } = useShowDayLabels();
  const { t: staffingT } = useStaffingLabels();
  const { t: itemsT } = useTranslation("eventSmallItems");
  const { eventId, isMember, canManage, sectionName } = useWorkspace();
  const format = useFormat();
  const mayCall = useMayCall();
  const { timezone } = useOpenEvent();
  const { days, today, isLoading } = useShowDays();
  // An empty string stands for no choice: the day that opens by itself, and all stages.
  const address = useListAddress({ filters: { day: "", stage: "" } }).controls;
  const start = startDay(days, today);
  // While the show days are loading, start isn't settled yet, so both queries below wait for
  // isLoading to end rather than fetch a day that may turn out to be the wrong one.
  const day = address.filters.day || start;
  // Show callers aren't told what others change.
  const live = useQuery({ ...liveShowDayQuery(eventId, day), enabled: !isLoading, refetchInterval: 10_000 });
  // The one clock of this view: it feeds the badge, the sorting into now and next, and the notice
  // about stale data.
  const now = useLiveNow(live, timezone);
  // Used here only to tell whether a stage is locked, and polled every 30 seconds instead of every
  // 10.
  const run = useQuery({ ...runOfShowQuery(eventId, day), enabled: !isLoading, refetchInterval: 30_000 });
  const departments = useCollection(departmentList);
  const write = useCueWrites(eventId);
  const lock = useStageLock(eventId);
  const [open, setOpen] = useState<Open>();
  const close = () => setOpen(undefined);
  useWalkthrough(showDayWalkthrough, { enabled: live.isSuccess });
  const { anchors } = showDayWalkthrough;

  // As others have left it meanwhile.
  const opened = open && "cue" in open ? (live.data?.cues.find(({ id }) => id === open.cue.id) ?? open.cue) : undefined;
  // Timings by cue id, for the stages and the correction dialog. The map is empty before the first
  // load and is rebuilt only when new data arrives.
  const timings = useMemo(() => new Map(live.data?.timing.cues.map((each) => [each.cueId, each])), [live.data]);
  const wholeSite = { id: "", name: t("filters.wholeSite"), colour: "" };
  // Nobody calls any more what a day that is over has left uncalled.
  const awaitsCall = day < today ? undefined : mayCall;
  // The whole site goes in last, so it goes through the same sorting as the real stages.
  const stages = live.data
    ? stageNowNext({ ...live.data, stages: [...live.data.stages, wholeSite] }, clockNumber(now), awaitsCall)
    : [];
  // The assertion holds because stages is empty without data, so the filter below never gets to
  // call this, and the grid renders only with data.
  const cuesOf = (stageId: string) => live.data!.cues.filter((cue) => (cue.stageId ?? "") === stageId);
  // The whole site's id can't serve as its filter value, since "" already means all stages; it
  // becomes "site" here and in the comparison below.
  const options = [
    { value: "", label: t("filters.allStages") },
    ...stages.map(({ id, name }) => ({ value: id || "site", label: name })),
  ];
  // Stages without a cue on this day stay in the select but get no column. If none is left, the
  // empty state shows.
  const shown = stages.filter(
    ({ id }) => (!address.filters.stage || address.filters.stage === (id || "site")) && cuesOf(id).length,
  );

  // The new status is announced only once the write has succeeded. The empty second handler keeps
  // a failed call from becoming an unhandled rejection.
  const call = (cue: Cue, status: CueStatus) =>
    void write.call({ cue, status }).then(
      () => announce(labelled(cue.title, statusLabel(status))),
      () => {},
    );

  const messages = useMessagePeople();
  return (
    <DashboardSectionShell
      title={sectionName("show_day")}
      walkthroughId={anchors.header}
      badge={
        <time
          aria-label={t("showDay.clock")}
          dateTime={now.slice(11, 16)}
          className="tw:text-2xl tw:font-semibold tw:text-accent tw:tabular-nums"
        >
          {clock(now)}
        </time>
      }
      secondaryActions={[
        canManage && {
          label: itemsT("screens.title"),
          startIcon: "devices",
          onClick: () => setOpen({ what: "screens" }),
        },
        canManage && messages.action,
      ]}
      actions={
        canManage && (
          <Button
            variant="tertiary"
            data-walkthrough={anchors.incident}
            startIcon={<Icon name="warning" />}
            onClick={() => setOpen({ what: "incident" })}
          >
            {staffingT("incidents.report")}
          </Button>
        )
      }
    >
      {messages.dialog}
      <div className="tw:flex tw:gap-2 tw:*:w-60 tw:*:max-sm:w-0 tw:*:max-sm:grow">
        <DaySelect days={days} value={day} start={start} onChange={(next) => address.setFilters({ day: next })} />
        <Select
          ariaLabel={t("filters.stage")}
          options={options}
          value={options.find(({ value }) => value === address.filters.stage) ?? null}
          onChange={(option) => address.setFilters({ stage: option?.value ?? "" })}
        />
      </div>
      {!isLoading && day !== today && (
        <Callout>
          <p>{t("showDay.notToday", { day: format.venueDay(day, LONG_DAY) })}</p>
          {address.filters.day && start === today && (
            <Button size="sm" variant="tertiary" onClick={() => address.setFilters({ day: "" })}>
              {t("showDay.showToday")}
            </Button>
          )}
        </Callout>
      )}
      {live.isError && live.data && (
        <Callout iconName="warning">
          <p>{t("showDay.stale", { time: clock(now) })}</p>
        </Callout>
      )}
      <LoadState
        of={live}
        isEmpty={() => !shown.length}
        empty={<EmptyState iconName="clock-2" title={t("runOfShow.empty")} />}
      >
        {(data) => (
          <>
            <div
              data-walkthrough={anchors.stages}
              className="tw:grid tw:items-start tw:gap-4 tw:md:grid-cols-2 tw:2xl:grid-cols-3"
            >
              {shown.map((stage) => {
                // The whole site's "" turns into null here, the form in which a place without a
                // stage goes to mayCall and to the lock.
                const place = { day, stageId: stage.id || null, stage: stage.name };
                const isLocked = isStageLocked(run.data, stage.id);
                // Asked per stage: someone may call one stage and merely watch the next, which
                // then gets neither call nor lock handlers.
                const isCaller = mayCall(place.stageId);
                return (
                  <StageShow
                    key={stage.id}
                    stage={stage}
                    cues={cuesOf(stage.id)}
                    timings={timings}
                    departments={departments.data}
                    busyCueId={write.call.pendingInput?.cue.id}
                    onCall={isCaller ? call : undefined}
                    onFixTimes={(cue) => setOpen({ what: "times", cue })}
                    onCatchUp={canManage ? (cue, minutes) => setOpen({ what: "move", cue, minutes }) : undefined}
                    isLocked={isLocked}
                    onLock={isCaller ? (from) => lock.start({ ...place, isLocked: from }) : undefined}
                  />
                );
              })}
            </div>
            <TimingReport live={data} />
          </>
        )}
      </LoadState>
      {canManage && <UnpublishedLineupNotice />}
      {isMember && (
        <div className="tw:grid tw:items-start tw:gap-4 tw:xl:grid-cols-2">
          <OpenIncidents />
          <ArrivalsPanel day={day} />
        </div>
      )}

      {open?.what === "incident" && <IncidentForm onClose={close} />}
      {open?.what === "screens" && <BackstageScreensDialog onClose={close} />}
      {open?.what === "times" && opened && (
        <FixTimesDialog
          cue={opened}
          timing={timings.get(opened.id)}
          onSave={(times) => write.fixTimes({ cue: opened, ...times })}
          onClose={close}
        />
      )}
      {open?.what === "move" && opened && (
        <MoveCueDialog
          cue={opened}
          initialMinutes={open.minutes}
          laterCues={laterCues(opened, live.data?.cues ?? [])}
          onMove={write.shift}
          onClose={close}
        />
      )}
    </DashboardSectionShell>
  );
}
