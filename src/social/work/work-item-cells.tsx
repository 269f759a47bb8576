/*
 * Draws the table cells that say why a work item matters and who has it, with the badge colours of
 * the priorities. Both components work from the item alone and choose between several fields,
 * falling back to a dash or a short text when none of them has anything to show.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Badge, type BadgeVariant } from "@/kit/badges/Badge";
import { InlineAvatar } from "@/kit/display/InlineAvatar";
import type { WorkItem, WorkItemPriority } from "./work-items";

export const PRIORITY_BADGES: Record<WorkItemPriority, BadgeVariant> = {
  urgent: "danger",
  high: "pending",
  normal: "silver",
  low: "tertiary",
};

/**
 * Partial on purpose of the lookup: a sentiment that isn't listed gives undefined, and so no
 * badge.
 */
const SENTIMENTS: Partial<Record<string, BadgeVariant>> = {
  frustrated: "danger",
  negative: "danger",
  positive: "success",
};

/** Why an item matters. */
export function WorkItemSignals({ item }: { item: WorkItem }) {
  const { t } = useTranslation("socialWork");
  const format = useFormat();
  const { sentiment, highValue, eventWithinHours: hours } = item.prioritySignals;
  const mood = SENTIMENTS[sentiment];
  // Needs both a positive amount and a currency. Otherwise the general high-value label is used,
  // if the item is flagged so; the two never appear together.
  const amount = item.valueAmount > 0 && item.currency && format.money(item.valueAmount, item.currency);
  const value = amount ? t("signals.spent", { amount }) : highValue && t("signals.highValue");
  // Null or negative hours give no badge, while 0 still does. From 48 hours on it counts in days:
  // 60 hours are 2.5 days, shown as 3. The limit is tested before rounding, so 47.6 hours are
  // shown as 48 hours, not as 2 days.
  const event =
    hours !== null &&
    hours >= 0 &&
    (hours >= 48
      ? t("signals.eventDays", { days: format.number(Math.round(hours / 24)) })
      : t("signals.eventSoon", { hours: format.number(Math.round(hours)) }));
  if (!mood && !value && !event) return "—";
  return (
    <span className="tw:flex tw:min-w-0 tw:flex-wrap tw:gap-1">
      {mood && <Badge size="small" variant={mood} text={t(`sentiment.${sentiment}`)} />}
      {value && <Badge size="small" variant="pending" text={value} />}
      {event && <Badge size="small" variant="pending" text={event} />}
    </span>
  );
}

/** Who deals with an item, or has. */
export function WorkItemPerson({ item }: { item: WorkItem }) {
  const { t } = useTranslation("socialWork");
  const format = useFormat();
  const isDone = item.status === "done";
  // A done item shows who finished it and when, any other who has it now, even if a done item
  // still has an assignee.
  const [person, personId, at] = isDone
    ? [item.doneBy, item.doneByCustomerId, item.doneAt]
    : [item.assignee, item.assigneeCustomerId, item.assignedAt];
  // An id without a readable person still means that somebody had the item, hence the "former
  // member" text. Only when both are missing does the cell say that it is unassigned or was
  // handled automatically.
  const name = person?.displayName ?? (personId && t("formerMember"));
  if (!name) return <span className="tw:text-ink-soft">{t(isDone ? "handledAutomatically" : "unassigned")}</span>;
  return (
    <span className="tw:flex tw:min-w-0 tw:items-center tw:gap-2">
      <InlineAvatar name={name} size={28} tone="ghost" ariaHidden />
      <span className="tw:min-w-0">
        <span className="tw:block tw:truncate">{name}</span>
        {at && (
          <span className="tw:block tw:truncate tw:text-sm tw:text-ink-soft">
            {t(isDone ? "completedAt" : "assignedAt", { time: format.relative(at) })}
          </span>
        )}
      </span>
    </span>
  );
}
