import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { NotedCell } from "@/kit/table/NotedCell";
import type { Schedule } from "./regular-lists";

interface ScheduleRowProps {
  schedule: Schedule;
  isSaving: boolean;
  onEdit: () => void;
  onPause: (isPaused: boolean) => void;
  onStop: () => void;
}

export function ScheduleRow({ schedule, isSaving, onEdit, onPause, onStop }: ScheduleRowProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "scheduledExports" });
  const { t: common } = useTranslation("eventManagement", { keyPrefix: "logistics" });
  const { frequency, weekday, includeContacts, isPaused, pausedReason } = schedule;
  const time = useFormat().clock(schedule.time);
  const when =
    frequency === "daily" ? t("everyDay", { time }) : t("everyWeekday", { day: t(`weekdays.${weekday}`), time });
  return (
    <li className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-x-3 tw:gap-y-2 tw:py-2.5">
      <NotedCell
        isStacked
        notes={[includeContacts && t("withContacts"), pausedReason && t(`pausedReasons.${pausedReason}`, "")]}
      >
        <span className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
          {when}
          {isPaused && <Badge variant="pending" size="small" text={t("paused")} />}
        </span>
      </NotedCell>
      <div className="tw:flex tw:flex-wrap tw:gap-2">
        <Button size="sm" variant="tertiary" onClick={onEdit}>
          {common("edit")}
        </Button>
        <Button size="sm" variant="tertiary" data-confirms disabled={isSaving} onClick={() => onPause(!isPaused)}>
          {t(isPaused ? "resume" : "pause")}
        </Button>
        <Button size="sm" variant="tertiary" onClick={onStop}>
          {t("stop")}
        </Button>
      </div>
    </li>
  );
}
