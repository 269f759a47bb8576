/*
 * Shows one schedule as a sentence about when it goes out, with its notes and its buttons. The row
 * changes nothing itself: each button calls back to the parent, which does the saving and hands
 * down the schedule and `isSaving` again.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { RecordRow } from "@/kit/display/RecordList";
import type { Schedule } from "./regular-lists";

interface ScheduleRowProps {
  schedule: Schedule;
  isSaving: boolean;
  onEdit: () => void;
  /**
   * Gets the state that is wanted, not the present one: on a paused schedule the button calls
   * `onPause(false)`.
   */
  onPause: (isPaused: boolean) => void;
  onStop: () => void;
}

export function ScheduleRow({ schedule, isSaving, onEdit, onPause, onStop }: ScheduleRowProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "scheduledExports" });
  const { t: common } = useTranslation("eventManagement", { keyPrefix: "logistics" });
  const { frequency, weekday, includeContacts, isPaused, pausedReason } = schedule;
  const time = useFormat().clock(schedule.time);
  // Only a weekly schedule reads `weekday`: 1 at 08:00 takes the text under `weekdays.1`, while a
  // daily one ignores the number.
  const when =
    frequency === "daily" ? t("everyDay", { time }) : t("everyWeekday", { day: t(`weekdays.${weekday}`), time });
  return (
    <RecordRow
      title={when}
      isStacked
      notes={[includeContacts && t("withContacts"), pausedReason && t(`pausedReasons.${pausedReason}`, "")]}
    >
      {isPaused && <Badge variant="pending" size="small" text={t("paused")} />}
      <Button size="sm" variant="tertiary" onClick={onEdit}>
        {common("edit")}
      </Button>
      <Button size="sm" variant="tertiary" data-confirms disabled={isSaving} onClick={() => onPause(!isPaused)}>
        {t(isPaused ? "resume" : "pause")}
      </Button>
      <Button size="sm" variant="tertiary" onClick={onStop}>
        {t("stop")}
      </Button>
    </RecordRow>
  );
}
