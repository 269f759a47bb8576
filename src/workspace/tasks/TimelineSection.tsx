/*
 * Sorts the event's tasks into planning phases by due date and draws one card per phase, with a
 * last card for tasks that fit none. The event's first and last day and today's date decide the
 * current phase. That phase in turn sets which cards appear, whether finished tasks start out
 * hidden, and which card is marked as now. The section owns the switch's state and hands the
 * resulting filter to the cards, which sort, count and page their own tasks.
 */
import { addDays, format as formatDate, isValid, parseISO } from "date-fns";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { isDayUnknown, isEventCancelled } from "@/kernel/events/event-time";
import { useDatedEvent, useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useFormat } from "@/kernel/format/useFormat";
import { Badge } from "@/kit/badges/Badge";
import { SwitchField } from "@/kit/inputs/SwitchField";
import { Card } from "@/kit/layout/Card";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { ProgressBar } from "@/kit/status/ProgressBar";
import { useToday } from "@/kit/status/useNow";
import { ShowMoreButton } from "@/kit/table/ShowMoreButton";
import { useFirstRows } from "@/kit/table/useFirstRows";
import { PLANNING_PHASES } from "../days";
import { sectionAddress } from "../sections";
import { useTaskSuggestions } from "../task-suggestions";
import { TaskDueBadge } from "./TaskDueBadge";
import type { EmTask } from "../tasks";
import { daysFromEvent, phaseOf } from "./phases";
import { TaskListRow } from "./TaskListRow";
import { compareTasks } from "./task-order";
import { useTaskSubject } from "./useTaskSubject";

/** The event's tasks, phase by phase as it comes closer. */
export function TimelineSection() {
  const { t } = useTranslation("eventManagement");
  const event = useDatedEvent();
  // The filters below run on each render, before LoadState looks at `all`, so `tasks` has to be an
  // array even while loading.
  const { all, tasks } = useTaskSuggestions();
  const subjectOf = useTaskSubject(tasks);
  const [choice, setChoice] = useState<boolean>();
  // An event without an end lasts one day. Without a start both dates are "", which phaseOf
  // answers with undefined instead of a phase.
  const { startDate = "", endDate = startDate } = event;
  const dates = { first: startDate.slice(0, 10), last: endDate.slice(0, 10) };
  const today = useToday();
  const current = phaseOf(today, dates);
  // Before the first phase's window, that phase begins today.
  const fromToday = daysFromEvent(today, dates) ?? 0;
  // A due date that can't be parsed gives undefined just as a missing one does, so such a task
  // lands among the undated instead of vanishing.
  const phaseOfTask = ({ dueDate }: EmTask) => (dueDate ? phaseOf(dueDate, dates) : undefined);
  const undated = tasks.filter((task) => !phaseOfTask(task));
  // Until the event is over, people come for what is left to do.
  const hidesDone = choice ?? current !== "post_event";
  const isShown = (task: EmTask) => !hidesDone || !task.done;
  // This is -1 when the event's dates can't be read. Then `at >= place` holds for each phase, and
  // they all stay visible.
  const place = PLANNING_PHASES.findIndex(({ key }) => key === current);
  // What is over and has nothing to show would only stand before what comes next.
  const phases = PLANNING_PHASES.map((phase) => ({
    ...phase,
    tasks: tasks.filter((task) => phaseOfTask(task) === phase.key),
  })).filter((phase, at) => at >= place || phase.tasks.some(isShown));

  function whereWeAre(): string {
    // Negative before the event: -12 becomes "timeline.daysToGo" with a count of 12, and 3 becomes
    // "timeline.over" with 3. The empty string for an unknown, cancelled or undecided date leaves
    // the badge out.
    const days = daysFromEvent(today, dates);
    if (days === undefined || isEventCancelled(event) || isDayUnknown(event)) return "";
    if (days === 0) return t("timeline.showDays");
    return t(days < 0 ? "timeline.daysToGo" : "timeline.over", { count: Math.abs(days) });
  }
  const where = whereWeAre();

  return (
    <DashboardSectionShell
      title={t("timeline.title")}
      subtitle={t("timeline.subtitle")}
      badge={where && <Badge variant="orin" text={where} />}
      secondaryActions={[{ label: t("timeline.openTasks"), to: sectionAddress(event.id, "tasks") }]}
    >
      <LoadState
        of={all}
        isEmpty={() => tasks.length === 0}
        empty={<EmptyState iconName="tick-circle" title={t("tasks.none")} description={t("tasks.noneHint")} />}
      >
        {() => (
          <>
            <SwitchField label={t("timeline.hideDone")} checked={hidesDone} onChange={(_, isOn) => setChoice(isOn)} />
            {phases.map(({ key, from, to, tasks: inPhase }) => (
              <Phase
                key={key}
                title={t(`phases.${key}.label`)}
                days={
                  key === "event_days"
                    ? [dates.first, dates.last]
                    : windowOf(key === current ? Math.min(from, fromToday) : from, to, dates)
                }
                isCurrent={key === current}
                tasks={inPhase}
                isShown={isShown}
                subjectOf={subjectOf}
              />
            ))}
            {undated.length > 0 && (
              <Phase
                title={t("timeline.undated")}
                subtitle={t("timeline.undatedHint")}
                tasks={undated}
                isShown={isShown}
                subjectOf={subjectOf}
              />
            )}
          </>
        )}
      </LoadState>
    </DashboardSectionShell>
  );
}

