/*
 * Sums up a support thread in one line: its status, channel, priority and, in some cases, who has
 * it.
 */
import { useTranslation } from "react-i18next";
import { Badge } from "@/kit/badges/Badge";
import { StatusDot, statusColors } from "@/kit/badges/StatusDot";
import type { SupportThread } from "./support-thread";

/**
 * Looked up by the thread's status, so a new status needs a colour here as well as a text.
 */
const STATUS_COLORS = {
  open: statusColors.active,
  reopened: statusColors.attention,
  pending: statusColors.waiting,
  resolved: statusColors.healthy,
};

/**
 * Normal priority gets no badge, `high` gets the milder one and whatever else remains gets
 * `danger`. The assignee shows only for `ksr_support`, and not in the `brand_support` channel.
 */
export function SupportThreadBadges({ thread: { status, channel, priority, assignedTo } }: { thread: SupportThread }) {
  const { t } = useTranslation("supportInbox");
  const look = { as: "span", size: "small" } as const;
  return (
    <span className="tw:flex tw:flex-wrap tw:items-center tw:gap-1.5 tw:text-xs tw:text-ink-soft">
      <StatusDot size="sm" color={STATUS_COLORS[status]} />
      {t(`status.${status}`)}
      <Badge {...look} variant="silver" text={t(`channels.${channel}`)} />
      {priority !== "normal" && (
        <Badge {...look} variant={priority === "high" ? "pending" : "danger"} text={t(`priority.${priority}`)} />
      )}
      {assignedTo === "ksr_support" && channel !== "brand_support" && (
        <Badge {...look} variant="orin" text={t("assignees.ksrSupport")} />
      )}
    </span>
  );
}
