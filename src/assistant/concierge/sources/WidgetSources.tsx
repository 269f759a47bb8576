/*
 * Shows the external sources that bear on one widget inside a card and lets the user add another.
 * WidgetSources picks its texts by kind, asks for the brand's whole list of sources and narrows it
 * here, so that the events card and the knowledge card share one cached answer. What remains is
 * drawn by SourceRow, which keeps its own open state and shows events or a summary beneath.
 * AddSourceButton hands the widget's brand and id to SourceDialog, and AttachDocumentButton reuses
 * it for knowledge.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { Card } from "@/kit/layout/Card";
import { LoadState } from "@/kit/status/LoadState";
import type { ConciergeWidget } from "../../concierge-widgets";
import { sourcesQuery, type ExternalSourceRecord } from "./external-sources";
import { ExternalSourceEventsView } from "./ExternalSourceEventsView";
import { scopeOfSource } from "./source-form";
import { ExternalSourceStatusBadge, SourceFailure, SourceName, SourceSummary } from "./source-parts";
import { SourceDialog } from "./SourceDialog";

/**
 * The Kind type is taken from these keys, so an entry added here becomes an accepted kind at once.
 * Both entries need the same fields, because WidgetSources reads them without knowing which kind
 * it has.
 */
const WORDS = {
  events: {
    title: "widgetSpecificSources",
    hint: "widgetSpecificSourcesHint",
    brandOnly: "brandWidgetOnlyForSources",
    saveFirst: "saveWidgetFirstForSources",
    failed: "couldNotLoadSourcesWidget",
    none: "noSourcesScopedToWidget",
    add: "addSourceForWidget",
  },
  knowledge: {
    title: "widgetKnowledgeSources",
    hint: "widgetKnowledgeSourcesHint",
    brandOnly: "brandWidgetOnlyForPages",
    saveFirst: "saveWidgetFirstForPages",
    failed: "couldNotLoadReferencePagesWidget",
    none: "noReferencePagesYet",
    add: "addReferencePage2",
  },
};
type Kind = keyof typeof WORDS;

/**
 * The dialog is mounted only while it is open, so closing it drops its local state and the next
 * opening starts afresh.
 */
function AddSourceButton({ widget, kind, label }: { widget: ConciergeWidget; kind: Kind; label: string }) {
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <Button variant="tertiary" fitContent className="tw:shrink-0" onClick={() => setOpen(true)}>
        {label}
      </Button>
      {isOpen && (
        <SourceDialog brandId={widget.manufacturerId} kind={kind} widgetId={widget.id} onClose={() => setOpen(false)} />
      )}
    </>
  );
}

/**
 * The button is offered either way; mayQuote decides only which hint stands beside it.
 */
export function AttachDocumentButton({ widget, mayQuote }: { widget: ConciergeWidget; mayQuote: boolean }) {
  const { t } = useTranslation("concierge");
  return (
    <div className="tw:flex tw:items-start tw:gap-x-4 tw:gap-y-2 tw:max-md:flex-col">
      <AddSourceButton widget={widget} kind="knowledge" label={t("attachDocument")} />
      <p className="tw:text-xs tw:text-ink-soft">
        {mayQuote ? t("attachDocumentHint") : t("attachDocumentHintSummaryOnly")}
      </p>
    </div>
  );
}

/** In a widget's editor: its own listings of events, or the reference pages that it can answer from. */
export function WidgetSources({
  kind,
  widget,
  isPlatform,
}: {
  kind: Kind;
  /**
   * Absent while the widget is unsaved. The card then shows a note, since a new source has to
   * carry the widget's id.
   */
  widget?: ConciergeWidget;
  isPlatform: boolean;
}) {
  const { t } = useTranslation("concierge");
  const words = WORDS[kind];
  // Hooks must run on each render, so this stands before the check for a widget; without one,
  // sourcesQuery stays idle.
  const list = useQuery(sourcesQuery(widget?.manufacturerId ?? ""));
  const note = (key: string) => <p className="tw:text-ink-soft">{t(key)}</p>;
  // A website counts as knowledge here. For widget 5, a website of the whole brand and a reference
  // page of widget 5 both pass under "knowledge", while a page of widget 6 or of an event doesn't.
  const rows = (list.data?.sources ?? []).filter((source) => {
    const isOwn = source.widgetId === widget?.id;
    if (source.sourceKind === "events") return kind === "events" && isOwn;
    return kind === "knowledge" && (isOwn || scopeOfSource(source) === "brand");
  });

  // The empty note depends on the filtered rows and not on the loaded list, so it also appears
  // where the brand has sources but none of them concerns this widget.
  return (
    <Card title={t(words.title)} subtitle={t(words.hint)} contentClassName="tw:flex tw:flex-col tw:gap-3">
      {isPlatform || !widget ? (
        note(isPlatform ? words.brandOnly : words.saveFirst)
      ) : (
        <>
          <LoadState of={list} failedTitle={t(words.failed)} isEmpty={() => !rows.length} empty={note(words.none)}>
            {() => (
              <ul className="tw:flex tw:flex-col tw:gap-2">
                {rows.map((source) => (
                  <SourceRow key={source.id} brandId={widget.manufacturerId} source={source} />
                ))}
              </ul>
            )}
          </LoadState>
          <AddSourceButton widget={widget} kind={kind} label={t(words.add)} />
        </>
      )}
    </Card>
  );
}

function SourceRow({ brandId, source }: { brandId: string; source: ExternalSourceRecord }) {
  const { t } = useTranslation("concierge");
  const [isOpen, setOpen] = useState(false);
  // Events can be opened at any time because their view loads them by itself; other sources get a
  // button only once there is cached content to show.
  const hasEvents = source.sourceKind === "events";
  const eventsLabel = isOpen ? t("hideExtractedEvents") : t("viewExtractedEvents");
  return (
    <li className="tw:flex tw:flex-col tw:gap-3 tw:rounded-control tw:border tw:border-line tw:p-3">
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
        <div className="tw:min-w-0 tw:grow tw:basis-52">
          <SourceName source={source} />
        </div>
        {!hasEvents && <Badge variant="tertiary" text={source.widgetId ? t("thisWidget") : t("brandWide")} />}
        {source.enabled ? (
          <ExternalSourceStatusBadge source={source} />
        ) : (
          <Badge variant="silver" text={t("sourcePaused")} />
        )}
        {(hasEvents || source.cachedContent) && (
          <Button variant="ghost" size="xs" aria-expanded={isOpen} onClick={() => setOpen(!isOpen)}>
            {hasEvents ? eventsLabel : t("viewContent")}
          </Button>
        )}
      </div>
      {source.enabled && <SourceFailure source={source} />}
      {isOpen &&
        (hasEvents ? (
          <ExternalSourceEventsView brandId={brandId} sourceId={source.id} />
        ) : (
          <SourceSummary brandId={brandId} source={source} />
        ))}
    </li>
  );
}
