/*
 * Lets a user pick the moment at which an event is to be published, move a moment already set, or
 * cancel it. The chosen value lives with the caller: the picker reports through `onInputChange`
 * and shows what comes back in `values`, while two error messages are kept here. Saving and
 * cancelling both go out through `onSchedule`, with the action beside the change, so that the
 * caller can name it again in `loadingAction`. Moments are wall-clock strings for the event's time
 * zone, without an offset.
 */
import { useId, useState } from "react";
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { isDayUnknown, type Dated } from "@/kernel/events/event-time";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Button } from "@/kit/actions/Button";
import { DatePicker } from "@/kit/date-picker/DatePicker";
import { FormControl } from "@/kit/form/FormControl";
import { Icon } from "@/kit/icons/Icon";
import { clockTime, toApiClock } from "../form/wall-clock";
import type { StatusChange } from "./process-event-publish";
import { earliestPublishTime, scheduleLimits } from "./schedule-limits";

export type ScheduleAction = "schedule" | "cancel_schedule";

interface SchedulePublishModalProps {
  isOpen: boolean;
  onClose: () => void;
  onSchedule: (data: StatusChange, action: ScheduleAction) => void;
  event: (Pick<Event, "displayName" | "scheduledAt"> & Dated) | null | undefined;
  values: { scheduled_at?: string };
  errors?: { scheduled_at?: string };
  onInputChange: (field: "scheduled_at", value: string) => void;
  loading?: boolean;
  loadingAction?: ScheduleAction | null;
}

export function SchedulePublishModal({
  isOpen,
  onClose,
  onSchedule,
  event,
  values,
  errors,
  onInputChange,
  loading = false,
  loadingAction = null,
}: SchedulePublishModalProps) {
  const { t } = useTranslation("events");
  const fieldId = useId();
  // Set when the user saves without a moment, and cleared by the next change in the picker.
  const [ownError, setOwnError] = useState("");
  // What the picker last reported through `onRefusal`. While it is set, `schedule` sends nothing,
  // and its text goes before the other two errors in the field.
  const [refusal, setRefusal] = useState<string>();
  // The hooks stand above this return because React needs the same hooks in the same order on each
  // render, with or without an event.
  if (!event) return null;

  const isScheduled = !!event.scheduledAt;
  const chosen = values.scheduled_at ?? "";
  // This just shows a warning below the field; `schedule` doesn't look at it. An event whose day
  // is unknown has no end to compare with, so it gets no warning.
  const isTooLate = clockTime(chosen) >= clockTime(event.endDate) && !isDayUnknown(event);
  // Worked out anew on each render, so the limit moves on while the dialog stays open.
  const earliest = earliestPublishTime(event.timezone);
  // Both buttons are disabled during a request, but the busy look goes to the one whose action is
  // running.
  const stateOf = (action: ScheduleAction) => ({ isLoading: loading && loadingAction === action, disabled: loading });

  function schedule() {
    // The refusal is already shown in the field, so no second message is set.
    if (refusal) return;
    if (!chosen) return setOwnError(t("scheduleModal.required"));
    onSchedule({ status: "scheduled", scheduled_at: toApiClock(chosen) }, "schedule");
  }

  return (
    <BaseModal
      isOpen={isOpen}
      onClose={() => !loading && onClose()}
      size="sm"
      destroyOnClose
      title={t(isScheduled ? "scheduleModal.scheduledPublish" : "scheduleModal.schedulePublish")}
      actions={
        <>
          {isScheduled && (
            <Button
              variant="tertiary"
              startIcon={<Icon name="cross" />}
              data-confirms
              {...stateOf("cancel_schedule")}
              onClick={() => onSchedule({ status: "unpublished", scheduled_at: "" }, "cancel_schedule")}
            >
              {t("scheduleModal.cancelSchedule")}
            </Button>
          )}
          <Button
            startIcon={<Icon name={isScheduled ? "save" : "calendar-2"} />}
            data-confirms
            {...stateOf("schedule")}
            onClick={schedule}
          >
            {t(isScheduled ? "scheduleModal.saveSchedule" : "scheduleModal.schedulePublish")}
          </Button>
        </>
      }
    >
      <p className="tw:mb-4 tw:text-ink-soft">
        {event.displayName} · {event.timezone || "UTC"}
      </p>
      <FormControl
        required
        htmlFor={fieldId}
        label={t("scheduleModal.whenPublish")}
        hint={t("scheduleModal.timingNote")}
        error={refusal || errors?.scheduled_at || ownError}
      >
        <DatePicker
          id={fieldId}
          name="scheduled_at"
          value={chosen}
          placeholder={t("dateTimePlaceholder")}
          disabled={loading}
          isToCome
          {...scheduleLimits(earliest)}
          onRefusal={setRefusal}
          onChange={(moment) => {
            setOwnError("");
            // A moment before the limit is raised to it: with an earliest of
            // "2030-05-02T00:06:00", "2030-05-02T00:00:00" becomes 00:06. The strings run from
            // year to second, so comparing them as text compares them in time. An empty value
            // passes through, which lets the user clear the field.
            onInputChange("scheduled_at", moment && moment < earliest ? earliest : moment);
          }}
        />
      </FormControl>
      {isTooLate && (
        <output className="tw:mt-2 tw:block tw:text-sm tw:text-caution">{t("scheduleModal.tooLate")}</output>
      )}
      {isScheduled && <p className="tw:mt-4 tw:text-ink-soft">{t("list.marketingGoesOn")}</p>}
    </BaseModal>
  );
}
