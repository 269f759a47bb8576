/*
 * Shows an event's operations tasks in three groups and lets permitted users act on them. The
 * section loads the tasks and the event's days, works out one event date and passes it to the
 * rows, which count their due days from it. A row changes plain status through the collection,
 * while resolving, dismissing and chasing are posted to addresses of their own and then refresh
 * the same path. The chase button opens a dialog with the draft email, and confirming there sends
 * the request.
 */
import { addDays, format as formatDate, isValid, parseISO } from "date-fns";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { eventDays } from "@/artists/event-days";
import { apiClient } from "@/kernel/api/api-client";
import { useDatedEvent } from "@/kernel/events/useOpenEvent";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { ConfirmModal } from "@/kit/dialogs/ConfirmModal";
import { Card } from "@/kit/layout/Card";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { NamedItem } from "@/kit/layout/NamedItem";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { noted } from "@/kit/values/sentences";
import { operationsTasksWalkthrough } from "@/kit/walkthrough/definitions/workspace";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { describeEventManagementFailure } from "../describe-failure";
import { EventOffNotice } from "../EventOffNotice";
import { TaskDueBadge } from "./TaskDueBadge";
import { useCollection } from "../useCollection";
import { useWorkspace } from "../useWorkspace";
import { operationsTasks, type OperationsTask } from "./operations-tasks";

/**
 * Completion is tested first, so a finished task lands in "done" even if it still carries an
 * escalation or a signal. An open task with both appears once, under "attention".
 */
const groupOf = ({ status, escalationReason, signal }: OperationsTask) =>
  status === "complete" ? "done" : escalationReason || signal ? "attention" : "watching";

/** What Orin keeps an eye on until the event: she finds out what is settled, and chases what is late. */
export function AutopilotSection() {
  const { t } = useTranslation("eventManagement", { keyPrefix: "autopilot" });
  const tasks = useCollection(operationsTasks);
  const { rows: days } = useCollection(eventDays);
  const { startDate = "" } = useDatedEvent();
  // The time is cut off so that days compare as plain text. With a first day of 2027-06-12 and
  // days on the 10th, 12th and 13th, the 12th is found. Without a start date firstDay is "", which
  // every day passes, so the earliest one is taken. If all days lie before firstDay, firstDay
  // itself is used, and without any days the date stays undefined.
  const [firstDay, dates] = [startDate.slice(0, 10), days.map(({ date }) => date).toSorted()];
  // Days of building up come before it, and so do all days while a postponed event's new one is hidden.
  const eventDate = dates.find((date) => date >= firstDay) ?? (dates.length ? firstDay : undefined);
  useWalkthrough(operationsTasksWalkthrough);
  return (
    <DashboardSectionShell title={t("title")} subtitle={t("subtitle")}>
      <LoadState
        of={tasks}
        empty={<EmptyState iconName="sparkle" title={t("none")} description={!startDate && t("noneHint")} />}
      >
        {(rows) => (
          <div data-walkthrough={operationsTasksWalkthrough.anchors.list} className="tw:flex tw:flex-col tw:gap-5">
            {(["attention", "watching", "done"] as const).map((group) => {
              // Filtering keeps the order of the rows as loaded, and a group without tasks gets no
              // card.
              const inGroup = rows.filter((task) => groupOf(task) === group);
              return (
                inGroup.length > 0 && (
                  <Card key={group} title={noted(t(`groups.${group}`), inGroup.length)}>
                    <ul className="tw:flex tw:flex-col tw:divide-y tw:divide-line">
                      {inGroup.map((task) => (
                        <OperationsTaskRow key={task.id} task={task} eventDate={eventDate} />
                      ))}
                    </ul>
                  </Card>
                )
              );
            })}
          </div>
        )}
      </LoadState>
    </DashboardSectionShell>
  );
}

/**
 * Offsets are counted from the event: for an event on 2027-06-12, an offset of -14 gives
 * "2027-05-29".
 */
function dueDay({ dueOffsetDays }: OperationsTask, eventDate?: string): string | null {
  // A missing date is parsed from "", which date-fns turns into an invalid date instead of
  // throwing. The isValid test must therefore come before formatting, since formatDate throws on
  // such a date.
  const date = parseISO(eventDate ?? "");
  // The offset is compared with null because 0 is a real value: the day of the event itself.
  return dueOffsetDays !== null && isValid(date) ? formatDate(addDays(date, dueOffsetDays), "yyyy-MM-dd") : null;
}

/**
 * One task with its notices and its dialog. Without the permission the texts remain and the
 * buttons go.
 */
