import { Fragment, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { cn } from "@/kit/cn";
import { OverlayTrigger } from "@/kit/popups/OverlayTrigger";
import { taskDueState } from "../days";
import { dueText } from "../task-words";
import type { EmTask } from "../tasks";
import { describeRecurrenceRule } from "./recurrence-words";
import { useAssigneeNames } from "./useTeamLeavers";

interface TaskFactsProps {
  task: EmTask;
  /** What the task is about, where that is a record with a name. */
  subject?: string;
  /** Where nothing else says when it is due. */
  withDue?: boolean;
  /** Others that must be done first. */
  waitsFor?: number;
}

/** The quiet line of a task: its area, what it is about, who does it, when it is due, and how it repeats. */
export function TaskFacts({ task, subject, withDue, waitsFor = 0 }: TaskFactsProps) {
  const { t } = useTranslation("eventManagement");
  const format = useFormat();
  const assignees = useAssigneeNames(task);
  const due = taskDueState(task);
  const isPressing = due.state === "overdue" || due.state === "due-today";
  const repeats = describeRecurrenceRule(task.recurrenceRule, format);
  const facts: [string, ReactNode][] = [
    ["module", t(`modules.${task.module}`)],
    ["subject", subject],
    ["assignee", assignees],
    ["due", withDue && <span className={cn(isPressing && "tw:text-danger")}>{dueText(due)}</span>],
    [
      "repeats",
      repeats && (
        <OverlayTrigger tooltip={repeats} placement="top">
          <span className="tw:relative">↻ {repeats}</span>
        </OverlayTrigger>
      ),
    ],
    ["waits", waitsFor > 0 && t("tasks.waitsFor", { count: waitsFor })],
  ];
  const given = facts.filter(([key, fact]) => fact && (key !== "due" || due.state !== "no-due-date"));
  return (
    <p className="tw:text-sm tw:font-normal tw:wrap-anywhere tw:text-ink-soft">
      {given.map(([key, fact], place) => (
        <Fragment key={key}>
          {place > 0 && <span aria-hidden> · </span>}
          {fact}
        </Fragment>
      ))}
    </p>
  );
}