/** The days of a phase before or after the event. The one before the show ends on its eve. */
function windowOf(from: number, to: number, { first, last }: { first: string; last: string }): [string, string] {
  // The validity check has to come first, because date-fns `format` throws on an invalid date. An
  // unreadable start gives "" instead.
  const day = (start: string, days: number) => {
    const date = parseISO(start);
    return isValid(date) ? formatDate(addDays(date, days), "yyyy-MM-dd") : "";
  };
  // Phases after the event count from its last day, the others from its first. With a first day of
  // 2027-06-12, from -7 and to 0 give 2027-06-05 to 2027-06-11: the cap at -1 keeps the show day
  // itself out. A current phase starting at -180 is passed in as -200 if today is 200 days ahead,
  // so its range starts today.
  return from > 0 ? [day(last, from), day(last, to)] : [day(first, from), day(first, Math.min(to, -1))];
}

const PAGE_SIZE = 20;

interface PhaseProps {
  title: string;
  /**
   * Takes the place of the day range when given; the undated card uses it because it has no days.
   */
  subtitle?: string;
  days?: [string, string];
  isCurrent?: boolean;
  tasks: EmTask[];
  /**
   * Decides which rows are listed. The progress figures ignore it.
   */
  isShown: (task: EmTask) => boolean;
  subjectOf: (task: EmTask) => string | undefined;
}

/**
 * Draws one card. It receives the phase's whole task list, not a filtered one, so that it can tell
 * "all done" (tasks exist but are hidden) from "nothing" (no tasks at all).
 */
function Phase({ title, subtitle, days, isCurrent, tasks, isShown, subjectOf }: PhaseProps) {
  const { t } = useTranslation("eventManagement");
  const format = useFormat();
  const event = useOpenEvent();
  // Counted before `isShown` is applied, so hiding finished tasks doesn't change the progress: 3
  // done of 4 stays at 75 while one row is listed.
  const done = tasks.filter((task) => task.done).length;
  // Filtering and sorting come before the cut to PAGE_SIZE, so the first rows are the most
  // pressing of the visible tasks and hidden ones don't use up places.
  const shown = useFirstRows(tasks.filter(isShown).toSorted(compareTasks), PAGE_SIZE);
  return (
    <Card
      title={title}
      subtitle={subtitle ?? (days && format.dayRange(...days))}
      addition={isCurrent && <Badge size="small" variant="orin" text={t("timeline.now")} />}
      rightAction={
        tasks.length > 0 && (
          <div className="tw:flex tw:w-40 tw:flex-col tw:gap-1 tw:text-sm tw:md:text-right tw:text-ink-soft">
            {t("timeline.progress", { done, total: tasks.length })}
            <ProgressBar value={(100 * done) / tasks.length} ariaLabel={title} />
          </div>
        )
      }
    >
      {shown.rows.length ? (
        <ul className="tw:flex tw:flex-col tw:divide-y tw:divide-line">
          {shown.rows.map((task) => (
            <li key={task.id} className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-4 tw:gap-y-1.5 tw:py-2.5">
              <div className="tw:min-w-0 tw:grow tw:basis-60">
                <TaskListRow
                  task={task}
                  subject={subjectOf(task)}
                  address={sectionAddress(event.id, "tasks", { task: task.id })}
                />
              </div>
              <TaskDueBadge task={task} />
            </li>
          ))}
        </ul>
      ) : (
        <p className="tw:text-sm tw:text-ink-soft">{t(tasks.length ? "tasks.allDone" : "timeline.nothing")}</p>
      )}
      <ShowMoreButton of={shown} />
    </Card>
  );
}
