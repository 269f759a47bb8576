/*
 * Shows a brand's external sources in a table, either its event listings or its reference pages
 * and websites, and opens the dialogs that add, edit or inspect them. Both variants read the same
 * list of sources and differ in the filter, the wording and the buttons. Two pieces of state steer
 * the dialogs: `edited` opens the form and `viewed` opens what was found in a source. Row actions
 * either set one of these or call the mutations for scraping and disabling.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useEvent } from "@/kernel/events/event-query";
import { useFormat } from "@/kernel/format/useFormat";
import type { Actions } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { SectionHeader } from "@/kit/layout/SectionHeader";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { conciergeExternalSourcesWalkthrough } from "@/kit/walkthrough/definitions/brands";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { conciergeWidgetsQuery } from "../../concierge-widgets";
import { hostOf } from "../addresses";
import { CrawlReviewDialog } from "./CrawlReviewDialog";
import { sourcesQuery, useExternalSourceMutations } from "./external-sources";
import type { ExternalSourceRecord, SourceKind } from "./external-sources";
import { ExternalSourceEventsView } from "./ExternalSourceEventsView";
import { intervalLabel } from "./source-form";
import { ExternalSourceStatusBadge, SourceFailure, SourceName, SourceSummary } from "./source-parts";
import { SourceDialog } from "./SourceDialog";

const { anchors } = conciergeExternalSourcesWalkthrough;
/**
 * Translation keys for each variant of the panel. The keys of this object are also the type of the
 * `kind` prop, so an entry added here becomes a permitted kind. Websites have no entry, because
 * they are listed under "knowledge".
 */
const WORDS = {
  events: {
    title: "eventsOnOtherPlatforms",
    description: "eventsOnOtherPlatformsDescription",
    add: "addSource",
    failed: "couldNotLoadSources",
    none: "noSourcesYet",
    noneText: "noSourcesYetText",
    found: "eventsColumn",
  },
  knowledge: {
    title: "referencePagesTitle",
    description: "referencePagesDescription",
    add: "addReferencePage",
    failed: "couldNotLoadPages",
    none: "noPagesYet",
    noneText: "noPagesYetText",
    found: "contentColumn",
  },
};

