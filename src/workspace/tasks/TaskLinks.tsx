// How a task stands to people and to other tasks: who follows it, what it waits for, and how its status has changed.
import { keepPreviousData, useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { apiClient } from "@/kernel/api/api-client";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { Timeline, TimelineItem } from "@/kit/display/Timeline";
import { Icon } from "@/kit/icons/Icon";
import { SectionHeader } from "@/kit/layout/SectionHeader";
import { Select } from "@/kit/select/Select";
import { LoadState } from "@/kit/status/LoadState";
import { Skeleton } from "@/kit/status/Skeleton";
import { labelBefore } from "@/kit/values/labelled";
import { comma } from "@/kit/values/sentences";
import { describeEventManagementFailure } from "../describe-failure";
import { taskDetails } from "./task-details";
import { unwatchTask, watchTask } from "../task-people";
import type { EmTask } from "../tasks";
import { dependenciesPath, useTaskStatuses } from "./task-lists";
import { Quiet, TaskPart } from "./TaskPart";

/**
 * Passes on the refusal alone, whatever else the caller may hand over.
 */
const failure = (refusal: unknown) => describeEventManagementFailure(refusal);

/**
 * Names the followers of a task and lets the viewer join or leave them. The button acts for the
 * viewer alone; others cannot be added or removed here.
 */
export function TaskFollowers({ task, mayEdit }: { task: EmTask; mayEdit: boolean }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "tasks.followers" });
  const format = useFormat();
  const { id: eventId } = useOpenEvent();
  const { user } = useFrameNavigation().viewer;
  const followers = task.taskWatchers ?? [];
  const isFollowing = followers.some(({ customerId }) => customerId === user.id);
  const follow = useWrite({
    // The same button does both, depending on whether the viewer is in the list now. The followers
    // are part of the task, so the event's tasks are refreshed; without that the button would go
    // on offering what has just been done.
    write: () => (isFollowing ? unwatchTask : watchTask)(eventId, task.id, user.id),
    refreshes: { path: `event/${eventId}/tasks` },
    failure,
  });
  return (
    <section aria-label={t("title")} className="tw:flex tw:flex-col tw:gap-2">
      <SectionHeader
        level={3}
        title={t("title")}
        actions={
          mayEdit && (
            <Button
              size="sm"
              variant="tertiary"
              data-confirms
              isLoading={follow.isPending}
              onClick={() => follow.start()}
            >
              {t(isFollowing ? "unfollow" : "follow")}
            </Button>
          )
        }
      />
      <Quiet>{followers.length ? format.and(followers.map(({ customerName }) => customerName)) : t("none")}</Quiet>
    </section>
  );
}

interface TaskDependenciesProps {
  task: EmTask;
  mayEdit: boolean;
  /** All tasks of the event. */
  tasks: EmTask[];
  addressOf: (taskId: string) => string;
}

/**
 * Shows the links of a task in both directions: the tasks it waits for, which can be added and
 * removed, and those that wait for it, which are merely listed. To change one of the latter, the
 * user follows its link to the other task.
 */
