/*
 * Lists the invitations of an event that are still waiting for their send time and lets the user
 * delete one. The list is polled, and when it gets shorter the path of the sent invitations is
 * refreshed, so that the two lists on the page keep in step. The query's data drives both the
 * table and this comparison.
 */
import { useQuery } from "@tanstack/react-query";
import { useEffect, useRef } from "react";
import { useTranslation } from "react-i18next";
import { refresh } from "@/kernel/cache/refresh";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { Card } from "@/kit/layout/Card";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { deleteScheduledInvitation, invitationsPath, scheduledInvitationsQuery } from "../invitation-service";
import { scheduledPath, type ScheduledInvitation } from "../invitation-service";
import { unlockedTypesOf } from "./invitation-rules";

/**
 * Half a minute, in milliseconds.
 */
const POLL_MS = 30_000;

/** Shows nothing while nothing is scheduled. */
export function ScheduledInvitationsList({ eventId }: { eventId: string }) {
  const { t } = useTranslation("events");
  const format = useFormat();
  const scheduled = useQuery({ ...scheduledInvitationsQuery(eventId), refetchInterval: POLL_MS });
  // Its dialog is rendered outside `LoadState`, so it doesn't depend on the table still being
  // there.
  const remove = useWrite({
    write: ({ id }: ScheduledInvitation) => deleteScheduledInvitation(eventId, id),
    refreshes: { path: scheduledPath(eventId) },
    confirm: {
      title: t("common:warning"),
      message: t("invitation.deleteScheduledConfirm"),
      confirmLabel: t("common:confirm"),
    },
  });

  // What leaves this list has gone out, and belongs in the other.
  const count = scheduled.data?.length ?? 0;
  // A ref and not state, because remembering the count must not cause another render.
  const countBefore = useRef(count);
  // Compares first and stores afterwards; the other way round the two counts would always be
  // equal. Going from 0 to 3 on loading does nothing, 3 to 2 refreshes the sent list. Deleting a
  // row shrinks the count too and costs one extra refresh.
  useEffect(() => {
    if (count < countBefore.current) void refresh({ path: invitationsPath(eventId) });
    countBefore.current = count;
  }, [count, eventId]);

  const columns: DataTableColumn<ScheduledInvitation>[] = [
    { key: "subject", title: t("invitation.subject"), width: "minmax(180px, 2fr)", isPrimaryTextColor: true },
    {
      key: "recipients",
      title: t("invitation.recipients"),
      isMobileSummary: true,
      width: "minmax(180px, 2fr)",
      // A single recipient is shown by address, while several become a count, such as 12.
      render: ({ recipients }) =>
        recipients.length === 1 ? recipients[0]?.email : t("invitation.recipientCount", { count: recipients.length }),
    },
    {
      key: "ticketType",
      title: t("invitation.columns.ticketType"),
      render: (row) => unlockedTypesOf(row, t),
    },
    {
      key: "scheduleDate",
      title: t("invitation.columns.scheduledAt"),
      width: "170px",
      isMobileSummary: true,
      render: ({ scheduleDate }) => format.venueTime(scheduleDate),
    },
  ];

  return (
    <>
      <LoadState of={scheduled} loading={false} empty={null} failedTitle={t("invitation.scheduledTitle")}>
        {(rows) => (
          <Card title={t("invitation.scheduledTitle")}>
            <DataTable
              aria-label={t("invitation.scheduledTitle")}
              columns={columns}
              data={rows}
              getRowId={({ id }) => id}
              rowMenu={(row) => [{ label: t("common:delete"), variant: "danger", onClick: () => remove.start(row) }]}
            />
          </Card>
        )}
      </LoadState>
      {remove.dialog}
    </>
  );
}