/** A brand's listings of events, or ("knowledge") its reference pages and whole websites. */
export function ExternalSourcesPanel({ brandId, kind }: { brandId: string; kind: keyof typeof WORDS }) {
  const { t } = useTranslation("concierge");
  const format = useFormat();
  const words = WORDS[kind];
  const list = useQuery(sourcesQuery(brandId));
  // `isRowBusy` is asked by source id, so a running action marks its own row and leaves the others
  // usable.
  const { scrapeSource, disableSource, isRowBusy } = useExternalSourceMutations(brandId);
  // Undefined means that the form is closed. A `kind` alone opens it to add a source, and a `kind`
  // with a `source` opens it to edit that one.
  const [edited, setEdited] = useState<{ kind: SourceKind; source?: ExternalSourceRecord }>();
  // Holds the record as it was when clicked, not its id, so a later refresh of the list does not
  // change this value.
  const [viewed, setViewed] = useState<ExternalSourceRecord>();
  // Enabled for the events panel alone, and only once the list has arrived, since the table it
  // points at is not rendered before.
  useWalkthrough(conciergeExternalSourcesWalkthrough, { enabled: kind === "events" && !!list.data });

  // Compares two yes-or-no answers, so "knowledge" takes in every source that is not of the kind
  // "events". A website gives false === false and stays in the reference pages; on the events
  // panel it gives false === true and drops out.
  const rows = list.data?.sources.filter(({ sourceKind }) => (sourceKind === "events") === (kind === "events")) ?? [];
  // False on the knowledge panel and undefined until the list has loaded; the summary line is left
  // out in both cases.
  const summary = kind === "events" && list.data?.summary;

  // Actions that do not apply stay in the array as false values. A paused website thus offers
  // reviewing and editing, but neither crawling nor disabling. Both of those share one loading
  // flag, so while either runs for a source, both show it.
  function actionsOf(source: ExternalSourceRecord): Actions {
    const { id, enabled, sourceKind } = source;
    const isWebsite = sourceKind === "website";
    const isLoading = isRowBusy(id);
    return [
      isWebsite && { label: t("reviewPages"), onClick: () => setViewed(source) },
      enabled && { label: isWebsite ? t("recrawlNow") : t("inspectNow"), isLoading, onClick: () => scrapeSource(id) },
      { label: t("common:edit"), onClick: () => setEdited({ kind: sourceKind, source }) },
      enabled && { label: t("disableSource"), variant: "danger", isLoading, onClick: () => disableSource(id) },
    ];
  }

  // What the cell shows depends on the kind. A reference page without cached content gets a dash,
  // as there is nothing to open. A website can be opened even before any page is known: with 12
  // useful pages out of 40 the link gives both numbers, with a count of 0 or none it just invites
  // a review. Listings show their number of active events beside the link.
  function foundIn(source: ExternalSourceRecord) {
    const view = (label: string) => (
      <button type="button" className="tw:link tw:touch-area tw:text-left" onClick={() => setViewed(source)}>
        {label}
      </button>
    );
    if (source.sourceKind === "knowledge") return source.cachedContent ? view(t("viewContent")) : "—";
    if (source.sourceKind === "website")
      return view(
        source.pageCount
          ? t("keptOfTotalPages", { kept: source.usefulPageCount, total: source.pageCount })
          : t("reviewPages"),
      );
    return (
      <span className="tw:flex tw:gap-2">
        {format.number(source.activeEventCount)}
        {view(t("viewEvents"))}
      </span>
    );
  }

  const columns: DataTableColumn<ExternalSourceRecord>[] = [
    {
      key: "url",
      title: t("sourceColumn"),
      width: "minmax(180px, 2fr)",
      isMobileSummary: true,
      render: (source) => <SourceName source={source} />,
    },
    { key: "scope", title: t("shownInColumn"), render: (source) => <ShownIn brandId={brandId} source={source} /> },
    {
      key: "lastStatus",
      title: t("statusColumn"),
      width: "minmax(160px, 1.5fr)",
      isMobileSummary: true,
      render: (source) => (
        <div>
          <ExternalSourceStatusBadge source={source} />
          <SourceFailure source={source} />
        </div>
      ),
    },
    { key: "found", title: t(words.found), width: "minmax(150px, 1fr)", render: foundIn },
    {
      key: "refreshIntervalMinutes",
      title: t("refreshColumn"),
      // A missing or zero interval is shown as a dash. The time of the last check stands on its
      // own below it, and is left out for a source that was never checked.
      render: ({ refreshIntervalMinutes: minutes, lastCheckedAt }) => (
        <div>
          {minutes ? intervalLabel(minutes, t) : "—"}
          {lastCheckedAt && <p className="tw:text-sm tw:text-ink-soft">{format.relative(lastCheckedAt)}</p>}
        </div>
      ),
    },
    {
      key: "enabled",
      title: t("activeColumn"),
      width: "100px",
      render: ({ enabled }) => (
        <span className={enabled ? "tw:text-positive" : "tw:text-ink-soft"}>
          {enabled ? t("activeSource") : t("pausedSource")}
        </span>
      ),
    },
  ];

  // Emptiness is judged by the filtered rows and not by the list: a brand with three event
  // listings and no reference pages still gets the empty state on the knowledge panel. The summary
  // is hidden without rows too, and names failing sources only if there are some. Both dialogs are
  // mounted only while their state is set, so each opening starts with fresh local state.
  return (
    <>
      <div data-walkthrough={anchors.intro} className="tw:flex tw:flex-wrap tw:items-start tw:gap-x-8 tw:gap-y-3">
        <SectionHeader
          title={t(words.title)}
          subtitle={t(words.description)}
          className="tw:min-w-0 tw:grow tw:basis-96"
        />
        <div className="tw:flex tw:flex-wrap tw:gap-2">
          {kind === "knowledge" && (
            <Button variant="tertiary" onClick={() => setEdited({ kind: "website" })}>
              {t("addWholeWebsite")}
            </Button>
          )}
          <Button data-walkthrough={anchors.add} onClick={() => setEdited({ kind })}>
            {t(words.add)}
          </Button>
        </div>
      </div>
      {summary && rows.length > 0 && (
        <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:text-sm tw:text-ink-soft">
          <StatusBadge status={summary.health} text={t(`externalSource.health.${summary.health}Label`)} />
          {[
            t("activeSources", { count: summary.activeSources }),
            ...(summary.failingSources ? [t("failingSources", { count: summary.failingSources })] : []),
            t("activeEvents", { count: summary.activeEvents }),
          ].join(" · ")}
        </div>
      )}
      <LoadState
        of={list}
        failedTitle={t(words.failed)}
        isEmpty={() => !rows.length}
        empty={<EmptyState iconName="link" title={t(words.none)} description={t(words.noneText)} />}
      >
        {() => (
          <DataTable
            aria-label={t(words.title)}
            data-walkthrough={anchors.list}
            columns={columns}
            data={rows}
            getRowId={({ id }) => id}
            rowMenu={actionsOf}
          />
        )}
      </LoadState>
      {edited && <SourceDialog {...edited} brandId={brandId} onClose={() => setEdited(undefined)} />}
      {viewed && <SourceViewer brandId={brandId} source={viewed} onClose={() => setViewed(undefined)} />}
    </>
  );
}

