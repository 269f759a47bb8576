/*
 * Shows the results of one auto-reply: a strip of totals above a paged table of its runs. The
 * opened workflow is loaded first, and both parts receive it. Totals come straight from the
 * workflow, while the runs are a list of their own, requested only once the workflow is there.
 * Each run's status and outcome are reduced to a catalogue key, which the table translates.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { useColumn } from "@/kernel/lists/columns";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { StatStrip } from "@/kit/display/StatStrip";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import { OpenedWorkflow } from "./OpenedWorkflow";
import { runsQuery, type AutoReplyWorkflow, type WorkflowRun } from "./workflow";

interface WorkflowResultsProps {
  brandId: string;
  workflowId: number;
  onClose: () => void;
}

/** What an auto-reply has brought, and every fan whom it answered. */
export function WorkflowResults({ brandId, workflowId, onClose }: WorkflowResultsProps) {
  const { t } = useTranslation("socialWorkflows", { keyPrefix: "runs" });
  return (
    <OpenedWorkflow
      brandId={brandId}
      workflowId={workflowId}
      titleOf={(workflow) => t("title", { name: workflow?.name ?? "" })}
      onClose={onClose}
    >
      {(workflow) => (
        <div className="tw:flex tw:flex-col tw:gap-5">
          <Figures workflow={workflow} />
          <Runs brandId={brandId} workflow={workflow} />
        </div>
      )}
    </OpenedWorkflow>
  );
}

/**
 * Runs and sent messages come from the workflow's stats, tickets and revenue from its results.
 * Without a currency the revenue can't be written as money, so a dash stands there instead of a
 * bare number.
 */
function Figures({ workflow: { stats, results } }: { workflow: AutoReplyWorkflow }) {
  const { t } = useTranslation("socialWorkflows", { keyPrefix: "results" });
  const format = useFormat();
  const { tickets, revenue, currency, currencyExponent: digits } = results;
  return (
    <StatStrip
      ariaLabel={t("ariaLabel")}
      caption={t("attributionNote")}
      items={[
        { key: "runs", label: t("runs"), value: format.number(stats.runs) },
        { key: "sent", label: t("sent"), value: format.number(stats.dmsSent) },
        { key: "tickets", label: t("tickets"), value: format.number(tickets) },
        { key: "revenue", label: t("revenue"), value: currency ? format.money(revenue, currency, { digits }) : "—" },
      ]}
    />
  );
}

/** What came of a run, as the catalogue's key. */
export function outcomeKey({ status, outcome }: Pick<WorkflowRun, "status" | "outcome">, actionType: string): string {
  // The outcome recorded on the run decides whether it was an invitation. Only a run without one
  // falls back on the workflow's action type.
  const isInvitation = outcome ? outcome === "invitation" : actionType === "send_invitation_dm";
  // Failure is tested first, so that a failed run isn't described by the outcome it carries.
  if (status === "failed") return isInvitation ? "outcomes.failed" : "outcomes.notSent";
  if (isInvitation && status === "skipped") return "outcomes.skipped";
  if (isInvitation && status === "sent") return "outcomes.sent";
  // A recorded outcome other than an invitation names its own key, whatever the remaining status.
  // Without one, "sent" gives the general wording and other statuses count as in progress. An
  // invitation that is neither failed, skipped nor sent ends up in progress too.
  return outcome && !isInvitation
    ? `outcomeKinds.${outcome}`
    : status === "sent"
      ? "outcomeKinds.other"
      : "outcomes.inProgress";
}

function Runs({ brandId, workflow }: { brandId: string; workflow: AutoReplyWorkflow }) {
  const { t } = useTranslation("socialWorkflows", { keyPrefix: "runs" });
  const column = useColumn<WorkflowRun>();
  // The list has its own prefix, distinct from the "signup_" that the presale's list uses.
  const runs = usePagedList(runsQuery(brandId, workflow.id), { prefix: "run_" });
  return (
    <section className="tw:flex tw:flex-col tw:gap-3">
      <p className="tw:text-ink-soft">{t("subtitle")}</p>
      <LoadState
        of={runs}
        failedTitle={t("loadFailed")}
        isEmpty={() => runs.isEmpty}
        empty={<EmptyState description={t("empty")} />}
      >
        {() => (
          <DataTable
            {...runs.table}
            aria-label={t("title", { name: workflow.name })}
            columns={[
              {
                key: "fanUsername",
                title: t("columns.fan"),
                width: "minmax(150px, 1.5fr)",
                // A missing or empty username gets the general word, so a lone "@" can't appear.
                render: ({ fanUsername }) => (fanUsername ? `@${fanUsername}` : t("unknownFan")),
              },
              { key: "triggerText", title: t("columns.comment"), width: "minmax(140px, 2fr)" },
              {
                key: "outcome",
                title: t("columns.outcome"),
                width: "minmax(160px, 2fr)",
                isMobileSummary: true,
                // The key is partly built from the run's data, so an outcome that the catalogue
                // doesn't know falls back to the general wording. The error message is added as a
                // note only when the run failed.
                render: (run) => (
                  <NotedCell notes={run.status === "failed" && run.errorMessage}>
                    {t(outcomeKey(run, workflow.rawActionType), { defaultValue: t("outcomeKinds.other") })}
                  </NotedCell>
                ),
              },
              column.moment("createdAt", t("columns.when"), { sortable: false }),
            ]}
          />
        )}
      </LoadState>
    </section>
  );
}
