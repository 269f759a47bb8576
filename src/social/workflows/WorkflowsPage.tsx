/*
 * Lists a brand's auto-replies and opens the panels that work on them: the builder, the results
 * and the presale signups. One useWorkflowWrites instance serves the table, the builder and the
 * delete dialog, so all three see the same pending writes. The builder opens from local state, set
 * by the create buttons, a table row or a gallery template, while the other two panels follow an
 * open record id. The template gallery stands outside the list's load state and so stays usable
 * when the list is empty or failed.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useOpenRecord } from "@/kernel/lists/useOpenRecord";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { toPositiveSafeInteger } from "@/kernel/api/loose-values";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { RefreshFailedAlert } from "@/kit/status/RefreshingSection";
import { filterAccountsByCapabilities, useSocialAccounts } from "../accounts/social-accounts";
import { SocialLayout } from "../frame/SocialLayout";
import { useSocialLive } from "../frame/SocialLiveProvider";
import { useSocialAccess } from "../frame/useSocialAccess";
import { PresaleSignups } from "./PresaleSignups";
import { useWorkflowWrites } from "./useWorkflowWrites";
import { workflowsPath, workflowsQuery, type AutoReplyWorkflow, type WorkflowTemplate } from "./workflow";
import { WorkflowBuilder } from "./WorkflowBuilder";
import { WorkflowResults } from "./WorkflowResults";
import { WorkflowTable } from "./WorkflowTable";
import { WorkflowTemplateGallery } from "./WorkflowTemplateGallery";
import { ListTotals } from "../frame/ListTotals";

export function WorkflowsPage() {
  const { t } = useTranslation("socialWorkflows");
  const { t: accountTexts } = useTranslation("socialAccounts");
  const brandId = useOpenBrand().id;
  const { isBrandAdmin, isKsStaff } = useSocialAccess();
  const accounts = useSocialAccounts(brandId);
  // Also empty while the accounts are loading, so the empty state checks accounts.data before it
  // says that no account fits. The builder gets these accounts plus the one its starting workflow
  // already names; otherwise editing a reply whose account has lost direct messages would leave
  // that account out of the selector.
  const able = filterAccountsByCapabilities(accounts.data ?? [], ["directMessages"]);
  useSocialLive("activity", workflowsPath(brandId));
  const workflows = usePagedList(workflowsQuery(brandId));
  const writes = useWorkflowWrites(brandId);
  // Undefined keeps the builder closed, an empty object opens it blank, and from opens it filled
  // in from a workflow or a template.
  const [built, setBuilt] = useState<{ from?: AutoReplyWorkflow | WorkflowTemplate }>();
  const results = useOpenRecord("workflow_id");
  const presale = useOpenRecord("presale_id");
  const create = () => setBuilt({});
  // Only a saved workflow has an id, which tells it apart from a template. With an id the builder
  // is given the list's current copy of that workflow; for a template, or a workflow no longer in
  // the loaded rows, it keeps the object it was opened with.
  const editedId = built?.from && "id" in built.from ? built.from.id : undefined;
  // The id arrives as text. One that toPositiveSafeInteger rejects leaves the results closed
  // instead of asking for a workflow that can't exist; presaleId follows the same rule.
  const openId = toPositiveSafeInteger(results.id);
  const presaleId = toPositiveSafeInteger(presale.id);

  // A refresh that fails while rows are already loaded shows an alert above them, and its retry
  // fetches the list again.
  return (
    <SocialLayout
      section="workflows"
      title={t("title")}
      subtitle={t("explainer")}
      actions={
        able.length > 0 && (
          <Button startIcon={<Icon name="plus" />} onClick={create}>
            {t("newWorkflow")}
          </Button>
        )
      }
    >
      {workflows.isError && workflows.data && <RefreshFailedAlert onRetry={workflows.refetch} />}
      <LoadState
        of={workflows}
        failedTitle={t("loadFailed")}
        isEmpty={() => workflows.isEmpty}
        empty={
          <EmptyState
            iconName="messaging"
            title={t("empty.title")}
            description={accounts.data && !able.length ? t("gallery.unavailable.no_account") : t("empty.description")}
            actions={
              accounts.data &&
              (able.length ? (
                <Button onClick={create}>{t("empty.cta")}</Button>
              ) : (
                <Button as={Link} to={`/brand/${brandId}/social/accounts`}>
                  {accountTexts("actions.connect")}
                </Button>
              ))
            }
          />
        }
      >
        {(rows) => (
          <>
            <ListTotals
              catalogue="socialWorkflows"
              totals={workflowTotals(rows)}
              isAll={workflows.total <= rows.length}
            />
            <WorkflowTable
              {...workflows.table}
              accounts={accounts.data ?? []}
              writes={writes}
              onEdit={(from) => setBuilt({ from })}
              onOpenResults={({ id }) => results.open(String(id))}
              onOpenSignups={({ id }) => presale.open(String(id))}
            />
          </>
        )}
      </LoadState>
      <WorkflowTemplateGallery
        brandId={brandId}
        canCreate={isBrandAdmin || isKsStaff}
        onUseTemplate={(from) => setBuilt({ from })}
      />
      {writes.remove.dialog}
      {built && (
        <WorkflowBuilder
          brandId={brandId}
          accounts={accounts.data?.filter((each) => able.includes(each) || each.id === built.from?.accountId) ?? []}
          // A colleague's change reaches the form while it is untouched.
          from={workflows.data?.find(({ id }) => id === editedId) ?? built.from}
          writes={writes}
          onClose={() => setBuilt(undefined)}
        />
      )}
      {openId && <WorkflowResults brandId={brandId} workflowId={openId} onClose={results.close} />}
      {presaleId && <PresaleSignups brandId={brandId} workflowId={presaleId} onClose={presale.close} />}
    </SocialLayout>
  );
}

/**
 * Counts only the rows handed in. An active reply with 3 messages sent and a paused one with 4
 * give active 1 and sent 7. With 20 rows loaded of 50, the caller sets isAll to false, so
 * ListTotals knows that the figures are partial.
 */
const workflowTotals = (rows: readonly AutoReplyWorkflow[]) => ({
  active: rows.filter(({ status }) => status === "active").length,
  sent: rows.reduce((total, { stats }) => total + stats.dmsSent, 0),
});
