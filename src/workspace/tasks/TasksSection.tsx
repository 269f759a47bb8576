/*
 * Puts the task page together: it takes the event's tasks, narrows and sorts them, and shows them
 * as a list or a board, with a panel for the open one. Filters, search, view, grouping and the
 * open task are read through the address hooks, so local state holds just whether the two dialogs
 * are open. `shown` feeds both the board and the groups, and `inOrder` flattens whichever is on
 * display for stepping in the panel. One `actions` instance serves list, board and panel, and its
 * dialog is rendered at the end.
 */
import { Suspense, useState } from "react";
import { useTranslation } from "react-i18next";
import { useSearchParams } from "react-router";
import { useListAddress } from "@/kernel/lists/useListAddress";
import { useOpenRecord } from "@/kernel/lists/useOpenRecord";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Select } from "@/kit/select/Select";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { tasksWalkthrough } from "@/kit/walkthrough/definitions/workspace";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { lazyPart } from "@/kit/lazy-part";
import { bookingImports } from "../booking-imports";
import { sectionAddress } from "../sections";
import { useTaskSuggestions } from "../task-suggestions";
import type { EmTask } from "../tasks";
import { UnassignedImportFiles } from "../UnassignedImportFiles";
import { useCollection } from "../useCollection";
import { useWorkspace } from "../useWorkspace";
import { NewTaskDialog } from "./NewTaskDialog";
import { SavedViews, type ViewSettings } from "./SavedViews";
import { TaskBoard } from "./TaskBoard";
import { TaskFilterBar } from "./TaskFilterBar";
import { useTaskDependencies, useTaskStatuses } from "./task-lists";
import { GROUPINGS, groupTasks } from "./task-groups";
import { TaskList } from "./TaskList";
import { boardColumns, compareTasks, isTaskShown, TASK_FILTERS } from "./task-order";
import { TaskPanel } from "./TaskPanel";
import { TaskSuggestionsDialog } from "./TaskSuggestionsDialog";
import { useTaskActions } from "./useTaskActions";
import { useTaskSubject } from "./useTaskSubject";
import { useTeamLeavers } from "./useTeamLeavers";

/**
 * Its code is fetched by a dynamic import, so it has to sit under `Suspense`. The one below has no
 * fallback, so nothing stands in its place while it loads.
 */
const WorkloadPanel = lazyPart(async () => (await import("@/people/WorkloadPanel")).WorkloadPanel);

/**
 * The defaults for what arranges the tasks without hiding any. They are kept out of `TASK_FILTERS`
 * and read by a second `useListAddress`, so `isNarrowed`, which comes from the first, is about the
 * filters and not about the view or the grouping.
 */
const ARRANGEMENT = { view: "list", group: "", saved: "" };

