/*
 * Shows a brand's fans as a searchable, paged table and, to those who may see customers, offers
 * ways to link a fan to one. For each unlinked row a suggested customer is worked out from the fan
 * and a second query that names suggested customers. That suggestion feeds the customer cell, the
 * accept action, the rule for which rows can be ticked and the bulk link. Accepting, changing and
 * unlinking a single fan go through `useLinkCustomer`, while ticked fans go to `LinkChosen` with
 * the suggestions remembered in `known`. The story drawer and the link dialog each open from a fan
 * held in state.
 */
import { keepPreviousData, useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useFormat } from "@/kernel/format/useFormat";
import { useColumn } from "@/kernel/lists/columns";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { useMay } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { StatStrip } from "@/kit/display/StatStrip";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { RefreshFailedAlert } from "@/kit/status/RefreshingSection";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { fanListPath, useLinkCustomer } from "./customer-links";
import { fanName } from "./fan-name";
import { FanCell } from "./FanCell";
import { FanStoryDrawer } from "./later-story";
import { LinkCustomerDialog } from "./LinkCustomerDialog";
import { LiveUpdatesBar } from "../frame/LiveUpdatesBar";
import { SocialLayout } from "../frame/SocialLayout";
import { useSocialLive } from "../frame/SocialLiveProvider";
import { CustomerCell } from "./CustomerCell";
import {
  bestSuggestion,
  FAN_FILTERS,
  fansQuery,
  fanTotalsQuery,
  suggestedCustomersQuery,
  type SocialFan,
} from "./fans";
import { LinkChosen } from "./LinkChosen";
import { useMatchSweep } from "./useMatchSweep";

