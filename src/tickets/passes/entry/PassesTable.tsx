/*
 * Lists the passes issued for an event and lets the user send, edit or delete them one by one, or
 * send all together. The table shows a paged list, while the checks and the send-all count use a
 * query for all passes. Sending and deleting follow the same path: a click starts the action, the
 * user confirms, checkSending compares what was shown with the current passes, and then the
 * request goes out.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { checkUnchanged } from "@/kernel/form/check-unchanged";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { PersonCell } from "@/kit/table/PersonCell";
import { sentences } from "@/kit/values/sentences";
import { fullNameOf } from "../../recipients/recipients";
import { allPassesQuery, passesPath, passesQuery, type Pass, type PassType } from "./entry-passes";
import { EditPassDialog } from "./pass-dialogs";

export function PassesTable({ eventId, passTypes }: { eventId: string; passTypes: PassType[] }) {
  const { t } = useTranslation("events");
  const format = useFormat();
  const path = passesPath(eventId);
  const passes = usePagedList(passesQuery(eventId));
  // Set while the edit dialog is open. The dialog's `now` refetches the list and finds this pass
  // by id, giving undefined if it is no longer among the rows.
  const [edited, setEdited] = useState<Pass>();
  /** A colleague may have sent them since. */
  const checkSending = (shown: Pass[]) =>
    checkUnchanged(allPassesQuery(eventId), shown, (now) => [
      shown.map(({ id }) => now.find((one) => one.id === id)?.sentAt ?? null),
    ]);
  // One action covers a single pass and "all"; which of them it is decides the check, the path and
  // the question.
  const send = useWrite({
    isLetter: true,
    async write(pass: Pass | "all", attempt) {
      // Awaited before the post, so a check that fails keeps anything from being sent. It compares
      // sentAt pass by pass, in the order shown; for "all" it takes the passes that the table has
      // loaded.
      await checkSending(pass === "all" ? (passes.data ?? []) : [pass]);
      return apiClient.post(pass === "all" ? `${path}/send-all` : `${path}/${pass.id}/send`, {}, attempt);
    },
    refreshes: { path },
    success: t("multiEntryPasses.successSent"),
    // The question for all passes is a component, because its count comes from a query hook, which
    // cannot be called inside this function.
    confirm: (pass) => ({
      title: t("multiEntryPasses.confirmation"),
      message: pass === "all" ? <SendAllQuestion eventId={eventId} /> : t("multiEntryPasses.confirmSendPass"),
      confirmLabel: t("common:send"),
    }),
  });
  const remove = useWrite({
    async write(pass: Pass) {
      // Needed here too, since the question depends on sentAt: if the pass has been sent
      // meanwhile, the user agreed without seeing the sentence about its holder.
      await checkSending([pass]);
      return apiClient.delete(`${path}/${pass.id}`);
    },
    refreshes: { path },
    success: t("multiEntryPasses.successDeleted"),
    confirm: ({ sentAt }) => ({
      title: t("multiEntryPasses.warning"),
      message: sentences(t("multiEntryPasses.confirmDeletePass"), sentAt && t("multiEntryPasses.tellHolder")),
      confirmLabel: t("common:delete"),
      tone: "danger",
    }),
  });

  // Undefined when the pass's type is not among passTypes, which the columns below allow for.
  const typeOf = (pass: Pass) => passTypes.find(({ id }) => id === pass.entrypassTypeId);
  const columns: DataTableColumn<Pass>[] = [
    {
      key: "holder",
      title: t("common:personName"),
      width: "minmax(200px, 2fr)",
      isMobileSummary: true,
      render: (pass) => <PersonCell variant="condensed" name={fullNameOf(pass)} email={pass.email} />,
    },
    {
      key: "type",
      title: t("multiEntryPasses.type"),
      isMobileSummary: true,
      render: (pass) => typeOf(pass)?.name ?? "—",
    },
    {
      key: "sentAt",
      title: t("common:status"),
      isMobileSummary: true,
      render: ({ sentAt }) => (
        <Badge
          variant={sentAt ? "success" : "silver"}
          text={t(sentAt ? "multiEntryPasses.sent" : "multiEntryPasses.notSent")}
        />
      ),
    },
    { key: "notes", title: t("multiEntryPasses.notes"), render: ({ issuedByNotes }) => issuedByNotes || "—" },
    {
      key: "maxUses",
      title: t("multiEntryPasses.maxUses"),
      align: "right",
      // The pass's own limit goes before its type's. `??` lets an own limit of 0 stand: own null
      // with type 3 gives 3, own 0 gives 0.
      render: (pass) => format.number(pass.maxUsesPerEvent ?? typeOf(pass)?.maxUsesPerEvent),
    },
  ];

  return (
    <>
      {!passes.isEmpty && (
        <div className="tw:flex tw:items-start tw:gap-2">
          <div className="tw:min-w-0 tw:grow">
            <FilterBar {...passes.filterBar} />
          </div>
          <Button variant="tertiary" fitContent onClick={() => send.start("all")}>
            {t("multiEntryPasses.sendAll")}
          </Button>
        </div>
      )}
      <LoadState
        of={passes}
        isEmpty={() => passes.isEmpty}
        empty={
          <EmptyState
            iconName="credentials"
            title={t("multiEntryPasses.noPasses")}
            description={t("multiEntryPasses.noPassesHint")}
          />
        }
      >
        {() => (
          <DataTable
            {...passes.table}
            aria-label={t("multiEntryPasses.existingPasses")}
            columns={columns}
            rowMenu={(pass) => [
              { label: t("common:send"), onClick: () => send.start(pass) },
              { label: t("common:edit"), onClick: () => setEdited(pass) },
              { label: t("common:delete"), variant: "danger", onClick: () => remove.start(pass) },
            ]}
          />
        )}
      </LoadState>
      {edited && (
        <EditPassDialog
          eventId={eventId}
          pass={edited}
          passTypes={passTypes}
          now={async () => (await passes.refetch()).data?.rows.find(({ id }) => id === edited.id)}
          onClose={() => setEdited(undefined)}
        />
      )}
      {send.dialog}
      {remove.dialog}
    </>
  );
}

/** The table may show only some of them. */
function SendAllQuestion({ eventId }: { eventId: string }) {
  const { t } = useTranslation("events", { keyPrefix: "multiEntryPasses" });
  // Undefined until loaded; then, as with 0, `!!count` is false and the sentence with the number
  // is left out, so the question can appear without waiting.
  const count = useQuery(allPassesQuery(eventId)).data?.length;
  return sentences(t("confirmSendAllPasses"), !!count && t("sendAllReaches", { count }));
}
