/*
 * Asks for the moment at which a campaign is to go out and hands it to `onConfirm` as a UTC
 * string. One rule, `isFarEnough`, decides the suggested time, the times on offer and the check of
 * the entered value, so the three agree.
 */
import { addHours, lightFormat, startOfHour } from "date-fns";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { timeOf } from "@/kernel/format/dates";
import { DateField } from "@/kit/form/fields";
import { Callout } from "@/kit/status/Callout";
import type { MessagingCampaign } from "../messaging-records";

const LEAD_MS = 5 * 60_000;

/**
 * The clock is read at each call, so a time that was fine when the dialog opened can be too soon
 * later. An invalid date compares as `NaN` and fails.
 */
const isFarEnough = (moment: Date | number) => +moment >= Date.now() + LEAD_MS;

interface ScheduleDialogProps {
  campaign: MessagingCampaign;
  onConfirm: (iso: string) => Promise<unknown>;
  onClose: () => void;
}

/** The time is picked on the viewer's clock. */
export function ScheduleDialog({ campaign, onConfirm, onClose }: ScheduleDialogProps) {
  const { event, channel, purpose, scheduledAt } = campaign;
  const { t } = useTranslation("messaging", { keyPrefix: "schedule" });
  // Fixed at opening, so the suggestion and `minDate` don't shift between renders.
  const [now] = useState(() => new Date());
  const planned = timeOf(scheduledAt);
  // An earlier plan is kept while it is still five minutes ahead. Otherwise, opening at 14:40 adds
  // two hours and cuts to 16:00, which leaves at least an hour.
  const usual = isFarEnough(planned) ? new Date(planned) : startOfHour(addHours(now, 2));
  const zone = Intl.DateTimeFormat().resolvedOptions().timeZone;
  // The initial value carries no offset, and `new Date` reads such a string as local time. At
  // UTC+2, 16:00 is therefore confirmed as 14:00Z.
  return (
    <FormDialog
      size="sm"
      title={t("title")}
      submitLabel={t("confirm")}
      draftName={false}
      initialValues={{ when: lightFormat(usual, "yyyy-MM-dd'T'HH:mm:ss") }}
      onSubmit={({ when }) => onConfirm(new Date(when).toISOString())}
      onClose={onClose}
    >
      <DateField
        name="when"
        label={t("when")}
        hint={t("yourTimezone", { zone })}
        required
        withTime
        isToCome
        minDate={now}
        filterTime={isFarEnough}
        check={(when) => !isFarEnough(new Date(when)) && t("tooSoon")}
      />
      {event?.timezone && event.timezone !== zone && (
        <p className="tw:text-sm tw:text-ink-soft">{t("eventTimezone", { zone: event.timezone })}</p>
      )}
      {channel === "sms" && purpose === "marketing" && <Callout>{t("quietHours")}</Callout>}
    </FormDialog>
  );
}
