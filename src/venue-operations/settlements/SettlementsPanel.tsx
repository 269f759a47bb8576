/*
 * Lists settlements as a paged, searchable table, for one event when `useVenueWork` supplies an
 * `eventId` and for the brand otherwise. Which settlement is open is held by `useOpenRecord`,
 * while `isStarting` only says whether the dialog for a new one is up. A click on a row and a
 * finished creation both end in `opened.open(id)`, so a new settlement shows in the same drawer as
 * an old one. The drawer is mounted as long as `opened.id` is set.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { useColumn } from "@/kernel/lists/columns";
import { useOpenRecord } from "@/kernel/lists/useOpenRecord";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import type { VenueSettlement } from "../work/records";
import { useVenueWork } from "../work/venue-work";
import { VenueFilterBar } from "../work/VenueFilterBar";
import { NewSettlementDialog } from "./NewSettlementDialog";
import { SettlementDrawer } from "./SettlementDrawer";
import { settlementsQuery } from "./settlements";

export function SettlementsPanel() {
  const { t } = useTranslation("venueOps");
  const { money, day } = useFormat();
  const { brandId, canEdit, eventId } = useVenueWork();
  const settlements = usePagedList(settlementsQuery(brandId, eventId));
  const opened = useOpenRecord("settlement");
  const [isStarting, setStarting] = useState(false);
  const column = useColumn<VenueSettlement>();
  // With an `eventId` this stays false even when no row came back, so the filter bar remains and
  // the table shows its "no matches" text. Without one, an empty list hides the bar and shows the
  // larger empty state. `LoadState` is given this same value, so that the bar and the body can't
  // disagree.
  const isEmpty = settlements.isEmpty && !eventId;
  // For a user who can't edit this is `false`, which React renders as nothing.
  const startButton = canEdit && (
    <Button startIcon={<Icon name="plus" />} onClick={() => setStarting(true)}>
      {t("settlements.new.title")}
    </Button>
  );
  return (
    <DashboardSectionShell actions={startButton}>
      {!isEmpty && (
        <VenueFilterBar
          search={{ ...settlements.filterBar.search, placeholder: t("settlements.search") }}
        ></VenueFilterBar>
      )}
      <LoadState
        of={settlements}
        failedTitle={t("errors.load")}
        isEmpty={() => isEmpty}
        empty={<EmptyState title={t("settlements.empty.title")} description={t("settlements.empty.body")} />}
      >
        {() => (
          <DataTable
            {...settlements.table}
            aria-label={t("settlements.title")}
            onRowClick={({ id }) => opened.open(id)}
            emptyViewProps={{ emptyDataTitle: t("shared.noMatches"), emptyDataText: t("shared.noMatchesHint") }}
            columns={[
              {
                key: "eventName",
                title: t("settlements.columns.event"),
                width: "minmax(200px, 3fr)",
                // Rows may share an event name, so the date and version number stand below it to
                // tell them apart. A date that can't be shown becomes "" instead of a placeholder.
                render: ({ eventName, eventDate, versionNo }) => (
                  <NotedCell
                    notes={[day(eventDate, { fallback: "" }), t("settlements.version", { version: versionNo })]}
                  >
                    <span className="tw:font-medium tw:text-ink">{eventName}</span>
                  </NotedCell>
                ),
              },
              {
                key: "performerName",
                title: t("settlements.columns.performer"),
                width: "minmax(160px, 2fr)",
                // `||` rather than `??`, so that an empty name gets the dash too.
                render: ({ performerName }) => performerName || "—",
              },
              column.day("createdAt", t("settlements.columns.settled"), { sortable: false }),
              {
                key: "totals",
                title: t("settlements.columns.result"),
                align: "right",
                isMobileSummary: true,
                className: "tw:tabular-nums",
                // Totals are keyed by currency and amounts in different currencies can't be added,
                // so each gets its own line: with EUR at 120000 cents and USD at 5000 the cell has
                // two lines. The currency is unique within the object and so serves as the key.
                render: ({ totals }) => (
                  <div>
                    {Object.entries(totals).map(([currency, { resultCents }]) => (
                      <div key={currency}>{money(resultCents, currency)}</div>
                    ))}
                  </div>
                ),
              },
            ]}
          />
        )}
      </LoadState>
      {isStarting && (
        <NewSettlementDialog
          eventId={eventId}
          onCreated={({ id }) => opened.open(id)}
          onClose={() => setStarting(false)}
        />
      )}
      {opened.id && <SettlementDrawer settlementId={opened.id} onClose={opened.close} />}
    </DashboardSectionShell>
  );
}
