/*
 * Puts the counts of open and overdue tasks into words. With 0 open and 2 overdue it still writes
 * the open count, since "none" beside the badge would contradict it.
 */
import { useTranslation } from "react-i18next";
import { Badge } from "@/kit/badges/Badge";

interface TaskCountsProps {
  open: number;
  overdue: number;
}

export function TaskCounts({ open, overdue }: TaskCountsProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "artists.taskCounts" });
  return (
    <span className="tw:inline-flex tw:flex-wrap tw:items-center tw:gap-1.5">
      {open > 0 || overdue > 0 ? t("open", { count: open }) : t("none")}
      {overdue > 0 && <Badge size="small" variant="danger" text={t("overdue", { count: overdue })} />}
    </span>
  );
}
