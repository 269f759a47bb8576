/*
 * Lists a brand's campaigns with filters by status and objective, and lets the user pause or
 * resume one from its row menu. A toggle goes from the menu to `toggleCampaignFromList`, which
 * finds out whether to ask first, and on to the `toggle` write. While that runs, the campaign's
 * entry in `marks` replaces its status badge and disables its menu items. `campaignReads` are
 * refreshed by the write, so the row then shows what the server says.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Link, useNavigate } from "react-router";
import { failureMessage } from "@/kernel/api/failures";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Select } from "@/kit/select/Select";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { NotedCell } from "@/kit/table/NotedCell";
import { RowLink } from "@/kit/table/RowLink";
import { comma } from "@/kit/values/sentences";
import { adsCampaignsWalkthrough } from "@/kit/walkthrough/definitions/marketing";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { CAMPAIGN_STATUSES, isStillSpending, OBJECTIVES, type AdsCampaign } from "../ads-records";
import { ADS_STALE_TIME, campaignAddress, campaignReads, campaignsAddress, runCampaign } from "../ads-service";
import { campaignsQuery, draftAddress, useNetworkLabel } from "../ads-service";
import { useBudgetText, useEndText } from "../BudgetSplitView";
import { leadsNowhere } from "../event-page";
import { EventPageNotice } from "../EventPageNotice";
import { CampaignStatus } from "../statuses";
import { useResultToast } from "../useResultToast";

/**
 * The input of one toggle. A single write serves all rows, so the campaign has to travel with the
 * action.
 */
interface Toggle {
  campaign: AdsCampaign;
  action: "pause" | "resume";
  /**
   * Settled before the write starts, because `confirm` picks its dialog synchronously while
   * looking up the event takes a request.
   */
  asksFirst: boolean;
}

