/*
 * Shows the campaigns of a brand, or of one event, with tabs, search and filters over a paged
 * table. `usePagedList` holds the filters, rows and `meta`, and the controls write back through
 * `setFilters`. The list refreshes itself while older history is being imported or a message is
 * going out. The same import flag also drives the callout and holds back the empty state.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { EventPicker } from "@/kernel/pickers/EventPicker";
import { Select } from "@/kit/select/Select";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { FilterBar } from "@/kit/table/FilterBar";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { useMessagingPaths } from "./design-editor-slot";
import { MessagingHubLayout } from "./MessagingHubLayout";
import { campaignsQuery } from "./campaign-service";
import { CampaignTable } from "./CampaignTable";
import { NewMessageButtons } from "./templates/TemplatePickerDialog";

const POLL_MS = 3000;
/**
 * At one poll every three seconds this allows about 40 refreshes for an import before the page
 * gives up waiting.
 */
const IMPORT_WAIT_MS = 120_000;

const isImporting = (meta: Record<string, unknown> | undefined) => meta?.classic_history === "importing";

export function CampaignsPage({ brandId }: { brandId: string }) {
  const { t } = useTranslation("messaging");
  const { event } = useMessagingPaths(brandId);
  // Passing the function itself reads the clock once, on the first render. A fresh time on each
  // render would keep the import wait from ever running out.
  const [openedAt] = useState(Date.now);
  // Within an event the query is already given that event's id, so the event filter is left out,
  // as is its picker below.
  const campaigns = usePagedList(campaignsQuery(brandId, event?.id), {
    filters: { status: "", channel: "", ...(!event && { event_id: "" }) } as Record<
      "status" | "channel" | "event_id",
      string
    >,
    pageSize: 25,
    staleTime: 15_000,
    // Gives the interval while there is something to wait for, and `false` otherwise. Reading the
    // latest `meta` and rows, it ends by itself once the import is over and no loaded row is
    // sending.
    refetchInterval: (meta, rows) => {
      // The time limit covers the import only; a row that is sending keeps the polling going
      // however long the page has been open.
      const awaitsImport = isImporting(meta) && Date.now() - openedAt < IMPORT_WAIT_MS;
      return (awaitsImport || rows.some(({ status }) => status === "sending")) && POLL_MS;
    },
  });
  const { filters, setFilters } = campaigns;
  const channels = ["email", "sms"].map((value) => ({ value, label: t(`channel.${value}`) }));
  // The callout depends on `meta` alone, so it may stay after the polling for the import has
  // stopped. During an import an empty list shows no empty state, because rows may still arrive.
  // Otherwise its words depend on whether the list is narrowed.
  return (
    <MessagingHubLayout
      title={t("campaigns.title")}
      subtitle={t("campaigns.subtitle")}
      actions={<NewMessageButtons brandId={brandId} />}
    >
      {isImporting(campaigns.meta) && <Callout>{t("campaigns.historyImporting")}</Callout>}
      <TabsGroup
        aria-label={t("campaigns.statusFilter")}
        tabs={["", "draft", "scheduled", "sent", "failed"].map((value) => ({
          value,
          label: t(`campaigns.filters.${value || "all"}`),
        }))}
        selectedValue={filters.status}
        onChange={(status) => setFilters({ status })}
      />
      <FilterBar
        {...campaigns.filterBar}
        search={{ ...campaigns.filterBar.search, placeholder: t("campaigns.search") }}
      >
        <Select
          ariaLabel={t("campaigns.channelFilter")}
          placeholder={t("campaigns.allChannels")}
          isClearable
          options={channels}
          value={channels.find(({ value }) => value === filters.channel) ?? null}
          onChange={(option) => setFilters({ channel: option?.value ?? "" })}
        />
        {!event && (
          <EventPicker
            ariaLabel={t("editor.event.label")}
            placeholder={t("campaigns.allEvents")}
            isClearable
            brandId={brandId}
            value={filters.event_id}
            onChange={(id: string) => setFilters({ event_id: id })}
          />
        )}
      </FilterBar>
      <LoadState
        of={campaigns}
        failedTitle={t("campaigns.loadFailed")}
        isEmpty={(rows) => !rows.length && !campaigns.table.isLoading}
        empty={
          !isImporting(campaigns.meta) && (
            <EmptyState
              iconName="messaging"
              title={t(campaigns.isNarrowed ? "campaigns.noMatches" : "campaigns.emptyTitle")}
              description={t(campaigns.isNarrowed ? "campaigns.noMatchesDescription" : "campaigns.emptyDescription")}
            />
          )
        }
      >
        {() => <CampaignTable {...campaigns.table} brandId={brandId} aria-label={t("campaigns.title")} />}
      </LoadState>
    </MessagingHubLayout>
  );
}