export function TaskDependencies({ task, mayEdit, tasks, addressOf }: TaskDependenciesProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "tasks.dependencies" });
  const { id: eventId } = useOpenEvent();
  const path = dependenciesPath(eventId);
  const query = useQuery(taskDetails.dependencies(eventId, task.id));
  // Covers both the path that is written to and the dependencies of this one task.
  const refreshes = { path: [path, `event/${eventId}/tasks/${task.id}/dependencies`] };
  const add = useWrite({
    // Ids are text in here but go out as numbers. The open task is always the successor, so
    // whatever is picked becomes something that must be done first.
    write: (predecessor: string, attempt) =>
      apiClient.post(path, { predecessor_task_id: Number(predecessor), successor_task_id: Number(task.id) }, attempt),
    refreshes,
    failure: { circle: t("circle") },
  });
  const remove = useWrite({
    // Takes the id of the link, not that of either task.
    write: (dependencyId: string) => apiClient.delete(`${path}/${dependencyId}`),
    refreshes,
    failure,
  });
  // Gives undefined for a task that is not in the list. Links to such a task are left out of both
  // directions, as there would be no title to show.
  const named = (taskId: string) => tasks.find(({ id }) => id === taskId);
  // Empty until the answer is there. The part below is still given undefined data in that time, so
  // loading remains distinct from having no links.
  const all = query.data ?? [];
  // These stay links rather than becoming tasks, because the button that removes one needs the
  // link's id.
  const earlier = all.filter(
    ({ successorTaskId, predecessorTaskId }) => successorTaskId === task.id && named(predecessorTaskId),
  );
  // Here the tasks themselves are enough. For task 5 with the links 3 to 5 and 5 to 8, earlier
  // holds the first link and later holds task 8.
  const later = all.flatMap(({ predecessorTaskId, successorTaskId }) =>
    predecessorTaskId === task.id ? (named(successorTaskId) ?? []) : [],
  );
  // Takes in the task itself and both ends of its links; in the example above that is 5, 3 and 8.
  // Offering 3 again would repeat a link, and offering 8 would make two tasks wait for each other.
  // A circle that runs through further tasks does not show in these links, which is why adding has
  // a message for it.
  const linked = new Set([task.id, ...all.flatMap((each) => [each.predecessorTaskId, each.successorTaskId])]);
  // Tasks that are done are not offered, as there is nothing left to wait for.
  const options = tasks
    .filter(({ id, done }) => !done && !linked.has(id))
    .map(({ id, title }) => ({ value: id, label: title }));

  return (
    <div className="tw:flex tw:flex-col tw:gap-2">
      <TaskPart title={t("title")} of={{ ...query, data: query.data && earlier } as typeof query} none={t("none")}>
        {({ id, predecessorTaskId }) => {
          // The filter above has let through just the links whose task is found, so the optional
          // access below serves the types.
          const other = named(predecessorTaskId);
          return (
            <>
              <Link to={addressOf(predecessorTaskId)} className="tw:min-w-0 tw:grow tw:wrap-anywhere">
                {other?.title}
              </Link>
              {other?.done && <Badge size="small" variant="success" text={t("done")} />}
              {mayEdit && (
                <Button
                  size="icon"
                  variant="transparent"
                  data-confirms
                  aria-label={t("remove", { title: other?.title })}
                  startIcon={<Icon name="cross" size={14} />}
                  onClick={() => remove.start(id)}
                />
              )}
            </>
          );
        }}
      </TaskPart>
      {mayEdit && options.length > 0 && (
        <Select
          isSearchable
          size="sm"
          ariaLabel={t("add")}
          placeholder={t("add")}
          options={options}
          value={null}
          disabled={add.isPending}
          onChange={(option) => option && add.start(option.value)}
        />
      )}
      {later.length > 0 && (
        <Quiet>
          {labelBefore(t("blocks"))}
          {later.map(({ id, title }, place) => (
            <span key={id}>
              {place > 0 && comma()}
              <Link to={addressOf(id)}>{title}</Link>
            </span>
          ))}
        </Quiet>
      )}
    </div>
  );
}

/**
 * Lists the moves of a task from one status to another, in the order in which they are given.
 */
export function TaskHistory({ task }: { task: EmTask }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "tasks.history" });
  const format = useFormat();
  const statuses = useTaskStatuses();
  // A status that is no longer configured shows its bare key, so older moves can still be read.
  const labelOf = (status: string) => statuses.find(({ key }) => key === status)?.label ?? status;
  const { id: eventId } = useOpenEvent();
  const changes = taskDetails.statusChanges(eventId, task.id);
  // With the version in its key, a changed task makes a new query that starts without data. The
  // previous rows are kept as a placeholder until the answer arrives; otherwise the list would
  // give way to the skeleton after each edit.
  const query = useQuery({
    ...changes,
    // Every change of the task may be one of its status.
    queryKey: [...changes.queryKey, task.version],
    placeholderData: keepPreviousData,
  });
  return (
    <section aria-label={t("title")} className="tw:flex tw:flex-col tw:gap-2">
      <SectionHeader level={3} title={t("title")} />
      <LoadState of={query} loading={<Skeleton className="tw:h-11" />} empty={<Quiet>{t("none")}</Quiet>}>
        {(rows) => (
          <Timeline>
            {rows.map(({ id, fromStatus, toStatus, customerName, createdAt }) => (
              <TimelineItem
                key={id}
                spacing="compact"
                title={t("moved", { from: labelOf(fromStatus), to: labelOf(toStatus) })}
                meta={customerName}
                timestamp={format.moment(createdAt)}
              />
            ))}
          </Timeline>
        )}
      </LoadState>
    </section>
  );
}