export function FansPage() {
  const { t } = useTranslation("socialFans");
  const { t: storyText } = useTranslation("socialFanStory");
  const brandId = useOpenBrand().id;
  // Without this permission the list, the search and the story remain, but the totals, tabs, match
  // sweep, customer column, tick boxes and link actions are left out.
  const seesCustomers = useMay("brand.customers");
  const live = useSocialLive("fans", fanListPath(brandId));
  // An empty `show` belongs to the tab whose label is `filters.all`, so the page opens on that
  // tab.
  const fans = usePagedList(fansQuery(brandId), { filters: { show: "" }, pageSize: 25 });
  const { filters, setFilters, filterBar, selection, table } = fans;
  const link = useLinkCustomer(brandId);
  // This holds the fan as it was when clicked, so the drawer stays open on it even if the row
  // leaves the table after a refresh or a page change. Undefined means closed.
  const [story, setStory] = useState<SocialFan>();
  const [linked, setLinked] = useState<SocialFan>();
  const nameOf = (fan: SocialFan) => fanName(fan, t("unknownFan"));

  // Gathers, over all rows of the page, the suggestions that carry a customer id but no customer.
  // If one fan is suggested customer 5 without details and another customer 6 with details, only 5
  // is asked for below.
  const unnamed = table.data.flatMap(({ suggestions }) => suggestions.filter(({ customer }) => !customer));
  const unnamedIds = unnamed.map(({ customerId }) => customerId);
  // When another page brings other ids, the names fetched before stand in until the new answer
  // comes, and `isPlaceholderData` tells that they belong to the earlier ids.
  const names = useQuery({ ...suggestedCustomersQuery(brandId, unnamedIds), placeholderData: keepPreviousData });
  // A fan who already has a customer gets no suggestion, which is also what keeps linked fans from
  // being ticked or accepted.
  const suggestionFor = (fan: SocialFan) => (fan.customer ? undefined : bestSuggestion(fan, names.data));

  // The selection spans pages, so what was suggested on those that were left is remembered.
  const suggested = Object.fromEntries(table.data.map((fan) => [fan.id, suggestionFor(fan)?.customerId]));
  // Keyed by fan id as a string, as the selection is. The first render's suggestions are the
  // starting value; later pages are merged in below.
  const [known, setKnown] = useState(suggested);
  // Setting state while rendering makes React render again at once, so the condition must turn
  // false after the merge. It does, because the current page's values overwrite the remembered
  // ones. With `{7: 31}` known and a page giving `{7: undefined, 9: 40}`, the result is `{7:
  // undefined, 9: 40}`: fan 7 no longer counts as a match although it may still be ticked, and an
  // equal page causes no further render.
  if (Object.entries(suggested).some(([id, customerId]) => known[id] !== customerId))
    setKnown({ ...known, ...suggested });
  /** Whose customer is chosen singly isn't linked to the suggested one later. */
  const untick = ({ id }: SocialFan) =>
    selection.onChange(new Set([...selection.selectedIds].filter((other) => other !== String(id))));

  // The callback drops the ticks and the search text before it switches to the suggestions tab, so
  // an old search can't hide matches there and no earlier tick is carried over.
  const sweep = useMatchSweep(brandId, () => {
    selection.onChange(new Set());
    filterBar.search.onChange("");
    setFilters({ show: "suggestions" });
  });

  const column = useColumn<SocialFan>();
  const columns: DataTableColumn<SocialFan>[] = [
    { key: "name", title: t("columns.fan"), width: "minmax(260px, 1.4fr)", render: (fan) => <FanCell fan={fan} /> },
    ...(seesCustomers
      ? [
          {
            key: "customer",
            title: t("columns.customer"),
            width: "minmax(220px, 1fr)",
            // The cell is told that naming is under way both on the first load and while an
            // earlier page's names stand in, since in either case this row's customer may not be
            // named yet.
            render: (fan: SocialFan) => (
              <CustomerCell
                fan={fan}
                suggestion={suggestionFor(fan)}
                isBeingNamed={names.isLoading || names.isPlaceholderData}
              />
            ),
          },
        ]
      : []),
    column.moment("lastActiveAt", t("columns.lastActive"), { sortable: false }),
  ];
  // Chooses the catalogue keys for an empty table: a narrowed list uses `empty.filtered` and
  // `empty.filteredBody`, otherwise `empty.none` and `empty.noneBody`.
  const emptiness = fans.isNarrowed ? "filtered" : "none";

  return (
    <SocialLayout
      section="fans"
      subtitle={t("subtitle")}
      actions={
        <>
          <LiveUpdatesBar {...live.bar} />
          {seesCustomers && (
            <Button
              data-confirms
              startIcon={<Icon name="input-search" />}
              isLoading={sweep.isSweeping}
              onClick={() => sweep.start()}
            >
              {t("findMatches")}
            </Button>
          )}
        </>
      }
    >
      {seesCustomers && <FanTotals brandId={brandId} />}
      {seesCustomers && (
        <TabsGroup
          aria-label={t("filters.label")}
          tabs={FAN_FILTERS.map((value) => ({ value: value as string, label: t(`filters.${value || "all"}`) }))}
          selectedValue={filters.show}
          onChange={(show) => setFilters({ show })}
        />
      )}
      <FilterBar {...filterBar} search={{ ...filterBar.search, placeholder: t("filters.search") }} />
      {fans.isError && fans.data && <RefreshFailedAlert onRetry={fans.refetch} />}
      <LoadState
        of={fans}
        failedTitle={t("errors.loadFailed")}
        isEmpty={() => !table.isLoading && !table.data.length}
        empty={
          <EmptyState iconName="customers" title={t(`empty.${emptiness}`)} description={t(`empty.${emptiness}Body`)} />
        }
      >
        {() => (
          <DataTable
            {...table}
            aria-label={t("title")}
            columns={columns}
            onRowClick={setStory}
            selection={
              seesCustomers ? { ...selection, isSelectable: (fan) => !!suggestionFor(fan), labelOf: nameOf } : undefined
            }
            getRowActions={(fan) => {
              // This is `false` without the permission and undefined without a suggestion; both
              // give a row without an accept action.
              const suggestion = seesCustomers && suggestionFor(fan);
              if (!suggestion) return [];
              const { customerId } = suggestion;
              return [
                {
                  type: "button",
                  content: t("actions.accept"),
                  buttonProps: { "data-confirms": true } as object,
                  onClick() {
                    // The tick goes before the link starts, so the bulk bar stops counting this
                    // fan without waiting for the answer.
                    untick(fan);
                    link.start({ fanId: fan.id, customerId });
                  },
                },
              ];
            }}
            rowMenu={(fan) => [
              { label: storyText("view"), onClick: () => setStory(fan) },
              seesCustomers && {
                label: t(fan.customer ? "actions.change" : "actions.link"),
                // The tick goes as soon as the dialog opens, so it stays off even when the dialog
                // is closed without a choice.
                onClick() {
                  untick(fan);
                  setLinked(fan);
                },
              },
              seesCustomers &&
                !!fan.customer && {
                  label: t("actions.unlink"),
                  variant: "danger",
                  // A null customer makes `useLinkCustomer` ask for confirmation first; that
                  // question appears through `link.dialog` below.
                  onClick: () => link.start({ fanId: fan.id, customerId: null }),
                },
            ]}
            mobileBreakpoint={800}
          />
        )}
      </LoadState>
      <LinkChosen
        brandId={brandId}
        matches={[...selection.selectedIds].flatMap((id) => {
          // Ticked ids without a remembered suggestion are dropped, so the bar may count fewer
          // fans than are ticked. With 7 and 9 ticked and only `{7: 31}` known, the matches are
          // `[{ fanId: 7, customerId: 31 }]`.
          const customerId = known[id];
          return customerId ? { fanId: Number(id), customerId } : [];
        })}
        onClear={() => selection.onChange(new Set())}
      />
      {link.dialog}
      {linked && <LinkCustomerDialog brandId={brandId} fan={linked} onClose={() => setLinked(undefined)} />}
      {story && (
        <FanStoryDrawer
          brandId={brandId}
          fan={{ ...story, socialUserId: story.id }}
          onClose={() => setStory(undefined)}
        />
      )}
    </SocialLayout>
  );
}

/**
 * The page mounts this only for those who may see customers, so the totals query isn't started by
 * it for others. Until the data arrives each figure is formatted from undefined, which keeps the
 * three places in the strip.
 */
function FanTotals({ brandId }: { brandId: string }) {
  const { t } = useTranslation("socialFans", { keyPrefix: "totals" });
  const format = useFormat();
  const { data } = useQuery(fanTotalsQuery(brandId));
  return (
    <StatStrip
      ariaLabel={t("label")}
      items={(["all", "linked", "suggestions"] as const).map((key) => ({
        key,
        label: t(key),
        value: format.number(data?.[key]),
      }))}
    />
  );
}
