/*
 * Draws one task of the queue as a card with its texts, deadline state and a bar for the time
 * used. The state is worked out from the task and the time passed in, and it then decides the
 * badge, the border and the tone of the bar. The badge is exported so that other views show a
 * state in the same way.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Badge, type BadgeVariant } from "@/kit/badges/Badge";
import { cn } from "@/kit/cn";
import { Icon, type IconName } from "@/kit/icons/Icon";
import { ProgressBar } from "@/kit/status/ProgressBar";
import { actionTaskSlaState, taskProgress, taskTexts, type ActionCentreTask, type SlaState } from "./task";

/**
 * A full Record: a new SLA state won't compile until it has a badge here.
 */
const BADGES: Record<SlaState, BadgeVariant> = {
  overdue: "danger",
  resolved_late: "danger",
  urgent: "pending",
  on_track: "orin",
  no_deadline: "silver",
  resolved: "success",
  resolved_on_time: "success",
};

/**
 * Being listed here has two effects: it sets the border colour and turns the progress bar to its
 * warning tone. States left out get the default border and a violet bar.
 */
const BORDERS: Partial<Record<SlaState, string>> = {
  overdue: "tw:border-l-danger",
  resolved_late: "tw:border-l-danger",
  urgent: "tw:border-l-chart-2",
};

export function SlaBadge({ state }: { state: SlaState }) {
  const { t } = useTranslation("banking");
  return <Badge as="span" variant={BADGES[state]} text={t(`actionCenter.sla.${state}`)} />;
}

interface Props {
  task: ActionCentreTask;
  nowMs: number;
  onOpen: () => void;
}

export function ActionTaskCard({ task, nowMs, onOpen }: Props) {
  const { t } = useTranslation("banking", { keyPrefix: "actionCenter" });
  const format = useFormat();
  const state = actionTaskSlaState(task, nowMs);
  const { title, owner, severity } = taskTexts(task);
  // A resolved task shows no due date, so `due` falls back to the text of its state. The same
  // happens to an open task without a deadline.
  const dueAt = task.status === "resolved" ? "" : format.moment(task.dueAt, { fallback: "" });
  const due = dueAt || t(`sla.${state}`);
  // The icon name is also the React key of its fact, so the icons must differ from one another.
  const facts: [IconName, string][] = [
    ["users", owner],
    ["clock-2", dueAt ? t("dueAt", { date: dueAt }) : due],
    ["refresh", t("latestAt", { date: format.moment(task.latestEventAt) })],
  ];
  // The button at the end is stretched over the whole card, which makes every part of it
  // clickable; the card's `relative` is what confines it. The button has no text of its own, so
  // its aria-label has to repeat the title, severity, owner and deadline.
  return (
    <div
      className={cn(
        "tw:relative tw:flex tw:flex-col tw:gap-2 tw:rounded-card tw:border tw:border-l-4 tw:border-line tw:bg-surface tw:p-4 tw:text-sm tw:hover:bg-hover",
        BORDERS[state] ?? "tw:border-l-chart-5",
      )}
    >
      <span className="tw:flex tw:w-full tw:flex-wrap tw:items-center tw:gap-2">
        <span className="tw:mr-auto">
          <span className="tw:font-semibold">{title}</span>{" "}
          <span className="tw:text-ink-soft">{task.subject.label}</span>
        </span>
        <Badge as="span" variant="silver" text={severity} />
        <SlaBadge state={state} />
      </span>
      <span className="tw:flex tw:flex-wrap tw:gap-x-5 tw:gap-y-1 tw:text-ink-soft">
        {facts.map(([icon, value]) => (
          <span key={icon} className="tw:inline-flex tw:items-center tw:gap-1.5">
            <Icon name={icon} /> {value}
          </span>
        ))}
      </span>
      <ProgressBar
        size="thin"
        className="tw:w-full"
        tone={BORDERS[state] ? "warning" : "violet"}
        value={taskProgress(task, nowMs)}
        ariaLabel={t("timeUsed")}
      />
      <button
        type="button"
        aria-label={t("taskAria", { title, severity, owner, due })}
        onClick={onOpen}
        className="tw:absolute tw:inset-0 tw:cursor-pointer tw:rounded-card tw:border-0 tw:bg-transparent"
      />
    </div>
  );
}
