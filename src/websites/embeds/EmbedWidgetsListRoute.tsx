/*
 * Shows the embeds of a brand, or of the event whose pages the user is on, with a ready-made embed
 * card above them and two more cards for an event. The widgets query feeds both the table and the
 * choice of loader address for the first card. The table links each row to its editor and lets the
 * user switch an embed on or off in place. All links grow from the base that useEmbedPlace gives,
 * so the same code serves both places.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { Link, useNavigate } from "react-router";
import { useEvent } from "@/kernel/events/event-query";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { StaffOnlyBadge } from "@/kit/badges/StaffOnlyBadge";
import { Icon } from "@/kit/icons/Icon";
import { SwitchField } from "@/kit/inputs/SwitchField";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { SectionHeader } from "@/kit/layout/SectionHeader";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { RowLink } from "@/kit/table/RowLink";
import { eventEmbedsListWalkthrough } from "@/kit/walkthrough/definitions/tickets";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useEmbedAccess } from "../useEmbedAccess";
import { embedWidgetsQuery, useEmbedWidgetToggle, type EmbedWidget } from "./embed-widgets";
import { LineupEmbedCard, TraderDirectoryEmbedCard } from "./ready-made/EventEmbedCards";
import { DEFAULT_EMBED_LOADER_URL, loaderOf, pickLoaderUrl } from "./ready-made/loader-url";
import { ZeroConfigEmbedCard } from "./ready-made/ZeroConfigEmbedCard";
import { useEmbedPlace } from "./useEmbedPlace";

const { anchors } = eventEmbedsListWalkthrough;

/** The ways to sell on other websites, of a brand or of one event. */
export function EmbedWidgetsListRoute() {
  const { t } = useTranslation("eventEmbeds", { keyPrefix: "list" });
  const { brandId, event, base } = useEmbedPlace();
  const { hasAccess, isStaffPreview } = useEmbedAccess();
  const widgets = useQuery(embedWidgetsQuery(brandId));
  // isPending ends with success and with failure alike, so the walkthrough also starts over a list
  // that couldn't be loaded.
  useWalkthrough(eventEmbedsListWalkthrough, { enabled: hasAccess && !widgets.isPending });
  // The brand's own snippets know best which version of the script the platform hands out.
  const loaders = widgets.data?.map(({ embedSnippets }) => loaderOf(embedSnippets.button)) ?? [];
  // The key on the first card mounts it afresh when the base changes, so nothing set for one place
  // carries over to another.
  return (
    <DashboardSectionShell
      title={t("title")}
      badge={isStaffPreview && <StaffOnlyBadge />}
      subtitle={t("subtitle")}
      walkthroughId={anchors.intro}
      actions={
        <Button as={Link} to={`${base}/new`} startIcon={<Icon name="plus" />} data-walkthrough={anchors.create}>
          {t("create")}
        </Button>
      }
    >
      <ZeroConfigEmbedCard key={base} loaderUrl={pickLoaderUrl(loaders, DEFAULT_EMBED_LOADER_URL)} />
      <section data-walkthrough={anchors.table} className="tw:flex tw:flex-col tw:gap-3">
        <SectionHeader title={t("yours")} />
        <LoadState
          of={widgets}
          failedTitle={t("notLoaded")}
          empty={<EmptyState title={t("none")} description={t("noneText")} />}
        >
          {(rows) => <EmbedWidgetTable rows={rows} />}
        </LoadState>
      </section>
      {event && <LineupEmbedCard eventId={event.id} />}
      {event && <TraderDirectoryEmbedCard eventId={event.id} />}
    </DashboardSectionShell>
  );
}

/**
 * A component of its own because it calls a hook for each row, which a column's render function
 * can't do. Until the event is loaded, or if it can't be, the cell shows its number, such as
 * "#12".
 */
function EventName({ eventId }: { eventId: string }) {
  return useEvent(eventId).data?.displayName ?? `#${eventId}`;
}

function EmbedWidgetTable({ rows }: { rows: EmbedWidget[] }) {
  const { t } = useTranslation("eventEmbeds");
  const format = useFormat();
  const { brandId, base } = useEmbedPlace();
  const navigate = useNavigate();
  // One toggle serves all rows, so each row has to check whether the pending input is about
  // itself.
  const toggle = useEmbedWidgetToggle(brandId);
  const editorOf = ({ id }: EmbedWidget) => `${base}/${id}/edit`;

  const columns: DataTableColumn<EmbedWidget>[] = [
    {
      key: "name",
      title: t("setup.nameLabel"),
      width: "minmax(180px, 3fr)",
      sortable: true,
      isMobileSummary: true,
      // An embed without a name gets a general label, so that the link always has text to click.
      render: (widget) => <RowLink to={editorOf(widget)}>{widget.name || t("builder.embed")}</RowLink>,
    },
    {
      key: "eventId",
      title: t("list.sells"),
      width: "minmax(160px, 2fr)",
      // No event on the embed means that it sells all of them.
      render: ({ eventId }) => (eventId ? <EventName eventId={eventId} /> : t("list.allEvents")),
    },
    {
      key: "allowedOrigins",
      title: t("security.allowedSitesTitle"),
      width: "minmax(160px, 2fr)",
      render: ({ allowedOrigins }) =>
        allowedOrigins.length
          ? format.and(allowedOrigins.map((site) => URL.parse(site)?.host ?? site))
          : t("list.anyWebsite"),
    },
    {
      key: "enabled",
      title: t("security.statusTitle"),
      isMobileSummary: true,
      disableRowExpand: true,
      render: ({ id: widgetId, enabled }) => {
        // Only the row being switched is held; the others stay usable.
        const pending = toggle.pendingInput?.widgetId === widgetId ? toggle.pendingInput : undefined;
        // While the write runs, the switch shows the requested state: a saved true with a pending
        // false reads as off. The ?? matters here, since || would drop that false.
        const isOn = pending?.enabled ?? enabled;
        return (
          <SwitchField
            label={isOn ? t("builder.statusOn") : t("builder.statusOff")}
            checked={isOn}
            disabled={!!pending}
            data-confirms
            onChange={() => toggle.start({ widgetId, enabled: !enabled })}
          />
        );
      },
    },
  ];
  // A click on the row leads to the same editor as the link in its name, and the row's menu adds
  // the way straight to the install tab.
  return (
    <DataTable
      aria-label={t("list.yours")}
      columns={columns}
      data={rows}
      getRowId={({ id }) => id}
      onRowClick={(widget) => void navigate(editorOf(widget))}
      rowMenu={(widget) => [
        { label: t("list.edit"), to: editorOf(widget) },
        { label: t("list.getCode"), to: `${editorOf(widget)}/install` },
      ]}
    />
  );
}