function OperationsTaskRow({ task, eventDate }: { task: OperationsTask; eventDate?: string }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "autopilot" });
  const format = useFormat();
  const { eventId, permissions } = useWorkspace();
  const mayAct = permissions.canActOnAutopilot;
  const { change } = useCollection(operationsTasks);
  // The state is set back during rendering, which React allows for a component's own state. The
  // condition is false on the next pass, so this does not loop. Without it the dialog would stay
  // open with no recipient or text once the draft is gone.
  const [isChasing, setChasing] = useState(false);
  // A colleague has sent the draft.
  if (isChasing && !task.draftEmail) setChasing(false);
  const isDone = task.status === "complete";
  const path = `event/${eventId}/operations-tasks`;

  // All three actions share this one write, and pendingInput tells which button has to show the
  // progress.
  const act = useWrite({
    // The action goes into the address and whatever else was given into the body. Resolving task
    // 12 with signal 5 posts signal_id 5 and the shown version to
    // ".../operations-tasks/12/resolve". The version must come from the task on screen, as it
    // states which state the user acted on.
    write: ({ action, ...body }: { action: "resolve" | "dismiss" | "chase"; signal_id?: number }, attempt) =>
      apiClient.post(`${path}/${task.id}/${action}`, { ...body, expected_version: task.version }, attempt),
    refreshes: { path },
    // Anything but "resolve" and "dismiss" falls through to the text for chasing, so a fourth
    // action would need a case here.
    success: (_, { action }) =>
      t(`toasts.${action === "resolve" ? "resolved" : action === "dismiss" ? "dismissed" : "chased"}`),
    failure: (failure) => describeEventManagementFailure(failure),
    // This runs on success alone, so after a failed sending nothing here closes the dialog and the
    // draft stays in view.
    onSuccess: () => setChasing(false),
  });

  // Both notices can show at the same time, and both are hidden as soon as the task is complete.
  // Reopening it brings them back if the record still has them. The chase button needs a draft as
  // well as an open task.
  return (
    <NamedItem as="li" aria-label={task.title} className="tw:flex tw:flex-col tw:gap-2 tw:py-3">
      <div className="tw:flex tw:flex-wrap tw:items-start tw:justify-between tw:gap-x-4 tw:gap-y-2">
        <div className="tw:min-w-0 tw:grow tw:basis-64">
          <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
            <span className="tw:font-medium tw:wrap-anywhere">{task.title}</span>
            <TaskDueBadge task={{ dueDate: dueDay(task, eventDate), done: isDone }} />
          </div>
          <p className="tw:text-sm tw:text-ink-soft">
            {[task.description, task.chasedAt && t("chased", { time: format.relative(task.chasedAt) })]
              .filter(Boolean)
              .join(" · ")}
          </p>
        </div>
        {mayAct && (
          <div className="tw:flex tw:flex-wrap tw:gap-2">
            {task.draftEmail && !isDone && (
              <Button size="sm" variant="tertiary" onClick={() => setChasing(true)}>
                {t("chase")}
              </Button>
            )}
            <Button
              size="sm"
              variant="tertiary"
              data-confirms
              onClick={() => void change(task, { status: isDone ? "pending" : "complete" })}
            >
              {t(isDone ? "reopen" : "markDone")}
            </Button>
          </div>
        )}
      </div>
      {!isDone && task.escalationReason && (
        <Callout iconName="warning">
          {task.escalationReason}
          {mayAct && (
            <Button
              size="sm"
              variant="tertiary"
              data-confirms
              isLoading={act.pendingInput?.action === "dismiss"}
              onClick={() => act.start({ action: "dismiss" })}
            >
              {t("dismissEscalation")}
            </Button>
          )}
        </Callout>
      )}
      {!isDone && task.signal && (
        <Callout iconName="sparkle">
          {t("signal", { summary: task.signal.summary })}
          {mayAct && (
            <Button
              size="sm"
              variant="tertiary"
              data-confirms
              isLoading={act.pendingInput?.action === "resolve"}
              onClick={() => act.start({ action: "resolve", signal_id: Number(task.signal?.id) })}
            >
              {t("resolveBySignal")}
            </Button>
          )}
        </Callout>
      )}
      <ConfirmModal
        isOpen={isChasing}
        title={t("chaseTitle")}
        confirmLabel={t("send")}
        isLoading={act.isPending}
        onConfirm={() => act.start({ action: "chase" })}
        onClose={() => setChasing(false)}
      >
        <div className="tw:flex tw:flex-col tw:gap-2">
          <EventOffNotice />
          <p className="tw:text-sm tw:text-ink-soft">{t("chaseTo", { to: task.draftEmail?.to })}</p>
          <p className="tw:font-semibold">{task.draftEmail?.subject}</p>
          <p className="tw:whitespace-pre-line">{task.draftEmail?.body}</p>
        </div>
      </ConfirmModal>
    </NamedItem>
  );
}
