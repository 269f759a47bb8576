/*
 * Shows how many of a brand's buyers come back, for the view chosen in the sales report. The card
 * runs its own query, so it can load or fail without the rest of the page. Once there are buyers,
 * the figures are laid out in up to three columns: totals, buyers by number of events, and the
 * events with returning buyers.
 */
import { keepPreviousData, useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { Card } from "@/kit/layout/Card";
import { LoadState } from "@/kit/status/LoadState";
import { RefreshingSection } from "@/kit/status/RefreshingSection";
import { brandSalesWalkthrough } from "@/kit/walkthrough/definitions/analytics";
import { percentOf } from "@/kernel/format/numbers";
import { useFormat } from "@/kernel/format/useFormat";
import { counted, moneyIn, WHOLE } from "../report-fields";
import { ShareList } from "../ShareList";
import { repeatBuyersQuery, type RepeatBuyersReport, type SalesView } from "./sales-summary";

/**
 * Returns just the translate function, so both components share one key prefix.
 */
const useTexts = () => useTranslation("brandSales", { keyPrefix: "loyalty" }).t;

export function BuyerLoyalty({ brandId, view }: { brandId: string; view: SalesView }) {
  const t = useTexts();
  const format = useFormat();
  // A new view gives a new query; until it answers, the earlier figures stay and are dimmed
  // through isPlaceholderData.
  const query = useQuery({
    ...repeatBuyersQuery(brandId, view),
    select: ({ repeatBuyers }) => repeatBuyers,
    placeholderData: keepPreviousData,
  });
  // Also read outside LoadState, for the subtitle. There the buyer count is turned into a boolean
  // first, because React would print a bare 0.
  const { data } = query;
  return (
    <Card
      title={t("title")}
      subtitle={
        !!data?.buyers && t(data.truncated ? "truncated" : "eventsCounted", counted(format, data.eventsCounted))
      }
      data-walkthrough={brandSalesWalkthrough.anchors.loyalty}
    >
      <LoadState
        of={query}
        isEmpty={({ buyers }) => !buyers}
        empty={<p className="tw:text-sm tw:text-ink-soft">{t("empty")}</p>}
      >
        {(report) => (
          <RefreshingSection
            isRefreshing={query.isPlaceholderData}
            className="tw:grid tw:gap-x-10 tw:gap-y-6 tw:lg:grid-cols-3"
          >
            <Figures {...report} />
          </RefreshingSection>
        )}
      </LoadState>
    </Card>
  );
}

/**
 * Returns a fragment, so its blocks become direct cells of the grid that the caller's
 * RefreshingSection sets up. Wrapping them in one element would put them all into a single column.
 */
function Figures({ repeatRate, frequency, topReturningEvents, currency, ...report }: RepeatBuyersReport) {
  const t = useTexts();
  const format = useFormat();
  const heading = "tw:mb-3 tw:text-sm tw:font-medium tw:text-ink-soft";
  // In the frequency list, events is text: "4+" is parsed to 4 to pick the plural form, while the
  // text itself is what gets shown; text without a leading number counts as 0. Bars for returning
  // events compare returning buyers with each other, not with that event's audience: 30 of 200 and
  // 15 of 20 give bars of 100 and 50 percent. A null revenue leaves the note out.
  return (
    <>
      <div>
        <p className="tw:mb-3 tw:flex tw:items-baseline tw:gap-2">
          <span className="tw:text-2xl tw:font-semibold tw:tracking-tight">
            {format.percent(percentOf(repeatRate, report.returningBuyers, report.buyers), WHOLE)}
          </span>
          <span className="tw:text-sm tw:text-ink-soft">{t("repeatRate")}</span>
        </p>
        <DefinitionList layout="rows">
          <DefinitionItem label={t("buyers")}>{format.number(report.buyers)}</DefinitionItem>
          <DefinitionItem label={t("newBuyers")}>{format.number(report.newBuyers)}</DefinitionItem>
          <DefinitionItem label={t("returningBuyers")}>{format.number(report.returningBuyers)}</DefinitionItem>
          <DefinitionItem label={t("averageEvents")}>
            {format.number(report.avgEventsPerBuyer, { maximumFractionDigits: 2 })}
          </DefinitionItem>
        </DefinitionList>
      </div>
      <div>
        <h3 className={heading}>{t("byEvents")}</h3>
        <ShareList
          shares={frequency.map(({ events, buyers, netRevenue }) => ({
            name: t("eventCount", { count: Number.parseInt(events) || 0, formatted: events }),
            note: netRevenue === null ? null : moneyIn(format, currency, WHOLE)(netRevenue),
            value: buyers,
            figure: format.number(buyers),
          }))}
        />
      </div>
      {topReturningEvents.length > 0 && (
        <div>
          <h3 className={heading}>{t("topEvents")}</h3>
          <ShareList
            shares={topReturningEvents.map(({ name, buyers, returningBuyers }) => ({
              name,
              value: returningBuyers,
              figure: t("ofBuyers", { returning: format.number(returningBuyers), buyers: format.number(buyers) }),
            }))}
          />
        </div>
      )}
    </>
  );
}
