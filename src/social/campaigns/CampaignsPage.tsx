/*
 * Shows a brand's campaigns in a table with totals and a status filter, and opens the detail panel
 * and the creation dialog over it. Which campaign is open is kept by `useOpenRecord` under
 * `campaign_id`; a row click, the row menu and a finished creation all set it through `open`. One
 * set of campaign actions serves both the row menus and the panel, and its dialog is rendered once
 * here. The list is tied to live social activity and also polls while a loaded campaign is in
 * flight.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { membersQuery } from "@/brands/team-service";
import { toPositiveSafeInteger } from "@/kernel/api/loose-values";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useFormat } from "@/kernel/format/useFormat";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { useColumn } from "@/kernel/lists/columns";
import { useOpenRecord } from "@/kernel/lists/useOpenRecord";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { Select } from "@/kit/select/Select";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { RefreshFailedAlert } from "@/kit/status/RefreshingSection";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { SocialLayout } from "../frame/SocialLayout";
import { useSocialLive } from "../frame/SocialLiveProvider";
import { CAMPAIGN_STATUSES, campaignsPath, campaignsQuery, campaignTotals, isInFlight } from "./campaign";
import type { SocialCampaign } from "./campaign";
import { CampaignDetail, CampaignStatusBadge } from "./CampaignDetail";
import { CreateCampaignDialog } from "./CreateCampaignDialog";
import { useCampaignActions } from "./useCampaignActions";
import { ListTotals } from "../frame/ListTotals";

/**
 * Applies to the list; an open detail panel polls its own campaign every three seconds.
 */
const POLL_MS = 5000;

