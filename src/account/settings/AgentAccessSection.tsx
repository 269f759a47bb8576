/*
 * Lists the agent sessions that the user has approved and ends one of them after a question. The
 * query fills the table; a row's action hands its session to `end`, which asks and then starts the
 * `ending` mutation. No row is taken out locally: the list is read again once the mutation
 * settles, so the table follows what the server reports.
 */
import { useMutation, useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { agentIdentityService, formatAgentMoment, type ApprovedAgentSession } from "@/assistant/agent-identity-service";
import { notifyError, notifySuccess } from "@/kernel/store/notices";
import { Card } from "@/kit/layout/Card";
import { DataTable } from "@/kit/table/DataTable";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { accountKeys } from "./account";
import { SectionFailure } from "./SectionFailure";

/** The outside agents that may act for the user, each of which can be sent away. */
export function AgentAccessSection() {
  const { t, i18n } = useTranslation("agentAccess", { keyPrefix: "access" });
  const { confirm, dialog } = useConfirm();
  const agents = useQuery({ queryKey: accountKeys.agents, queryFn: agentIdentityService.listApproved });
  // A session without a name gets the same substitute text in the table, the question and the
  // notices.
  const nameOf = ({ name }: ApprovedAgentSession) => name || t("unnamed");
  const momentOf = ({ approvedAt }: ApprovedAgentSession) => formatAgentMoment(approvedAt, i18n.language);
  const ending = useMutation({
    mutationFn: ({ id }: ApprovedAgentSession) => agentIdentityService.revoke(id),
    onSuccess: (_, agent) => notifySuccess(t("ended", { agent: nameOf(agent) })),
    onError: (_, agent) => notifyError(t("endFailed", { agent: nameOf(agent) })),
    // Runs after a failure too, since a revocation that reported an error may still have taken
    // effect. Returning the promise keeps `ending.isPending` true until the list is read again, so
    // the row buttons stay disabled while the old rows are showing.
    onSettled: () => agents.refetch(),
  });

  async function end(agent: ApprovedAgentSession): Promise<void> {
    const approved = momentOf(agent);
    const isConfirmed = await confirm({
      title: t("confirmEnd", { agent: nameOf(agent) }),
      message: approved ? t("confirmEndDetail", { approved }) : t("confirmEndPlain"),
      confirmLabel: t("endAction"),
      cancelLabel: t("cancel"),
      tone: "danger",
    });
    // `mutate` hands a failure to `onError` and doesn't reject, so `end` can be called without
    // being awaited.
    if (isConfirmed) ending.mutate(agent);
  }

  return (
    <Card icon="intelligence" title={t("title")} aria-label={t("title")} subtitle={t("description")}>
      {agents.isError ? (
        <SectionFailure of={agents} message={t("loadFailed")} retryLabel={t("retry")} />
      ) : agents.data?.length === 0 ? (
        <p className="tw:text-ink-soft">{t("none")}</p>
      ) : (
        <DataTable
          aria-label={t("title")}
          isPaginationEnabled={false}
          minWidth={360}
          mobileBreakpoint={640}
          isLoading={agents.isPending}
          data={agents.data ?? []}
          getRowId={({ id }) => id}
          columns={[
            { key: "name", title: t("nameColumn"), render: nameOf, isPrimaryTextColor: true },
            {
              key: "approvedAt",
              title: t("approvedColumn"),
              // An empty text from the formatter becomes a dash here, while the question in `end`
              // switches to its plain message.
              render: (agent) => momentOf(agent) || "—",
              isMobileSummary: true,
            },
          ]}
          getRowActions={({ id }) => [
            {
              type: "button",
              content: t("endAction"),
              buttonProps: {
                disabled: ending.isPending,
                isLoading: ending.isPending && ending.variables.id === id,
              },
              onClick: (agent) => void end(agent),
            },
          ]}
        />
      )}
      {dialog}
    </Card>
  );
}