export function TasksSection() {
  const { t } = useTranslation("eventManagement");
  const { eventId, permissions, isLive } = useWorkspace();
  // What remains after the three named values goes on to `TaskSuggestionsDialog` as it stands, so
  // its names have to match that dialog's props.
  const { all, tasks, taskSuggestions, ...suggestionActions } = useTaskSuggestions();
  const statuses = useTaskStatuses();
  const dependencies = useTaskDependencies();
  const actions = useTaskActions();
  const subjectOf = useTaskSubject(all.rows);
  const { change, controls } = useListAddress({ filters: TASK_FILTERS });
  const arrangement = useListAddress({ filters: ARRANGEMENT }).controls;
  const { view, group, saved } = arrangement.filters;
  const { filters, setFilters, filterBar, isNarrowed } = controls;
  const [address] = useSearchParams();
  const { id: openId, open } = useOpenRecord("task");
  const [isAdding, setAdding] = useState(false);
  const [isReviewing, setReviewing] = useState(false);
  useWalkthrough(tasksWalkthrough);
  // Anything other than `board` in the address counts as the list.
  const isBoard = view === "board";

  // Adds the task to the present parameters, so a link made while `search=stage` is set still
  // carries it, and the list behind the opened task stays narrowed as it was.
  const addressOf = (taskId: string) =>
    sectionAddress(eventId, "tasks", { ...Object.fromEntries(address), task: taskId });

  // What the search looks through. The module goes in by its translated name, so people find it by
  // the word they see. `join` turns a missing subject into an empty string, so searching for
  // "undefined" doesn't match it.
  const textOf = (task: EmTask) =>
    [task.title, t(`modules.${task.module}`), subjectOf(task), ...(task.assignees ?? [])].join(" ");
  // Takes the assignees of all tasks and not just of those shown, because `hasLeft` is itself
  // needed to decide what is shown. A task without `taskAssignees` adds nobody.
  const { hasLeft } = useTeamLeavers(tasks.flatMap(({ taskAssignees = [] }) => taskAssignees));
  // On the board the status filter is overruled with `all`: the columns already divide the tasks
  // by status and the filter bar is given no statuses there, so a status left in the address would
  // leave columns empty without a visible cause.
  const isShown = (task: EmTask) =>
    isTaskShown(task, isBoard ? { ...filters, status: "all" } : filters, {
      words: filterBar.search.value,
      text: textOf(task),
      hasLeft,
    });
  // Neither step changes `tasks`, which the panel, the board and the count of predecessors still
  // need whole.
  const shown = tasks.filter(isShown).toSorted(compareTasks);
  const groups = groupTasks(shown, group, { statuses, subjectOf, t });
  // Follows the layout, column by column or group by group. If the first column holds tasks A and
  // B and the second holds C, stepping on from B leads to C.
  const inOrder = isBoard
    ? boardColumns(shown, statuses, "").flatMap((column) => column.tasks)
    : groups.flatMap((each) => each.tasks);

  // Counts the predecessors that are still to be done. If a task depends on 3, which is done, 4,
  // which is open, and 5, which is not among the tasks, the result is 1. It looks in `tasks` and
  // not in `shown`, so hiding a predecessor with a filter doesn't lower the number.
  const openPredecessors = (task: EmTask) =>
    dependencies.filter(
      ({ successorTaskId, predecessorTaskId }) =>
        successorTaskId === task.id && tasks.some(({ id, done }) => id === predecessorTaskId && !done),
    ).length;

  // What a saved view would store. Empty values are dropped, and the list view is written as empty
  // so that it drops out too. With no filter set, a search for " stage " in the ungrouped list
  // gives just `search: "stage"`.
  const settings: ViewSettings = Object.fromEntries(
    Object.entries({ ...filters, search: filterBar.search.value.trim(), group, view: isBoard ? view : "" }).filter(
      ([, value]) => value,
    ),
  );
  // Empties every parameter that a saved view can hold. It is spread before the chosen view's own
  // values; without it, a search or grouping from before would survive the switch to a view that
  // doesn't mention it.
  const unset = Object.fromEntries([...Object.keys(TASK_FILTERS), "search", "group", "view"].map((name) => [name, ""]));
  const groupings = GROUPINGS.map((value) => ({ value, label: t(`tasks.groups.${value}`) }));

  // Emptiness is judged by `tasks`, because `all` can hold rows when there are only suggestions.
  // The panel waits for `all.data`, or a task opened straight from its address would be reported
  // as gone while the tasks are still loading. Its `key` gives each task a fresh panel, so state
  // such as `isRemoved` doesn't carry over when stepping.
  return (
    <DashboardSectionShell
      title={t("tasks.title")}
      subtitle={t("tasks.subtitle")}
      actions={
        <>
          <SegmentedSwitch
            isAutoWidth
            walkthroughId={tasksWalkthrough.anchors.views}
            ariaLabel={t("tasks.views.label")}
            value={isBoard ? "board" : "list"}
            onChange={(value) => arrangement.setFilters({ view: value })}
            options={(["list", "board"] as const).map((value) => ({ value, label: t(`tasks.views.${value}`) }))}
          />
          {actions.mayEdit && (
            <Button
              data-walkthrough={tasksWalkthrough.anchors.add}
              startIcon={<Icon name="plus" />}
              onClick={() => setAdding(true)}
            >
              {t("tasks.add")}
            </Button>
          )}
        </>
      }
    >
      {taskSuggestions.length > 0 && actions.mayEdit && (
        <Callout iconName="sparkle">
          {t("tasks.suggestions.waiting", { count: taskSuggestions.length })}
          <Button size="sm" variant="tertiary" onClick={() => setReviewing(true)}>
            {t("tasks.suggestions.review")}
          </Button>
        </Callout>
      )}
      {permissions.canEditArtists && <FilesToReview />}
      <LoadState
        of={all}
        isEmpty={() => tasks.length === 0}
        empty={
          <EmptyState
            iconName="tick-circle"
            title={t("tasks.none")}
            description={actions.mayEdit && t("tasks.noneHint")}
          />
        }
      >
        {() => (
          <>
            <TaskFilterBar
              tasks={tasks}
              statuses={isBoard ? undefined : statuses}
              filters={filters}
              onChange={setFilters}
              bar={{
                ...filterBar,
                end: isLive && (
                  <SavedViews
                    settings={settings}
                    chosenId={saved}
                    onChoose={({ id, filters: chosen }) => change({ ...unset, ...chosen, saved: id || undefined })}
                  />
                ),
              }}
            >
              {!isBoard && (
                <Select
                  isClearable
                  ariaLabel={t("tasks.groups.label")}
                  placeholder={t("tasks.groups.none")}
                  options={groupings}
                  value={groupings.find(({ value }) => value === group) ?? null}
                  onChange={(option) => arrangement.setFilters({ group: option?.value ?? "" })}
                />
              )}
            </TaskFilterBar>
            {isBoard ? (
              <TaskBoard
                tasks={shown}
                allTasks={tasks}
                statuses={statuses}
                subjectOf={subjectOf}
                mayEdit={actions.mayEdit}
                onChangeStatus={(task, status) => void actions.setStatus(task, status)}
                onOpen={open}
              />
            ) : (
              <TaskList
                groups={groups}
                statuses={statuses}
                subjectOf={subjectOf}
                waitsFor={openPredecessors}
                actions={actions}
                addressOf={addressOf}
                onOpen={open}
                emptyTitle={t(isNarrowed ? "tasks.noMatches" : "tasks.allDone")}
              />
            )}
          </>
        )}
      </LoadState>
      {isLive && !!all.data && (
        <Suspense>
          <WorkloadPanel eventId={eventId} />
        </Suspense>
      )}
      {openId && all.data && (
        <TaskPanel key={openId} taskId={openId} tasks={tasks} inOrder={inOrder} onOpen={open} actions={actions} />
      )}
      {isAdding && <NewTaskDialog onClose={() => setAdding(false)} />}
      <TaskSuggestionsDialog
        {...suggestionActions}
        isOpen={isReviewing}
        suggestions={taskSuggestions}
        subjectOf={subjectOf}
        onClose={() => setReviewing(false)}
      />
      {actions.dialog}
    </DashboardSectionShell>
  );
}

/**
 * A component of its own so that the imports are read only when it is rendered, which takes
 * `canEditArtists`. Called in `TasksSection`, the hook would run for everybody, as hooks can't be
 * made conditional. Without imports it draws nothing.
 */
const FilesToReview = () =>
  useCollection(bookingImports).rows.map((each) => <UnassignedImportFiles key={each.id} of={each} />);