export function CampaignsPage() {
  const { t } = useTranslation("socialCampaigns");
  const brandId = useOpenBrand().id;
  const format = useFormat();
  const { user } = useFrameNavigation().viewer;
  // Empty until the members have loaded, so the creator column must cope with finding nobody.
  const team = useQuery(membersQuery({ scope: "brand", id: brandId })).data ?? [];
  const opened = useOpenRecord("campaign_id");
  // The opened id is text, so it is checked before use; the panel below is rendered just for a
  // usable number.
  const openedId = toPositiveSafeInteger(opened.id);
  const [isCreating, setIsCreating] = useState(false);
  const actions = useCampaignActions(brandId);
  useSocialLive("activity", campaignsPath(brandId));
  const campaigns = usePagedList(campaignsQuery(brandId), {
    filters: { status: "" },
    pageSize: 25,
    // Gives `false` when no loaded row is in flight, which turns polling off, and the interval
    // again as soon as one is.
    refetchInterval: (_, rows) => rows.some(isInFlight) && POLL_MS,
  });
  const { filters, setFilters, table } = campaigns;
  const statuses = CAMPAIGN_STATUSES.map((value) => ({ value, label: t(`statuses.${value}`) }));
  // Takes a whole campaign, so the same function fits the row click, the row menu and the dialog's
  // `onCreated`.
  const open = ({ id }: SocialCampaign) => opened.open(String(id));

  const column = useColumn<SocialCampaign>();
  const columns: DataTableColumn<SocialCampaign>[] = [
    {
      key: "name",
      title: t("columns.name"),
      width: "minmax(150px, 2fr)",
      // A campaign may have no name; the dash keeps its cell from being blank.
      render: ({ name }) => <span className="tw:font-medium tw:wrap-anywhere">{name || "—"}</span>,
    },
    {
      key: "campaignType",
      title: t("columns.type"),
      width: "minmax(96px, 0.8fr)",
      render: ({ campaignType }) => t(`typeShort.${campaignType}`),
    },
    {
      key: "status",
      title: t("columns.status"),
      width: "minmax(124px, 1fr)",
      isMobileSummary: true,
      render: (campaign) => <CampaignStatusBadge campaign={campaign} />,
    },
    column.count("totalRecipients", t("columns.recipients"), {
      sortable: false,
      width: "64px",
      // The server may count a draft's people only when it starts.
      value: ({ sentStatus, totalRecipients }) => totalRecipients || (sentStatus === "draft" ? null : 0),
    }),
    {
      key: "sent",
      title: t("columns.sent"),
      width: "minmax(132px, 1fr)",
      render: ({ sentCount, failedCount }) =>
        t("sentSummary", { sent: format.number(sentCount), failed: format.number(failedCount) }),
    },
    {
      key: "results",
      title: t("columns.results"),
      width: "minmax(132px, 1fr)",
      render: ({ clicksCount, ordersCount }) =>
        t("resultsSummary", { clicks: format.number(clicksCount), orders: format.number(ordersCount) }),
    },
    {
      key: "createdBy",
      title: t("columns.createdBy"),
      width: "minmax(112px, 0.8fr)",
      isHiddenOnMobile: true,
      // The viewer is searched before the team, so their own campaigns can be named even before
      // the members have loaded. Ids are compared as text, so 12 matches "12". Someone who isn't
      // found, or has neither a first nor a last name, is shown with the general `teamMember`
      // text.
      render({ createdByCustomerId: by }) {
        const person = [user, ...team].find((each) => String(each?.id) === String(by));
        return [person?.firstName, person?.lastName].filter(Boolean).join(" ") || t("teamMember");
      },
    },
    column.day("createdAt", t("columns.created"), { sortable: false, width: "96px" }),
  ];

  // Used in the header and, with another label, in the empty state. The header leaves it out when
  // the list is empty, where the empty state offers it instead.
  const create = (label: string) => (
    <Button startIcon={<Icon name="plus" />} onClick={() => setIsCreating(true)}>
      {label}
    </Button>
  );
  // A failed refresh shows an alert above the rows still held, whereas a failure without data is
  // left to `LoadState`. Totals are summed over the loaded rows, so `isAll` needs an unfiltered
  // list with nothing left to load: 25 loaded out of 60 is not all. A filter without matches gets
  // its own empty text, so it isn't taken for a brand without campaigns. Clearing the filter sets
  // the status back to "", its starting value.
  return (
    <SocialLayout section="campaigns" subtitle={t("subtitle")} actions={!campaigns.isEmpty && create(t("newCampaign"))}>
      {campaigns.isError && campaigns.data && <RefreshFailedAlert onRetry={campaigns.refetch} />}
      {!!campaigns.data?.length && (
        <ListTotals
          catalogue="socialCampaigns"
          totals={campaignTotals(campaigns.data)}
          isAll={!campaigns.isNarrowed && campaigns.total <= table.data.length}
        />
      )}
      {!campaigns.isEmpty && (
        <FilterBar {...campaigns.filterBar} search={undefined}>
          <Select
            ariaLabel={t("columns.status")}
            placeholder={t("filters.allStatuses")}
            isClearable
            options={statuses}
            value={statuses.find(({ value }) => value === filters.status) ?? null}
            onChange={(option) => setFilters({ status: option?.value ?? "" })}
          />
        </FilterBar>
      )}
      <LoadState
        of={campaigns}
        failedTitle={t("loadFailed")}
        isEmpty={(rows) => !rows.length && !table.isLoading}
        empty={
          campaigns.isNarrowed ? (
            <EmptyState iconName="messaging" title={t("empty.filtered")} />
          ) : (
            <EmptyState
              iconName="messaging"
              title={t("empty.title")}
              description={<span className="tw:whitespace-pre-line">{t("empty.description")}</span>}
              actions={create(t("empty.cta"))}
            />
          )
        }
      >
        {() => (
          <DataTable
            {...table}
            aria-label={t("title")}
            columns={columns}
            onRowClick={open}
            rowMenu={(campaign) => [
              { label: t("actions.view"), onClick: () => open(campaign) },
              ...actions.actionsOf(campaign),
            ]}
            mobileBreakpoint={900}
          />
        )}
      </LoadState>
      {openedId ? (
        <CampaignDetail brandId={brandId} campaignId={openedId} actions={actions} onClose={opened.close} />
      ) : null}
      {isCreating && <CreateCampaignDialog brandId={brandId} onCreated={open} onClose={() => setIsCreating(false)} />}
      {actions.dialog}
    </SocialLayout>
  );
}
