/*
 * Shows a button for an event's report e-mail settings, with a line on the schedule while e-mails
 * are on and have recipients. The permission decides whether the settings are fetched, and the
 * query's state decides what a click opens. With settings at hand it is the dialog; until then a
 * plain modal shows how the query stands, and gives way to the dialog once they arrive.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { asyncComponent } from "@/kernel/async-component";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Icon } from "@/kit/icons/Icon";
import { LoadState } from "@/kit/status/LoadState";
import { useMay } from "@/kernel/roles/useMay";
import { reportProblemOf } from "./report-problem";
import { settingsQuery } from "./reports/emails/report-settings";
import { useScheduleText } from "./reports/emails/useScheduleText";

/**
 * The import sits inside the function, so the dialog's code isn't loaded together with the
 * button's.
 */
const SalesReportEmailsDialog = asyncComponent(
  async () => (await import("./reports/emails/SalesReportEmailsDialog")).SalesReportEmailsDialog,
);

/** Opens the open event's report e-mails; nothing for those who may not set them. Its page loads "salesReportEmails". */
export function SalesReportEmailsButton({ eventId }: { eventId: string }) {
  const { t } = useTranslation("salesReportEmails");
  const scheduleText = useScheduleText();
  const [isOpen, setOpen] = useState(false);
  const mayManage = useMay("event.manage");
  // Without the permission the query stays disabled and sends nothing.
  const query = useQuery({ ...settingsQuery(eventId), enabled: mayManage });
  // Has to follow the hooks, which React needs in the same order on each render. A refusal hides
  // the button; other errors keep it, so the modal can show them.
  if (!mayManage || reportProblemOf(query.error)?.isRefusal) return null;

  const settings = query.data?.salesReportEmails;
  const close = () => setOpen(false);
  return (
    <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-3 tw:gap-y-1">
      {settings?.enabled && settings.recipients.length > 0 && (
        <output className="tw:text-sm tw:text-ink-soft">
          {t("status.on", { schedule: scheduleText(settings), count: settings.recipients.length })}
        </output>
      )}
      <Button variant="tertiary" startIcon={<Icon name="send" />} onClick={() => setOpen(true)}>
        {t("open")}
      </Button>
      {isOpen && settings && <SalesReportEmailsDialog eventId={eventId} settings={settings} onClose={close} />}
      {isOpen && !settings && (
        <BaseModal isOpen title={t("title")} size="lg" onClose={close}>
          <LoadState of={query}>{() => null}</LoadState>
        </BaseModal>
      )}
    </div>
  );
}
