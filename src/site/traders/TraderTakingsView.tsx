/*
 * Shows the takings of an event's traders as a filtered, paged table, with counts above it and a
 * drawer for the row that is opened. The paged list is the centre: it holds the filter that the
 * tabs set, the rows for the table and the meta from which the counts are read. Which takings are
 * open is kept by id apart from the list, so the drawer is not tied to a row that the present
 * filter shows. Someone who may not manage can still open takings, but gets no button to enter
 * them.
 */
import { useState } from "react";
import { useColumn } from "@/kernel/lists/columns";
import { useOpenRecord } from "@/kernel/lists/useOpenRecord";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { StatStrip } from "@/kit/display/StatStrip";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { useTraderLabels } from "../useTraderLabels";
import { EnterTakingsDialog } from "./EnterTakingsDialog";
import { countsIn, traderTakingsPages, type TraderTakings } from "./takings";
import { TakingsDrawer } from "./TakingsDrawer";

/**
 * The order is that of the tabs. Each value is also the end of a text key under "takings.empty",
 * so a new filter needs a text there as well as a label below.
 */
const FILTERS = ["to_review", "accepted", "queried", "all"] as const;

/** What traders say that they have sold, to be accepted or asked about. */
export function TraderTakingsView({ eventId, canManage }: { eventId: string; canManage: boolean }) {
  const { t, format, takingsStatus } = useTraderLabels();
  const column = useColumn<TraderTakings>();
  // The prefix keeps this list's parameters apart from others in the address: the filter is read
  // from "takings-show" there. Without one, the list starts at what is still to be reviewed.
  const takings = usePagedList(traderTakingsPages(eventId), { prefix: "takings-", filters: { show: "to_review" } });
  // The id is kept in the address as "takings", so a link can lead straight to an open drawer.
  const opened = useOpenRecord("takings");
  const [isEntering, setEntering] = useState(false);
  // Undefined until the first answer, which keeps the strip of figures away instead of showing
  // zeros.
  const counts = takings.data && countsIn(takings.meta);
  // The filter can come from the address and so be any text. An unknown value selects the first
  // tab here, and keeps the keys built from it within the texts that exist.
  const filter = FILTERS.find((each) => each === takings.filters.show) ?? "to_review";
  // Only the first label carries a number, which is 0 until the counts are there.
  const labels = {
    to_review: t("takings.filters.toReview", { count: counts?.toReview ?? 0 }),
    accepted: t("takings.filters.accepted"),
    queried: t("takings.filters.queried"),
    all: t("takings.filters.all"),
  };

  // No rows count as empty only once the table has stopped loading; otherwise the empty text would
  // show while another filter's rows are on their way. The table takes its rows from the list
  // itself, which is why the function inside LoadState ignores its argument.
  return (
    <div data-walkthrough="em-traders-takings" className="tw:flex tw:flex-col tw:gap-4">
      <Callout iconName="sparkle">
        {t("takings.intro")}
        {canManage && (
          <Button size="sm" variant="tertiary" onClick={() => setEntering(true)}>
            {t("takings.actions.enter")}
          </Button>
        )}
      </Callout>
      {counts && (
        <StatStrip
          items={(["toReview", "accepted", "queried"] as const).map((key) => ({
            key,
            label: t(`takings.metrics.${key}`),
            value: format.number(counts[key]),
          }))}
        />
      )}
      <TabsGroup
        aria-label={t("takings.filters.label")}
        tabs={FILTERS.map((value) => ({ value, label: labels[value] }))}
        selectedValue={filter}
        onChange={(show) => takings.setFilters({ show })}
      />
      <LoadState
        of={takings}
        isEmpty={(rows) => !takings.table.isLoading && !rows.length}
        empty={<EmptyState iconName="orders" title={t(`takings.empty.${filter}`)} />}
      >
        {() => (
          <DataTable
            {...takings.table}
            aria-label={t("takings.listLabel")}
            onRowClick={({ id }) => opened.open(id)}
            columns={[
              {
                key: "businessName",
                title: t("takings.columns.trader"),
                width: "minmax(220px, 3fr)",
                // The second key in the pair is the fallback for a source that has no text of its
                // own.
                render: ({ businessName, source, evidence }) => (
                  <NotedCell
                    notes={[
                      t([`takings.source.${source}`, "takings.source.trader"]),
                      t("takings.row.reports", { count: evidence.length }),
                    ]}
                  >
                    <span className="tw:font-medium tw:text-ink">{businessName}</span>
                  </NotedCell>
                ),
              },
              column.money("grossCents", t("takings.columns.gross"), {
                sortable: false,
                isMobileSummary: true,
                width: "minmax(170px, 1.5fr)",
                // Only null hides the note, so a share of 0 is still stated. Its currency falls
                // back to that of the takings.
                render: ({ grossCents, currency, feeCents, feeCurrency }) => (
                  <NotedCell
                    notes={
                      feeCents !== null &&
                      t("takings.row.share", { amount: format.money(feeCents, feeCurrency ?? currency) })
                    }
                  >
                    {format.money(grossCents, currency)}
                  </NotedCell>
                ),
              }),
              {
                key: "reading",
                title: t("takings.columns.reading"),
                width: "minmax(210px, 1.5fr)",
                // Takings without a reading get a dash, which sets them apart from those whose
                // reading failed and has a badge.
                render: ({ reading }) =>
                  reading ? (
                    <StatusBadge
                      status={reading.state}
                      texts="eventTraders:takings.reading"
                      exceptions={{ failed: "silver" }}
                    />
                  ) : (
                    "—"
                  ),
              },
              {
                key: "status",
                title: t("takings.columns.status"),
                render: ({ status }) => <StatusBadge status={status} text={takingsStatus(status)} />,
              },
            ]}
          />
        )}
      </LoadState>
      {opened.id && (
        <TakingsDrawer eventId={eventId} takingsId={opened.id} canManage={canManage} onClose={opened.close} />
      )}
      {isEntering && <EnterTakingsDialog eventId={eventId} onClose={() => setEntering(false)} />}
    </div>
  );
}
