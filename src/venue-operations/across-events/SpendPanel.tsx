/*
 * Reports what a brand's events cost over a chosen period: totals by currency, then the split over
 * sections and suppliers, then a paged table of events. The period and page together pick the
 * report, and a single query answers for all the blocks. Turning a page therefore fetches the
 * whole report again, though only the table is paged. Amounts stay in cents and in their own
 * currency until they are formatted, and no block adds or converts across currencies.
 */
import { keepPreviousData, useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { StatStrip } from "@/kit/display/StatStrip";
import { Card } from "@/kit/layout/Card";
import { SectionHeader } from "@/kit/layout/SectionHeader";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { ProgressBar } from "@/kit/status/ProgressBar";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import { RowLink } from "@/kit/table/RowLink";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { noted } from "@/kit/values/sentences";
import { brandSpendWalkthrough } from "@/kit/walkthrough/definitions/venue-operations";
import { useVenueWork } from "../work/venue-work";
import { Pager } from "./Pager";
import { PERIODS, spendQuery, type Costs, type Period, type SpendReport } from "./spend";

const { anchors } = brandSpendWalkthrough;

/** What the brand's events cost, planned and recorded. */
export function SpendPanel() {
  const { t } = useTranslation("eventCosts");
  const { brandId } = useVenueWork();
  // Period and page are one state because they change together: another period goes back to page 1
  // in the same update. Kept apart, someone on page 4 of a year could end up asking for page 4 of
  // a quarter that has only one.
  const [{ period, page }, setShown] = useState<{ period: Period; page: number }>({ period: "past_year", page: 1 });
  // While another period or page loads, the previous report stays on screen instead of a loading
  // state. The figures can thus briefly belong to the earlier choice, which is why the block is
  // marked busy and the pager disabled during a fetch.
  const report = useQuery({ ...spendQuery(brandId, period, page), placeholderData: keepPreviousData });
  // The report counts as empty only on page 1. A later page without events still renders, so that
  // its pager can lead back.
  return (
    <>
      <p className="tw:max-w-[80ch] tw:text-ink-soft">{t("spend.intro")}</p>
      <TabsGroup
        aria-label={t("spend.periodLabel")}
        data-walkthrough={anchors.period}
        selectedValue={period}
        onChange={(next) => setShown({ period: next, page: 1 })}
        tabs={PERIODS.map((value) => ({ value, label: t(`spend.periods.${value}`) }))}
      />
      <LoadState
        of={report}
        failedTitle={t("spend.errors.loadTitle")}
        isEmpty={({ events }) => !events.length && page === 1}
        empty={<EmptyState title={t("spend.none")} description={t("spend.noneHint")} />}
      >
        {(data) => (
          <div aria-busy={report.isFetching} className="tw:flex tw:flex-col tw:gap-4">
            <Totals totals={data.totals} />
            <WhereItWent report={data} />
            <section data-walkthrough={anchors.events} className="tw:flex tw:flex-col tw:gap-3">
              <SectionHeader title={t("spend.events")} />
              <SpendByEvent events={data.events} />
              <Pager
                page={page}
                hasMore={data.hasMore}
                isLoading={report.isFetching}
                onChange={(next) => setShown({ period, page: next })}
              />
            </section>
          </div>
        )}
      </LoadState>
    </>
  );
}

function Totals({ totals }: { totals: Costs[] }) {
  const { t } = useTranslation("eventCosts", { keyPrefix: "spend" });
  const { money } = useFormat();
  // There can be events in a period without any costs, so this is a different case from the empty
  // report above.
  if (!totals.length) return <p className="tw:text-ink-soft">{t("noCosts")}</p>;
  // One strip for each currency, with the currency in its label so that a screen reader can tell
  // the strips apart.
  return (
    <div data-walkthrough={anchors.totals} className="tw:flex tw:flex-col tw:gap-3">
      {totals.map(({ currency, plannedCents, recordedCents, costPerAttendeeCents }) => (
        <StatStrip
          key={currency}
          ariaLabel={noted(t("totals"), currency)}
          items={[
            { key: "recorded", label: t("recorded"), value: money(recordedCents, currency) },
            { key: "planned", label: t("planned"), value: money(plannedCents, currency) },
            { key: "attendee", label: t("perAttendee"), value: money(costPerAttendeeCents, currency) },
          ]}
        />
      ))}
    </div>
  );
}

function WhereItWent({ report: { sections, suppliers } }: { report: SpendReport }) {
  const { t } = useTranslation("eventCosts", { keyPrefix: "spend" });
  const { money } = useFormat();
  // With neither sections nor suppliers the whole block goes. If there are sections but no
  // suppliers, the second card stays and says so.
  if (!sections.length && !suppliers.length) return null;
  return (
    <div data-walkthrough={anchors.categories} className="tw:grid tw:items-start tw:gap-4 tw:lg:grid-cols-2">
      <Card title={t("sections")}>
        <ul className="tw:flex tw:flex-col tw:gap-4">
          {sections.map(({ name, currency, plannedCents, recordedCents }) => {
            // The recorded part of the plan in percent. Planned 20000 and recorded 5000 gives 25;
            // recorded 25000 gives 125, which the bar caps at 100 and shows in the danger tone.
            // With nothing planned a division would give Infinity or NaN, so any recorded cost
            // counts as 100 and none as 0.
            const share = plannedCents ? (100 * recordedCents) / plannedCents : recordedCents && 100;
            // The same section can occur once for each currency, so the name alone wouldn't be a
            // unique key.
            return (
              <li key={`${name} ${currency}`}>
                <div className="tw:mb-1 tw:flex tw:flex-wrap tw:justify-between tw:gap-x-4">
                  <span className="tw:font-medium tw:wrap-anywhere">{name}</span>
                  <span className="tw:text-sm tw:text-ink-soft tw:tabular-nums">
                    {t("ofPlanned", {
                      recorded: money(recordedCents, currency),
                      planned: money(plannedCents, currency),
                    })}
                  </span>
                </div>
                <ProgressBar
                  size="thin"
                  hasDotAtZero={false}
                  value={Math.min(100, share)}
                  tone={recordedCents > plannedCents ? "danger" : "success"}
                  ariaLabel={name}
                />
              </li>
            );
          })}
        </ul>
      </Card>
      <Card title={t("suppliers")}>
        {!suppliers.length && <p className="tw:text-ink-soft">{t("noSuppliers")}</p>}
        <RecordList>
          {suppliers.map(({ name, currency, totalCents }) => (
            <RecordRow key={`${name} ${currency}`} title={name}>
              <span className="tw:tabular-nums">{money(totalCents, currency)}</span>
            </RecordRow>
          ))}
        </RecordList>
      </Card>
    </div>
  );
}

function SpendByEvent({ events }: { events: SpendReport["events"] }) {
  const { t } = useTranslation("eventCosts", { keyPrefix: "spend" });
  const { money, day } = useFormat();
  // Makes one money column; centsOf picks which figure of the costs it shows. Only the recorded
  // column is marked as the mobile summary.
  const amounts = (key: string, title: string, centsOf: (costs: Costs) => number | null, isMobileSummary = false) => ({
    key,
    title,
    isMobileSummary,
    align: "right" as const,
    className: "tw:tabular-nums",
    // An event with costs in two currencies gets two lines in the cell. All three money columns go
    // through the same amounts in the same order, so a currency stands on the same line in each.
    // An event without costs gets a dash.
    render: (event: SpendReport["events"][number]) =>
      event.amounts.length ? (
        <div>
          {event.amounts.map((costs) => (
            <div key={costs.currency}>{money(centsOf(costs), costs.currency)}</div>
          ))}
        </div>
      ) : (
        "—"
      ),
  });
  // Rows follow the order of the report; only one page of events is here, so anything summed from
  // them would cover that page alone.
  return (
    <DataTable
      aria-label={t("events")}
      data={events}
      getRowId={({ id }) => id}
      columns={[
        {
          key: "name",
          title: t("columns.event"),
          width: "minmax(200px, 3fr)",
          // The name leads to the event's budget, and the start date sits with it as a note.
          render: ({ id, name, startsOn }) => (
            <NotedCell notes={day(startsOn)}>
              <RowLink to={`/event/${id}/management/budget`}>{name}</RowLink>
            </NotedCell>
          ),
        },
        amounts("planned", t("planned"), ({ plannedCents }) => plannedCents),
        amounts("recorded", t("recorded"), ({ recordedCents }) => recordedCents, true),
        amounts("attendee", t("perAttendee"), ({ costPerAttendeeCents }) => costPerAttendeeCents),
      ]}
    />
  );
}
