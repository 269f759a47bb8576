/*
 * Draws how an event's buyers split into new and returning ones. The answer is read through the
 * BuyerMix record, and ReportState gets the query with its texts and hands the figures to the
 * function inside it. An event without buyers shows an empty state there in place of the stat
 * cards and the donut.
 */
import { useTranslation } from "react-i18next";
import { DonutPieChart } from "@/kit/charts/DonutPieChart";
import { StatCard } from "@/kit/display/StatCard";
import { Card } from "@/kit/layout/Card";
import { EmptyState } from "@/kit/status/EmptyState";
import { number, record } from "@/kernel/api/record";
import { useFormat } from "@/kernel/format/useFormat";
import { reportQuery, usePreparingReportQuery } from "../usePreparingReportQuery";
import { counted, numberOrNull, WHOLE } from "../report-fields";
import { ReportState } from "../ReportState";

/**
 * The counts are read with number and the share alone with numberOrNull, so the share is the one
 * figure the card has to handle as null.
 */
const BuyerMix = record({
  buyers: number,
  orders: number,
  newBuyers: number,
  returningBuyers: number,
  returningOrders: number,
  /** From 0 to 1. */
  returningShare: numberOrNull,
});

/**
 * The share arrives as a fraction and is shown as a percentage: 0.25 becomes 100 * 0.25 = 25. The
 * && passes null on as it is; multiplied, it would turn into 0 and read like a real share of
 * nothing.
 */
export function BuyerMixCard({ eventId }: { eventId: string }) {
  const { t } = useTranslation("events", { keyPrefix: "buyerMix" });
  // The donut's hint borrows its word for buyers from the devices texts, so a change to that key
  // changes this card too.
  const { t: word } = useTranslation("events", { keyPrefix: "devices" });
  const format = useFormat();
  const query = usePreparingReportQuery({
    ...reportQuery({ path: `events/${eventId}/buyer-mix`, at: "buyer_mix", of: BuyerMix }),
    tenant: eventId,
  });
  // For these two problem kinds nothing is left on the page, not even the card's title; other
  // problems go on to ReportState. The return stands below the hooks because React needs them to
  // run in the same order on every render.
  if (query.problem?.kind === "role" || query.problem?.kind === "comparison") return null;

  const texts = { loading: t("loading"), loadError: t("loadError"), notAvailable: t("notAvailable") };
  return (
    <Card
      title={t("title")}
      subtitle={t("explainer")}
      aria-busy={query.isFetching}
      contentClassName="tw:flex tw:flex-col tw:gap-5"
    >
      <ReportState of={query} texts={texts}>
        {(mix) =>
          mix.buyers === 0 ? (
            <EmptyState iconName="customer" description={t("empty")} />
          ) : (
            <>
              <div className="tw:grid tw:grid-cols-2 tw:gap-3 tw:xl:grid-cols-4">
                <StatCard
                  title={t("buyers")}
                  value={format.number(mix.buyers)}
                  footer={t("orders", counted(format, mix.orders))}
                />
                <StatCard title={t("newBuyers")} value={format.number(mix.newBuyers)} />
                <StatCard
                  title={t("returningBuyers")}
                  value={format.number(mix.returningBuyers)}
                  footer={t("returningOrders", counted(format, mix.returningOrders))}
                />
                <StatCard
                  title={t("returningShare")}
                  value={format.percent(mix.returningShare && 100 * mix.returningShare, WHOLE)}
                />
              </div>
              <DonutPieChart
                hintLabel={(count) => word("buyersWord", { count })}
                data={[
                  { label: t("newBuyers"), value: mix.newBuyers },
                  { label: t("returningBuyers"), value: mix.returningBuyers },
                ]}
              />
            </>
          )
        }
      </ReportState>
    </Card>
  );
}
