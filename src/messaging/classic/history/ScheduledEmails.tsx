/*
 * Lists an event's scheduled e-mails, soonest first, and lets a user read or delete each. The
 * query supplies the rows, and a row's menu either puts the mail-out into the read state, which
 * opens its content, or starts the delete with that row. The delete asks through its own dialog,
 * which is rendered beside the table.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import type { Event } from "@/kernel/events/event";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { Card } from "@/kit/layout/Card";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { mailoutsQuery, type Mailout } from "./mailout";
import { MailoutContent } from "./MailoutContent";

export function ScheduledEmails({ event }: { event: Event }) {
  const { t } = useTranslation("events", { keyPrefix: "messaging" });
  const { t: marketing } = useTranslation("marketing");
  const format = useFormat();
  // The mail-out whose content is open; undefined closes the dialog.
  const [read, setRead] = useState<Mailout>();
  const scheduled = useQuery(mailoutsQuery({ type: "events", id: event.id }, "scheduled_messages"));
  // The row passed to remove.start is what write receives. The refreshed path is the parent of all
  // the event's relationships, thus wider than the scheduled list alone.
  const remove = useWrite({
    write: ({ id }: Mailout) => apiClient.delete(`events/${event.id}/relationships/scheduled_messages/${id}`),
    refreshes: { path: `events/${event.id}/relationships`, brandId: event.owner.id },
    confirm: {
      title: t("deleteScheduledHeader"),
      message: t("deleteScheduledContent"),
      confirmLabel: t("confirmButton"),
      cancelLabel: t("cancelButton"),
      tone: "danger",
    },
    success: t("scheduledDeleted"),
  });
  const columns: DataTableColumn<Mailout>[] = [
    { key: "subject", title: t("columnSubject"), width: "minmax(220px, 3fr)", isPrimaryTextColor: true },
    {
      key: "scheduleDate",
      title: t("columnScheduledAt"),
      width: "190px",
      // The schedule is kept on the venue's clocks, so it is written as venue time and not
      // converted to the reader's zone.
      render: (row) => format.venueTime(row.scheduleDate),
      isMobileSummary: true,
    },
    { key: "fullName", title: t("columnScheduledBy") },
    {
      key: "recipients",
      title: t("columnNoRecipients"),
      align: "right",
      render: (row) => format.number(row.recipients.length),
      // The cell's value is a list, so sorting compares lengths as numbers, which puts 9 before
      // 10.
      sortFn: (a, b) => a.recipients.length - b.recipients.length,
    },
  ];
  // Sorting is switched on for every column here rather than in each definition. The menu offers
  // the content only for a row with a body.
  return (
    <Card title={t("scheduledEmailsTitle")} data-walkthrough="messaging-scheduled-card">
      <LoadState of={scheduled} empty={<p className="tw:text-ink-soft">{t("noScheduledEmails")}</p>}>
        {(data) => (
          <DataTable
            aria-label={t("scheduledEmailsTitle")}
            columns={columns.map((column) => ({ ...column, sortable: true }))}
            data={data}
            getRowId={({ id }) => id}
            initialSort={{ key: "scheduleDate", direction: "asc" }}
            rowMenu={(row) => [
              row.body && { label: marketing("sentEmails.showContent"), onClick: () => setRead(row) },
              { label: t("deleteAction"), variant: "danger", onClick: () => remove.start(row) },
            ]}
          />
        )}
      </LoadState>
      {read && <MailoutContent mailout={read} onClose={() => setRead(undefined)} />}
      {remove.dialog}
    </Card>
  );
}