export function CampaignsPage() {
  const { t } = useTranslation("ads");
  const format = useFormat();
  const navigate = useNavigate();
  const brandId = useOpenBrand().id;
  // An empty string means that a filter is off; `filter` below relies on this when the user clears
  // a select.
  const campaigns = usePagedList(campaignsQuery(brandId), {
    filters: { status: "", objective: "" },
    staleTime: ADS_STALE_TIME,
  });
  const networkLabel = useNetworkLabel(brandId);
  const budgetText = useBudgetText();
  const endText = useEndText();
  const tellResults = useResultToast();
  // The action under way for each campaign id. Several rows can be in progress at once, each with
  // its own mark.
  const [marks, setMarks] = useState<Record<string, Toggle["action"] | undefined>>({});
  // Waits for the first data.
  useWalkthrough(adsCampaignsWalkthrough, { enabled: !!campaigns.data });

  // Without an action it clears the mark. The updater form matters: toggles of two rows may
  // overlap, and each has to build on the latest marks instead of those of its own render.
  const mark = ({ id }: AdsCampaign, action?: Toggle["action"]) => setMarks((all) => ({ ...all, [id]: action }));
  const toggle = useWrite({
    write({ campaign, action }: Toggle, attempt) {
      // Set here and not before the call, so the badge changes only once the write itself runs.
      mark(campaign, action);
      return runCampaign(brandId, campaign, action, attempt);
    },
    // Only a resume whose ads would lead to a page without tickets for sale asks first, showing
    // the event's notice as the message. Undefined means no dialog.
    confirm: ({ campaign, asksFirst }) =>
      asksFirst
        ? {
            title: t("campaigns.resumeTitle"),
            message: <EventPageNotice eventId={campaign.eventId} />,
            confirmLabel: t("lifecycle.resume"),
          }
        : undefined,
    refreshes: campaignReads(brandId),
    // The keys are put together from the action: "pause" gives `campaigns.pausePartial` and
    // `campaigns.pausedToast`, "resume" gives `campaigns.resumePartial` and
    // `campaigns.resumedToast`. A new action needs texts that fit this pattern.
    onSuccess: (results, { action }) => tellResults(results, `campaigns.${action}Partial`, `campaigns.${action}dToast`),
    failure: (failure) => failureMessage(failure, t("campaigns.toggleFailed")),
  });
  // Runs one toggle from the menu click until the row shows its own status again.
  async function toggleCampaignFromList(campaign: AdsCampaign, action: Toggle["action"]): Promise<void> {
    // Pausing needs no check and skips the request. `leadsNowhere` answers false when the campaign
    // has its own destination or the event can't be loaded, so a failed lookup doesn't hold up a
    // resume.
    const asksFirst = action === "resume" && (await leadsNowhere(campaign));
    // `allSettled` never rejects, so the mark below is cleared after a failure too. The user
    // learns of the failure through the write's `failure` text.
    await Promise.allSettled([toggle({ campaign, action, asksFirst })]);
    mark(campaign);
  }

  // A mark outranks the stored status, which is out of date while the action runs. Inside, `mark`
  // is the entry for this campaign and hides the function of the same name.
  function statusOf(campaign: AdsCampaign) {
    const mark = marks[campaign.id];
    if (mark) return <Badge text={t(`campaigns.marks.${mark}`)} variant="pending" />;
    return <CampaignStatus campaign={campaign} />;
  }

  const columns: DataTableColumn<AdsCampaign>[] = [
    {
      key: "name",
      title: t("campaigns.campaign"),
      width: "minmax(200px, 2fr)",
      isMobileSummary: true,
      render: (campaign) => (
        <NotedCell notes={campaign.eventName}>
          <RowLink to={campaignAddress(brandId, campaign)}>{campaign.name}</RowLink>
        </NotedCell>
      ),
    },
    { key: "status", title: t("campaigns.status"), isMobileSummary: true, render: statusOf },
    { key: "objective", title: t("builder.objective"), render: ({ objective }) => t(`objectives.${objective}`) },
    {
      key: "networks",
      title: t("tabs.networks"),
      width: "minmax(160px, 1.5fr)",
      // No deployments join to an empty string, which `||` turns into the dash.
      render: ({ deployments }) => deployments.map(({ network }) => networkLabel(network)).join(comma()) || "—",
    },
    { key: "startsAt", title: t("builder.startsAt"), render: ({ startsAt }) => format.day(startsAt) },
    {
      key: "budgetCents",
      title: t("builder.budget"),
      align: "right",
      render: (campaign) => <NotedCell notes={endText(campaign)}>{budgetText(campaign)}</NotedCell>,
    },
    {
      key: "spendCents",
      title: t("performance.spend"),
      align: "right",
      render: ({ spendCents, currency }) => format.money(spendCents, currency),
    },
  ];

  // Builds the select for one filter. `section` is where the option labels live and may differ
  // from the name: the "objective" filter reads its labels from `objectives`. An empty filter
  // matches no option and becomes null, which shows the placeholder; clearing the select passes
  // null and is stored as an empty string.
  function filter(name: "status" | "objective", values: readonly string[], section: string) {
    const options = values.map((value) => ({ value, label: t(`${section}.${value}`) }));
    return (
      <Select
        isClearable
        ariaLabel={t(`campaigns.filters.${name}`)}
        placeholder={t(`campaigns.all.${name}`)}
        options={options}
        value={options.find(({ value }) => value === campaigns.filters[name]) ?? null}
        onChange={(option) => campaigns.setFilters({ [name]: option?.value ?? "" })}
      />
    );
  }

  return (
    <DashboardSectionShell
      title={t("campaigns.title")}
      subtitle={t("campaigns.subtitle")}
      walkthroughId="ads-campaigns-intro"
      actions={
        <Button
          as={Link}
          to={`${campaignsAddress(brandId)}/new`}
          startIcon={<Icon name="plus" />}
          data-walkthrough="ads-campaigns-create"
        >
          {t("campaigns.create")}
        </Button>
      }
    >
      {!campaigns.isEmpty && (
        <FilterBar {...campaigns.filterBar} walkthroughId="ads-campaigns-filters">
          {filter("status", CAMPAIGN_STATUSES, "status")}
          {filter("objective", OBJECTIVES, "objectives")}
        </FilterBar>
      )}
      <div data-walkthrough="ads-campaigns-list">
        <LoadState
          of={campaigns}
          failedTitle={t("errors.loadFailedTitle")}
          isEmpty={() => campaigns.isEmpty}
          empty={<EmptyState iconName="promotions" title={t("campaigns.none")} description={t("campaigns.noneHint")} />}
        >
          {() => (
            <DataTable
              {...campaigns.table}
              aria-label={t("campaigns.title")}
              columns={columns}
              emptyViewProps={{ emptyDataTitle: t("campaigns.noneFound") }}
              onRowClick={(campaign) => void navigate(campaignAddress(brandId, campaign))}
              rowMenu={(campaign) => [
                { label: t("campaigns.open"), to: campaignAddress(brandId, campaign) },
                campaign.status === "draft" && {
                  label: t("campaigns.continueDraft"),
                  to: draftAddress(brandId, campaign.id),
                },
                ...(["pause", "resume"] as const).map(
                  (action) =>
                    (action === "pause"
                      ? campaign.status === "active" || isStillSpending(campaign)
                      : campaign.status === "paused") && {
                      label: t(`lifecycle.${action}`),
                      disabled: !!marks[campaign.id],
                      // A paused campaign that is still spending meets both conditions above, so
                      // its menu offers pause as well as resume. Either mark disables both items.
                      // The promise can be dropped, since the outcome is told by toast.
                      onClick: () => void toggleCampaignFromList(campaign, action),
                    },
                ),
              ]}
            />
          )}
        </LoadState>
      </div>
      {toggle.dialog}
    </DashboardSectionShell>
  );
}
