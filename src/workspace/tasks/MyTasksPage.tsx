/*
 * Lists the user's tasks across a brand's events, with figures on top, filter tabs and a search.
 * One query loads all of them, and filtering, searching, sorting and counting then happen in the
 * browser on each render. The chosen tab is kept in the list's address controls, not in local
 * state. Rows lead to the task section of the event that the task belongs to.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { failureStatus } from "@/kernel/api/failures";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { listQuery } from "@/kernel/cache/queries";
import { useListAddress } from "@/kernel/lists/useListAddress";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { cn } from "@/kit/cn";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { RetryPanel } from "@/kit/status/RetryPanel";
import { useToday } from "@/kit/status/useNow";
import { FilterBar } from "@/kit/table/FilterBar";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { searchFor } from "@/kit/values/typed-search";
import { brandMyTasksWalkthrough } from "@/kit/walkthrough/definitions/workspace";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { labelled } from "@/kit/values/labelled";
import { comma } from "@/kit/values/sentences";
import { taskDueState } from "../days";
import { sectionAddress } from "../sections";
import { TaskDueBadge } from "./TaskDueBadge";
import { subjectText } from "../task-words";
import { tasks as taskList, type EmTask } from "../tasks";

/**
 * The values serve as tab order, as translation keys under "filters" and as the values accepted
 * for the show filter.
 */
const FILTERS = ["all", "open", "overdue", "done"] as const;
type Filter = (typeof FILTERS)[number];

const isOverdue = (task: EmTask) => taskDueState(task).state === "overdue";
/**
 * Typed by Filter, so a value added to FILTERS does not compile until it has a test here. An open
 * task that is late passes "open" and "overdue" alike.
 */
const PASSES: Record<Filter, (task: EmTask) => boolean> = {
  all: () => true,
  open: ({ done }) => !done,
  overdue: isOverdue,
  done: ({ done }) => done,
};

/** What is left to do comes first, then the earliest due, then by title. */
const compare = (one: EmTask, other: EmTask) =>
  Number(one.done) - Number(other.done) ||
  (one.dueDate || "9999").localeCompare(other.dueDate || "9999") ||
  one.title.localeCompare(other.title);

/** What the user has to do, or follows, at all events of a brand. */
export function MyTasksPage() {
  const { t } = useTranslation("mobile", { keyPrefix: "taskList" });
  const { t: say } = useTranslation("eventManagement");
  const brand = useOpenBrand();
  // The records are read with the collection's own type, so they pass through mapTask and have the
  // same derived fields as an event's tasks. The collection itself is not used because this path
  // belongs to a brand.
  const query = useQuery(listQuery({ path: `brand/${brand.id}/intelligence/tasks/my`, of: taskList.of }));
  const { filters, setFilters, filterBar } = useListAddress({ filters: { show: "all" } }).controls;
  useWalkthrough(brandMyTasksWalkthrough);
  const { anchors } = brandMyTasksWalkthrough;
  // The filter is a free string, so an unknown value falls back to "all" instead of leaving PASSES
  // without a test to call.
  const show = FILTERS.find((each) => each === filters.show) ?? "all";
  // Until the data arrives this is an empty list. The figures come to 0 then, but they are not
  // rendered before there is data.
  const all = query.data ?? [];
  // What is due today is late tomorrow.
  useToday();

  // Missing parts stay in the array as null, undefined or "", so whoever uses it has to filter
  // them out. The row and the search text both do.
  const partsOf = (task: EmTask) => [
    say(`modules.${task.module}`),
    subjectText(task.subject),
    task.eventId && t("event", { id: task.eventId }),
    task.assignees?.join(comma()),
  ];
  // The same parts that the row shows can be searched. The untranslated "event 12" is added so
  // that this wording finds the tasks of event 12 in any language.
  const textOf = (task: EmTask) =>
    [task.title, ...partsOf(task), task.eventId && `event ${task.eventId}`].filter(Boolean).join(" ");
  const isFound = searchFor(filterBar.search.value);
  // A task must pass both the tab and the search. The order puts an open task due 2027-06-12
  // first, then an open one without a day, which compares as "9999", and last a done one, however
  // early it was due.
  const shown = all.filter((task) => PASSES[show](task) && isFound(textOf(task))).toSorted(compare);

  // Counts run over all tasks and not over those shown, so switching tabs or searching leaves the
  // figures alone. They need not add up to the total, because an overdue task that is open counts
  // in both figures.
  const countOf = (test: (task: EmTask) => boolean) => all.filter(test).length;
  const isComing = (task: EmTask) => ["due-today", "due-soon"].includes(taskDueState(task).state);

  // Only 401 and 403 have a text of their own. Any other failure, with or without a status, gets
  // the general one.
  function describe(failure: unknown): string {
    const status = failureStatus(failure);
    return t(`error.${status === 401 ? "signIn" : status === 403 ? "forbidden" : "other"}`);
  }

  // The error panel needs both a failure and no data, so a failed refresh keeps the list already
  // loaded on screen. The loading panel covers the remaining case without data. Further down,
  // all.length tells "no tasks at all" from "none that match".
  return (
    <DashboardSectionShell
      title={t("title")}
      subtitle={t("intro", { brand: brand.displayName })}
      walkthroughId={anchors.header}
      secondaryActions={[{ label: t("pipeline"), to: `/brand/${brand.id}/intelligence/pipeline` }]}
    >
      {query.isError && !query.data ? (
        <RetryPanel
          title={t("error.title")}
          message={describe(query.error)}
          isRetrying={query.isFetching}
          onRetry={query.refetch}
        />
      ) : !query.data ? (
        <LoadingPanel rows={4} title={t("loading")} />
      ) : (
        <>
          <div data-walkthrough={anchors.summary} className="tw:grid tw:grid-cols-2 tw:gap-3 tw:lg:grid-cols-4">
            <Figure label={t("stats.open")} value={countOf(PASSES.open)} />
            <Figure label={t("stats.overdue")} value={countOf(isOverdue)} tone="alert" />
            <Figure label={t("stats.dueSoon")} value={countOf(isComing)} />
            <Figure label={t("stats.done")} value={countOf(PASSES.done)} tone="done" />
          </div>
          <div data-walkthrough={anchors.filters} className="tw:flex tw:flex-col tw:gap-3">
            <TabsGroup
              aria-label={t("title")}
              tabs={FILTERS.map((value) => ({ value, label: t(`filters.${value}`) }))}
              selectedValue={show}
              onChange={(value) => setFilters({ show: value })}
            />
            <FilterBar search={{ ...filterBar.search, placeholder: t("search") }} />
          </div>
          {shown.length ? (
            <ul data-walkthrough={anchors.list} className="tw:flex tw:flex-col tw:gap-3">
              {shown.map((task) => (
                <TaskRow key={task.id} task={task} parts={partsOf(task)} />
              ))}
            </ul>
          ) : (
            <EmptyState title={t("empty.title")} description={t(all.length ? "empty.noMatch" : "empty.none")} />
          )}
        </>
      )}
    </DashboardSectionShell>
  );
}

