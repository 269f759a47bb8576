/*
 * Lists the events on a statement with their tickets and amounts, loading more lines on request.
 * Where entries are allowed, a click on a line stores it and opens a panel below the table with
 * the sales behind it. The panel reads from a path below that of the lines, built from the event's
 * id. Amounts are formatted with the statement's currency and exponent, as the columns take
 * neither from the line.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { pagedQuery } from "@/kernel/cache/queries";
import { useFormat } from "@/kernel/format/useFormat";
import { useShowMore } from "@/kernel/lists/usePagedList";
import { Button } from "@/kit/actions/Button";
import { Part } from "@/kit/layout/Part";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import { formatCommissionMoney } from "../commission/describe-commission";
import { EarningsLinesTable } from "../commission/EarningsLinesTable";
import { LinesShownFooter } from "./statement-blocks";
import { eventNameOf, StatementEventLine, type CommissionStatement } from "./statement-records";

interface StatementLinesProps {
  /**
   * Where the lines are read. The entries of a line are at this path plus the encoded event id and
   * `entries`.
   */
  path: string;
  statement: CommissionStatement;
  /** A line opens to show the sales behind it. */
  hasEntries: boolean;
}

export function StatementLines({ path, statement, hasEntries }: StatementLinesProps) {
  const { t } = useTranslation("promoterCommission");
  const format = useFormat();
  const lines = useShowMore(pagedQuery({ path, of: StatementEventLine }), { prefix: "lines-" });
  // Holds the line itself and not its id, so the panel has its title without searching the loaded
  // rows. Another click replaces it, and Hide empties it.
  const [entriesLine, setEntriesLine] = useState<StatementEventLine>();
  // Builds a right-aligned money column. `of` picks the amount in minor units and may change its
  // sign.
  const sum = (key: string, title: string, of: (line: StatementEventLine) => number) => ({
    key,
    title,
    align: "right" as const,
    // Negating a reversal of 0 gives -0, which number formatting can show with a minus sign. As -0
    // is falsy, `|| 0` turns it into a plain 0, while -1500 passes unchanged.
    render: (line: StatementEventLine) => formatCommissionMoney(of(line) || 0, statement.currency, statement.exponent),
  });
  // True once a loaded line has an adjustment other than zero. The column can therefore appear
  // later, when showing more brings in the first such line.
  const isAdjusted = lines.data?.some(({ adjustedMinor }) => adjustedMinor);

  const columns: DataTableColumn<StatementEventLine>[] = [
    {
      key: "event",
      title: t("statements.lines.event"),
      width: "minmax(180px, 2.5fr)",
      // Both notes are optional: the date falls back to an empty text, and the second is false
      // unless the line takes back sales of earlier statements.
      render: (line) => (
        <NotedCell
          notes={[
            format.venueDay(line.eventStart, { fallback: "" }),
            line.hasReversalsOfEarlierStatements && t("statements.lines.earlierReversals"),
          ]}
        >
          {eventNameOf(line)}
        </NotedCell>
      ),
    },
    {
      key: "tickets",
      title: t("totals.tickets"),
      width: "minmax(72px, 0.7fr)",
      align: "right",
      render: ({ tickets }) => format.number(tickets),
    },
    sum("earned", t("totals.earned"), (line) => line.earnedMinor),
    sum("reversed", t("totals.reversed"), (line) => -line.reversedMinor),
    ...(isAdjusted ? [sum("adjusted", t("totals.adjusted"), (line) => line.adjustedMinor)] : []),
    { ...sum("net", t("statements.lines.net"), (line) => line.netMinor), isMobileSummary: true },
  ];

  // Rows react to clicks only with `hasEntries`, so without it the entries panel cannot open. If
  // the total is not known, the footer counts the loaded rows as the total.
  return (
    <Part title={t("statements.lines.title")} data-walkthrough="commission-statement-lines">
      <LoadState of={lines} failedTitle={t("statements.lines.loadFailed")}>
        {(rows) => (
          <>
            <DataTable
              {...lines.table}
              aria-label={t("statements.lines.title")}
              columns={columns}
              getRowId={({ eventId }) => eventId}
              onRowClick={hasEntries ? (line) => setEntriesLine(line) : undefined}
            />
            <LinesShownFooter
              shown={rows.length}
              total={lines.total ?? rows.length}
              hasMore={lines.hasMore}
              isLoading={lines.isLoadingMore}
              onShowMore={lines.showMore}
            />
          </>
        )}
      </LoadState>
      {entriesLine && (
        <div className="tw:rounded-card tw:border tw:border-line tw:px-4 tw:py-3">
          <div className="tw:mb-2 tw:flex tw:items-center tw:justify-between tw:gap-2">
            <h4 className="tw:text-base tw:font-medium">
              {t("statements.entries.title", { event: eventNameOf(entriesLine) })}
            </h4>
            <Button variant="tertiary" size="xs" onClick={() => setEntriesLine(undefined)}>
              {t("statements.entries.hide")}
            </Button>
          </div>
          <EarningsLinesTable
            path={`${path}/${encodeURIComponent(entriesLine.eventId)}/entries`}
            emptyTitle={t("statements.entries.empty")}
          />
        </div>
      )}
    </Part>
  );
}
