/*
 * Shows an event's trader listings in a paged, filterable table, with a banner above it for
 * sharing the public directory. The paged list drives the figures, the tabs, the search and the
 * table, and clicking a row puts that row in local state, which opens the drawer. The drawer hands
 * changed rows back into the same state, so the open listing and the table can differ for a while.
 * The banner loads its own data apart from the list and, for managers, opens a dialog that edits
 * the event's directory settings.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { FormDialog } from "@/kernel/form/FormDialog";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { parse } from "@/kernel/api/record";
import { Button } from "@/kit/actions/Button";
import { copyAndTell } from "@/kit/actions/copy-text";
import { StatStrip } from "@/kit/display/StatStrip";
import { RadioField, TextAreaField, ToggleField } from "@/kit/form/fields";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { NotedCell } from "@/kit/table/NotedCell";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { comma } from "@/kit/values/sentences";
import { toWebAddress } from "@/kit/values/web-address";
import { useTraderDirectoryShare } from "../trader-directory";
import { TraderSettings, traderSetupQuery, useTraderSetupActions } from "../trader-setup";
import { useTraderLabels } from "../useTraderLabels";
import { countsIn, directoryQuery, type DirectoryRow } from "./directory";
import { ListingBadge } from "./ListingBadge";
import { ListingDrawer } from "./ListingDrawer";

interface TraderDirectoryViewProps {
  eventId: string;
  canManage: boolean;
}

/**
 * Each key is the filter value given to the list and also picks the empty-table text; each value
 * is the last part of the tab's label key. The tabs appear in the order written here.
 */
const FILTERS = { to_review: "toReview", published: "published", not_listed: "notListed", all: "all" };

/** The traders as the public sees them: their listings, and the code that shows them on other websites. */
export function TraderDirectoryView({ eventId, canManage }: TraderDirectoryViewProps) {
  const { t, kindLabel, format } = useTraderLabels();
  const listings = usePagedList(directoryQuery(eventId), { filters: { filter: "to_review" } });
  const { filters, setFilters, filterBar } = listings;
  // Holds the row itself and not just its id, because the drawer must go on showing a row that the
  // current filter no longer returns. Undefined means that the drawer is closed.
  const [held, setHeld] = useState<DirectoryRow>();
  // Counts may be absent, in which case the strip of figures is left out and the tab labels are
  // given a count of 0.
  const counts = countsIn(listings.meta);
  // The newer copy wins. With version 4 held and version 5 in the list, the drawer shows the
  // list's row; with version 5 held and 4 still in the list, it keeps the held one, so a list that
  // has yet to refresh can't undo what the drawer just showed. On equal versions the held row
  // stays.
  const listed = listings.data?.find(({ salesVendorId }) => salesVendorId === held?.salesVendorId);
  // A listing that was just published stays open, though it is no longer among those to review.
  const opened = held && listed && listed.version > held.version ? listed : held;
  // The keys double as the last part of each label's translation key, so renaming one means
  // renaming its text too. The review figure stands out only when at least one listing waits.
  const figures = counts && [
    { key: "toReview", value: counts.toReview, highlight: counts.toReview > 0 },
    { key: "published", value: counts.published },
    { key: "notListed", value: counts.notListed },
  ];

  return (
    <div data-walkthrough="em-traders-directory" className="tw:flex tw:flex-col tw:gap-4">
      <DirectoryShareBanner eventId={eventId} canManage={canManage} />
      <LoadState of={listings}>
        {() => (
          <>
            {figures && (
              <StatStrip
                items={figures.map((figure) => ({
                  ...figure,
                  label: t(`directory.metrics.${figure.key}`),
                  value: format.number(figure.value),
                }))}
              />
            )}
            <TabsGroup
              aria-label={t("directory.filters.label")}
              tabs={Object.entries(FILTERS).map(([value, name]) => ({
                value,
                label: t(`directory.filters.${name}`, { count: counts?.toReview ?? 0 }),
              }))}
              selectedValue={filters.filter}
              onChange={(filter) => setFilters({ filter })}
            />
            <FilterBar search={{ ...filterBar.search, placeholder: t("directory.filters.search") }} />
            <DataTable
              {...listings.table}
              aria-label={t("directory.listLabel")}
              getRowId={({ salesVendorId }) => salesVendorId}
              emptyViewProps={{
                isSearched: !!filterBar.search.value.trim(),
                emptyDataTitle: t([`directory.empty.${filters.filter}`, "directory.empty.all"]),
              }}
              onRowClick={setHeld}
              columns={[
                {
                  key: "businessName",
                  title: t("directory.columns.trader"),
                  width: "minmax(240px, 4fr)",
                  // A draft takes precedence over the published listing, so a manager sees the
                  // latest wording before the public does. An empty name or kind in the listing
                  // falls back to the trader's own, which is why these use || and not ??; a row
                  // with neither draft nor published listing shows just the trader's details.
                  render({ businessName, kind, draft, published, hasChanges }) {
                    const listing = draft ?? published;
                    return (
                      <NotedCell
                        notes={[
                          kindLabel(listing?.kind || kind),
                          listing?.tags.join(comma()),
                          hasChanges && t("directory.row.changeWaiting"),
                        ]}
                      >
                        <span className="tw:font-medium tw:text-ink">{listing?.name || businessName}</span>
                      </NotedCell>
                    );
                  },
                },
                {
                  key: "status",
                  title: t("directory.columns.listing"),
                  isMobileSummary: true,
                  width: "minmax(230px, 1fr)",
                  // Rows without a listing get plain text, and the badge is drawn only for the
                  // other statuses.
                  render: (row) => (row.status === "none" ? t("directory.status.none") : <ListingBadge row={row} />),
                },
              ]}
            />
          </>
        )}
      </LoadState>
      {opened && (
        <ListingDrawer
          eventId={eventId}
          row={opened}
          canManage={canManage}
          onChange={setHeld}
          onClose={() => setHeld(undefined)}
        />
      )}
    </div>
  );
}

