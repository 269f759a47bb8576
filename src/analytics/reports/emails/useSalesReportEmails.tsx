/*
 * Builds a page's button, status line and dialog for the report e-mails from one query and one
 * open flag. The status line appears once the settings show that somebody gets the report. If the
 * dialog is opened before the settings are there, a plain modal shows the load state and gives way
 * to the real dialog when they arrive.
 */
import { useQuery } from "@tanstack/react-query";
import { useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import type { Action } from "@/kit/actions/Actions";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { LoadState } from "@/kit/status/LoadState";
import { useMay } from "@/kernel/roles/useMay";
import { whenWanted } from "@/kernel/when-wanted";
import { reportProblemOf } from "../../report-problem";
import { settingsQuery } from "./report-settings";
import { useScheduleText } from "./useScheduleText";

const SalesReportEmailsDialog = whenWanted(
  async () => (await import("./SalesReportEmailsDialog")).SalesReportEmailsDialog,
);

/**
 * The action that opens the open event's report e-mails, and what stands beside it. Empty for those who may not set them.
 * Its page loads "salesReportEmails".
 */
export function useSalesReportEmails(eventId: string): { action?: Action; status?: ReactNode; dialog?: ReactNode } {
  const { t } = useTranslation("salesReportEmails");
  const scheduleText = useScheduleText();
  const [isOpen, setOpen] = useState(false);
  const mayManage = useMay("event.manage");
  // Without the permission no request is sent.
  const query = useQuery({ ...settingsQuery(eventId), enabled: mayManage });
  // This return must stay below the hooks, which React needs in the same order on each render.
  // Other errors pass on, so the opened modal can show them.
  if (!mayManage || reportProblemOf(query.error)?.isRefusal) return {};

  const settings = query.data?.salesReportEmails;
  const close = () => setOpen(false);
  return {
    action: { label: t("open"), startIcon: "send", onClick: () => setOpen(true) },
    status: settings?.enabled && settings.recipients.length > 0 && (
      <output className="tw:text-sm tw:text-ink-soft">
        {t("status.on", { schedule: scheduleText(settings), count: settings.recipients.length })}
      </output>
    ),
    dialog:
      isOpen &&
      (settings ? (
        <SalesReportEmailsDialog eventId={eventId} settings={settings} onClose={close} />
      ) : (
        <BaseModal isOpen title={t("title")} size="lg" onClose={close}>
          <LoadState of={query}>{() => null}</LoadState>
        </BaseModal>
      )),
  };
}