interface OfSource {
  brandId: string;
  source: ExternalSourceRecord;
}

/**
 * Names where a source is used. A widget id takes precedence over an event id, and a source with
 * neither belongs to the whole brand.
 */
function ShownIn({ brandId, source: { widgetId, eventId } }: OfSource) {
  const { t } = useTranslation("concierge");
  // Fetched only for rows limited to a widget. Such rows of one brand all pass the same arguments,
  // so they can share a single cached list.
  const widgets = useQuery({ ...conciergeWidgetsQuery({ kind: "brand", brandId }), enabled: !!widgetId });
  // Called before the early return below, because React needs the same hooks in the same order on
  // each render.
  const event = useEvent(eventId);
  if (!widgetId && !eventId) return t("externalSource.scope.shortBrand");
  // Falls back to the number while the name is loading, when loading failed, when the widget is no
  // longer in the list or when the name is empty. Widget 7 without a name is shown by its id, so
  // the cell is not left blank.
  const name = widgetId
    ? widgets.data?.find(({ id }) => id === widgetId)?.name || t("widgetNumber", { id: widgetId })
    : event.data?.displayName || t("eventNumber", { id: eventId });
  return (
    <div className="tw:min-w-0">
      {widgetId ? t("externalSource.scope.shortWidget") : t("externalSource.scope.shortEvent")}
      <p className="tw:truncate tw:text-sm tw:text-ink-soft">{name}</p>
    </div>
  );
}

function SourceViewer({ brandId, source, onClose }: OfSource & { onClose: () => void }) {
  // The crawl review brings its own modal, so it has to be returned here, before the shared one
  // below would wrap it in a second.
  if (source.sourceKind === "website")
    return <CrawlReviewDialog brandId={brandId} sourceId={source.id} onClose={onClose} />;
  // Only listings and reference pages get this far. One without a label is titled with the host of
  // its address.
  return (
    <BaseModal isOpen size="lg" title={source.label || hostOf(source.url)} onClose={onClose}>
      {source.sourceKind === "events" ? (
        <ExternalSourceEventsView brandId={brandId} sourceId={source.id} />
      ) : (
        <SourceSummary brandId={brandId} source={source} />
      )}
    </BaseModal>
  );
}