function DirectoryShareBanner({ eventId, canManage }: TraderDirectoryViewProps) {
  const { t } = useTraderLabels();
  // Until the share data arrives, share is undefined, and the banner reads as not live with
  // neither the copy nor the preview button. The settings button depends on canManage alone, so it
  // is there from the start.
  const { data: share } = useTraderDirectoryShare(eventId);
  const [isSettingUp, setSettingUp] = useState(false);
  // The preview link is drawn only if this conversion yields an address, so the raw previewUrl
  // never reaches the href.
  const preview = toWebAddress(share?.previewUrl);
  return (
    <Callout iconName={share?.isLive ? "link" : "info"}>
      {share?.isLive ? t("directory.share.live", { count: share.listed }) : t("directory.share.notLive")}
      <span className="tw:flex tw:flex-wrap tw:gap-2">
        {share?.snippet && (
          <Button
            size="xs"
            variant="tertiary"
            onClick={() => void copyAndTell(share.snippet, t("directory.share.copied"))}
          >
            {t("directory.share.copy")}
          </Button>
        )}
        {preview && (
          <Button as="a" size="xs" variant="tertiary" href={preview} target="_blank" rel="noopener noreferrer">
            {t("directory.share.preview")}
          </Button>
        )}
        {canManage && (
          <Button size="xs" variant="tertiary" onClick={() => setSettingUp(true)}>
            {t("directory.share.settings")}
          </Button>
        )}
      </span>
      {isSettingUp && <DirectorySettingsDialog eventId={eventId} onClose={() => setSettingUp(false)} />}
    </Callout>
  );
}

/**
 * Mounted only while the banner's isSettingUp is true, so closing it discards this component and
 * its state. The form starts from the full settings, but submitting sends just the version and the
 * three directory values. An introduction of only spaces is trimmed to nothing and sent as null,
 * while "  Welcome " is sent as "Welcome".
 */
function DirectorySettingsDialog({ eventId, onClose }: { eventId: string; onClose: () => void }) {
  const { t } = useTraderLabels();
  // The form is rendered inside LoadState because its initial values come from this query, and
  // there is nothing to fill it with before the settings have loaded.
  const setup = useQuery(traderSetupQuery(eventId));
  const { updateSettings } = useTraderSetupActions(eventId);
  return (
    <LoadState of={setup}>
      {({ settings }) => (
        <FormDialog
          title={t("directory.settings.title")}
          draftPlace={`trader-directory/${eventId}`}
          initialValues={settings}
          valuesOf={(copy) => parse(TraderSettings, copy)}
          onSubmit={({ version, directoryDefaultView, directoryIntro, directoryShowPitch }) =>
            updateSettings({
              version,
              directoryDefaultView,
              directoryIntro: directoryIntro?.trim() || null,
              directoryShowPitch,
            })
          }
          onClose={onClose}
        >
          <RadioField
            name="directoryDefaultView"
            label={t("directory.settings.view")}
            options={(["grid", "list"] as const).map((value) => ({ value, label: t(`directory.settings.${value}`) }))}
          />
          <TextAreaField name="directoryIntro" label={t("directory.settings.intro")} maxLength={2000} />
          <ToggleField name="directoryShowPitch" label={t("directory.settings.showPitch")} />
        </FormDialog>
      )}
    </LoadState>
  );
}
