/*
 * Shows auto-replies as rows of a DataTable, with the flow written as a sentence, its account, its
 * event and its figures. The component keeps no row state: switching a reply on or off and
 * deleting it go to the writes object handed in, while editing, results and signups go back to the
 * caller through callbacks. A row that fails isKnownFlow still appears, with a general text for
 * its flow and without the edit entry. Clicking a row opens its results.
 */
import { useTranslation } from "react-i18next";
import { useEvent } from "@/kernel/events/event-query";
import { useFormat } from "@/kernel/format/useFormat";
import { useColumn } from "@/kernel/lists/columns";
import { Toggle } from "@/kit/inputs/Toggle";
import { DataTable } from "@/kit/table/DataTable";
import type { DataTableProps } from "@/kit/table/data-table-props";
import { NotedCell } from "@/kit/table/NotedCell";
import { describeAction, describeTrigger } from "./flow-describe";
import { platformKey, shortAccountName, type SocialAccount } from "../accounts/social-accounts";
import { SocialAccountAvatar } from "../accounts/SocialAccountAvatar";
import type { useWorkflowWrites } from "./useWorkflowWrites";
import { isKnownFlow, type AutoReplyWorkflow } from "./workflow";

/**
 * The columns are settled here, so callers can't pass them; the remaining DataTable props go
 * straight through.
 */
interface WorkflowTableProps extends Omit<DataTableProps<AutoReplyWorkflow>, "columns"> {
  accounts: readonly SocialAccount[];
  /**
   * The caller owns this object and also renders its delete dialog, so the table must get that
   * same instance for remove.start to open the dialog on the page.
   */
  writes: ReturnType<typeof useWorkflowWrites>;
  onEdit: (workflow: AutoReplyWorkflow) => void;
  onOpenResults: (workflow: AutoReplyWorkflow) => void;
  onOpenSignups: (workflow: AutoReplyWorkflow) => void;
}

/**
 * A component of its own because useEvent is a hook and can't be called from a column's render
 * function, which runs once per row.
 */
function EventName({ eventId }: { eventId: number }) {
  const { t } = useTranslation("socialWorkflows", { keyPrefix: "table" });
  const event = useEvent(eventId || null).data;
  // An id of 0 means no event and shows a dash. An id whose event is still loading, or has no
  // name, shows the fallback text instead.
  return eventId ? (event?.displayName ?? t("eventFallback")) : "—";
}

export function WorkflowTable(props: WorkflowTableProps) {
  const { accounts, writes, onEdit, onOpenResults, onOpenSignups, ...table } = props;
  const { t } = useTranslation("socialWorkflows");
  const { t: social } = useTranslation("social");
  const format = useFormat();
  const column = useColumn<AutoReplyWorkflow>();
  const { setStatus, remove } = writes;
  // Spread into the options of the count column, which would otherwise leave sorting to the
  // defaults of column.count.
  const fixed = { sortable: false };
  return (
    <DataTable
      {...table}
      aria-label={t("title")}
      onRowClick={onOpenResults}
      columns={[
        {
          key: "name",
          title: t("table.columns.name"),
          width: "minmax(130px, 2fr)",
          isPrimaryTextColor: true,
          className: "tw:font-medium",
        },
        {
          key: "flow",
          title: t("table.columns.flow"),
          width: "minmax(190px, 3fr)",
          // The check has to come before the describe functions, which take only the known trigger
          // and action types. A comment_keyword flow with the word "tickets" reads "A fan comments
          // TICKETS", then an arrow and the action.
          render: (workflow) =>
            isKnownFlow(workflow)
              ? `${describeTrigger(t, workflow.triggerType, workflow.triggerConfig.words)} → ${describeAction(t, workflow.actionType)}`
              : t("describe.unknownFlow"),
        },
        {
          key: "account",
          title: t("table.columns.account"),
          width: "minmax(135px, 1.5fr)",
          // The row carries only the account's id. While the accounts are loading the page passes
          // an empty list, so the cell shows a dash until they arrive, as it does for an id that
          // isn't in the list.
          render({ accountId }) {
            const account = accounts.find(({ id }) => id === accountId);
            return account ? (
              <span className="tw:flex tw:min-w-0 tw:items-center tw:gap-2">
                <SocialAccountAvatar account={account} size={24} />
                <NotedCell notes={social(platformKey(account.platform))}>{shortAccountName(account, social)}</NotedCell>
              </span>
            ) : (
              "—"
            );
          },
        },
        {
          key: "event",
          title: t("table.columns.event"),
          width: "minmax(115px, 1.5fr)",
          render: ({ actionConfig }) => <EventName eventId={actionConfig.eventId} />,
        },
        column.count("sent", t("table.columns.sent"), { ...fixed, value: ({ stats }) => stats.dmsSent }),
        {
          key: "lastTriggeredAt",
          title: t("table.columns.lastTriggered"),
          width: "minmax(110px, 1fr)",
          render: ({ lastTriggeredAt }) => format.relative(lastTriggeredAt, t("table.neverTriggered")),
        },
        {
          key: "status",
          title: t("table.columns.status"),
          width: "96px",
          isMobileSummary: true,
          disableRowExpand: true,
          // The switch follows the row's status and not a state of its own, and any status other
          // than "active" reads as off. Only the row whose change is pending is locked. The row's
          // lockVersion goes along with the new status, so the write names the version the user
          // was looking at.
          render: ({ id, name, status, lockVersion }) => (
            <Toggle
              aria-label={t("table.toggleLabel", { name })}
              onText={t("table.on")}
              offText={t("table.off")}
              checked={status === "active"}
              disabled={setStatus.pendingInput?.id === id}
              data-confirms
              onChange={(_, isOn) => setStatus.start({ id, status: isOn ? "active" : "paused", lockVersion })}
            />
          ),
        },
      ]}
      rowMenu={(workflow) => [
        isKnownFlow(workflow) && { label: t("table.edit"), onClick: () => onEdit(workflow) },
        { label: t("table.results"), onClick: () => onOpenResults(workflow) },
        workflow.rawActionType === "follower_presale_signup" && {
          label: t("table.presaleSignups"),
          // The condition reads rawActionType and not isKnownFlow, so this entry doesn't depend on
          // whether the row can be edited.
          onClick: () => onOpenSignups(workflow),
        },
        { label: t("table.delete"), variant: "danger", onClick: () => remove.start(workflow) },
      ]}
    />
  );
}