interface FigureProps {
  label: string;
  value: number;
  tone?: "alert" | "done";
}

/**
 * The alert border appears above 0, so having nothing overdue looks neutral, while the "done"
 * border does not depend on the value.
 */
function Figure({ label, value, tone }: FigureProps) {
  return (
    <SurfaceCard
      className={cn(
        "tw:flex tw:min-h-22 tw:flex-col tw:justify-between",
        tone === "alert" && value > 0 && "tw:border-danger-line",
        tone === "done" && "tw:border-positive-line",
      )}
    >
      <span className="tw:text-sm tw:text-ink-soft">{label}</span>
      <span className="tw:text-2xl tw:font-semibold tw:tabular-nums">{value}</span>
    </SurfaceCard>
  );
}

function TaskRow({ task, parts }: { task: EmTask; parts: (string | null | undefined)[] }) {
  const { t } = useTranslation("mobile", { keyPrefix: "taskList" });
  // Shared by the two forms of the button below, so that they differ in nothing but the link. The
  // label for screen readers includes the title, as the visible text is the same in all rows.
  const look = {
    size: "sm",
    variant: "tertiary",
    endIcon: <Icon name="right-arrow" size={14} />,
    "aria-label": labelled(t("openEventTasks"), task.title),
    children: t("openEventTasks"),
  } as const;
  // Empty parts are removed before the places are counted, so the dot stands between two parts and
  // not in front of the first. A task without an event has no section to open, hence the disabled
  // button instead of a link.
  return (
    <SurfaceCard as="li" className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-3">
      <div className="tw:min-w-0 tw:grow tw:basis-64">
        <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
          <h2 className="tw:text-base tw:font-semibold tw:wrap-anywhere">{task.title}</h2>
          <TaskDueBadge task={task} />
          {task.done && <Badge size="small" variant="success" iconName="check" text={t("done")} />}
        </div>
        <p className="tw:mt-1 tw:text-sm tw:text-ink-soft">
          {parts.filter(Boolean).map((part, place) => (
            <span key={part}>
              {place > 0 && <span aria-hidden> · </span>}
              {part}
            </span>
          ))}
        </p>
      </div>
      {task.eventId ? (
        <Button {...look} as={Link} to={sectionAddress(task.eventId, "tasks", { task: task.id })} />
      ) : (
        <Button {...look} disabled />
      )}
    </SurfaceCard>
  );
}
