/*
 * Shows a task's priority as a coloured badge, either as the bare word in capitals or as a full
 * phrase.
 */
import { useTranslation } from "react-i18next";
import { Badge, type BadgeVariant } from "@/kit/badges/Badge";
import { priorityOf } from "../task-words";
import type { EmTask } from "../tasks";

/**
 * Keyed by what priorityOf can return, so a new priority does not compile without a look.
 */
const LOOKS: Record<ReturnType<typeof priorityOf>, BadgeVariant> = {
  urgent: "danger",
  high: "pending",
  medium: "silver",
  low: "tertiary",
};

interface PriorityBadgeProps {
  task: EmTask;
  /** "High priority", where nothing else says what "high" is about. */
  isSpeltOut?: boolean;
}

export function PriorityBadge({ task, isSpeltOut }: PriorityBadgeProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "tasks" });
  // An unknown or missing priority comes back as "medium", so both lookups below find an entry.
  const priority = priorityOf(task);
  const label = t(`priorities.${priority}`);
  return (
    <Badge
      size="small"
      variant={LOOKS[priority]}
      text={isSpeltOut ? t("priorityLabel", { priority: label }) : label}
      className={isSpeltOut ? undefined : "tw:uppercase"}
    />
  );
}
