// The tabs that break the takings down.
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useAppSelector } from "@/kernel/store/store";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { PromoCodeSalesTable } from "../../PromoCodeSalesTable";
import { takingsOf } from "../figures";
import { AddOnBreakdownComponent } from "../tables/AddOnBreakdownComponent";
import { TopSellers } from "../tables/charts";
import { FigureTable } from "../tables/FigureTable";
import { ReleaseBreakdownComponent } from "../tables/ReleaseBreakdownComponent";
import {
  activeCurrencyOf,
  ownCurrencyOf,
  SectionState,
  usePerformanceSection,
  useTypesOnSale,
  type CardProps,
} from "./card";

/**
 * Shared by the ticket type, add-on and promo code tables, so a change here reaches all three. It
 * reads the currency anew on each call, inside the rows callback, so the amounts are labelled with
 * the currency that is active at that render.
 */
const breakdownOf = ({ event, hideGross }: CardProps) => ({ currency: activeCurrencyOf(event), hideGross });

/**
 * Two reads meet here: the section's rows and the types on sale. SectionState is given only the
 * first, so the table doesn't wait for the types: until they arrive, and for a promoter, it gets
 * an empty list and must cope with rows that have no matching type.
 */
export function TicketTypeSalesCard(card: CardProps) {
  const { event } = card;
  // A promoter isn't told the stock.
  const types = useTypesOnSale(event.self?.role === "promoter" ? null : event.id) ?? [];
  // The section hook is called inside the JSX attribute. That keeps the order of hooks stable only
  // as long as no early return or condition comes before it.
  return (
    <SectionState of={usePerformanceSection(card, "release_breakdown")} card={card} empty="sales">
      {(rows) => <ReleaseBreakdownComponent data={rows} tickets={types} {...breakdownOf(card)} />}
    </SectionState>
  );
}

export const AddOnsCard = (card: CardProps) => (
  <SectionState of={usePerformanceSection(card, "add_on_breakdown")} card={card} empty="addOns">
    {(rows) => <AddOnBreakdownComponent data={rows} {...breakdownOf(card)} />}
  </SectionState>
);

/**
 * The section name ends up in the request as "section=promo_code_sales", and the page test that
 * makes this read fail matches on that text, so rename both together.
 */
export const SalesByPromoCodeCard = (card: CardProps) => (
  <SectionState of={usePerformanceSection(card, "promo_code_sales")} card={card} empty="promoCodes">
    {(rows) => <PromoCodeSalesTable data={rows} {...breakdownOf(card)} />}
  </SectionState>
);

/**
 * Two columns read the same quantity, so a column's key doesn't identify it. The first shows each
 * row's own count and is totalled; the second adds up as it goes down the rows. Quantities of 3, 2
 * and 4 run 3, 5, 9, and the running column has no total because 3 + 5 + 9 would count the early
 * sales again.
 */
export function PaymentPlansCard(card: CardProps) {
  // Keys without a prefix are looked up in "events"; "common:total" names its own namespace.
  const { t } = useTranslation("events");
  return (
    <SectionState of={usePerformanceSection(card, "payment_plans")} card={card} empty="paymentPlans">
      {(rows) => (
        <FigureTable
          title={t("performance.tabs.title_payment_plans")}
          rows={rows}
          currency={activeCurrencyOf(card.event)}
          sort={{ key: "orderDate", direction: "desc" }}
          totalLabel={t("common:total")}
          hasSummary
          columns={[
            { key: "orderDate", title: t("performance.orderDate"), kind: "day" },
            { key: "quantity", title: t("performance.noOfTicketsSold"), kind: "count", total: true },
            { key: "quantity", title: t("performance.runningTotalTicketsSold"), kind: "count", isRunning: true },
            { key: "income", title: t("performance.completedPayments"), kind: "money", total: true },
            { key: "expectedIncome", title: t("performance.expectedPayments"), kind: "money", total: true },
          ]}
        />
      )}
    </SectionState>
  );
}

/**
 * Rows are identified by id because two sellers may share a name. The table and the TopSellers
 * chart get the same rows, so they can't disagree. Revenue is read from the row as it comes and
 * isn't added up here from cash, card and cardReader.
 */
export function BoxOfficeCard(card: CardProps) {
  const { t } = useTranslation("events");
  return (
    <SectionState of={usePerformanceSection(card, "box_office_sales")} card={card} empty="boxOffice">
      {(rows) => (
        <FigureTable
          title={t("performance.boxOffice.title")}
          rows={rows}
          idOf={({ id }) => id}
          currency={activeCurrencyOf(card.event)}
          sort={{ key: "quantity", direction: "desc" }}
          totalLabel={t("common:total")}
          hasSummary
          columns={[
            { key: "name", title: t("performance.boxOffice.seller") },
            { key: "quantity", title: t("performance.noOfSales"), kind: "count", total: true },
            { key: "cash", title: t("performance.boxOffice.cash"), kind: "money", total: true },
            { key: "card", title: t("performance.boxOffice.card"), kind: "money", total: "footer" },
            { key: "cardReader", title: t("performance.boxOffice.cardReader"), kind: "money", total: "footer" },
            { key: "revenue", title: t("common:revenue"), kind: "money", total: true },
          ]}
        >
          <TopSellers
            title={t("performance.boxOffice.bySeller")}
            sellers={rows}
            currency={activeCurrencyOf(card.event)}
          />
        </FigureTable>
      )}
    </SectionState>
  );
}

/**
 * The mode drives the request, the table's title and the text for an empty section together.
 * Amounts are in the event's own currency, whichever one is active for the sales.
 */
export function AdditionalChargesCard(card: CardProps) {
  const { t } = useTranslation("events");
  // A missing user counts as no super admin. Only the switch calls setMode, so everybody who
  // doesn't see it stays on "charges".
  const isSuperAdmin = useAppSelector(({ auth }) => !!auth.user?.isSuperAdmin);
  const [mode, setMode] = useState<"charges" | "fees">("charges");
  // The switch's labels and the table's title come from this one map, so they agree. A further
  // mode needs an entry here, in the type of the state and in the switch's options.
  const titles = { charges: t("performance.additionalCharges"), fees: t("performance.resaleFees") };
  // Both modes read the same section; "fees" only adds a type to the request. The cards in the
  // active currency leave the third argument out, while this one and the password card, which use
  // the event's own currency, pass it even when it is empty. Keep that pairing when you copy a
  // card.
  const charges = usePerformanceSection(card, "charges", mode === "fees" ? { extras: { type: "resale_fee" } } : {});
  // The switch stands outside SectionState, so it stays in reach when a mode has no rows and the
  // user wants to go back. Revenue is worked out per row on a copy: 3 charges of 2.00 give 6.00,
  // and an unknown netAmount gives null, not 0. The netAmount column has no total, since a sum of
  // unit prices means nothing.
  return (
    <>
      {isSuperAdmin && (
        <SegmentedSwitch
          ariaLabel={t("performance.breakdown")}
          isAutoWidth
          value={mode}
          onChange={setMode}
          options={(["charges", "fees"] as const).map((value) => ({ value, label: titles[value] }))}
        />
      )}
      <SectionState of={charges} card={card} empty={mode}>
        {(rows) => (
          <FigureTable
            title={titles[mode]}
            rows={rows.map((row) => ({ ...row, revenue: takingsOf(row.quantity, row.netAmount) }))}
            currency={ownCurrencyOf(card.event)}
            sort={{ key: "quantity", direction: "asc" }}
            isSortable={false}
            totalLabel={t("performance.totalColon")}
            columns={[
              { key: "shortDescription", title: t("performance.chargeDescription") },
              { key: "quantity", title: t("common:quantity"), kind: "count", total: true },
              { key: "netAmount", title: t("performance.amountExclFees"), kind: "money" },
              { key: "revenue", title: t("performance.revenueExclFees"), kind: "money", total: true },
            ]}
          />
        )}
      </SectionState>
    </>
  );
}

/**
 * Both revenues are derived from the number sold and lose the same refund. With 10 sales, a cost
 * of 20, a price of 22 and 40 refunded, revenue is 10 × 20 − 40 = 160 and gross is 10 × 22 − 40 =
 * 180. A missing refund counts as 0, but a missing cost or price makes its result null. With
 * hideGross the last column entry is false instead of a column.
 */
export function SalesByPasswordCard(card: CardProps) {
  // The prefix puts "performance." before each key, so keys here are shorter than in the other
  // cards.
  const { t } = useTranslation("events", { keyPrefix: "performance" });
  return (
    <SectionState of={usePerformanceSection(card, "password_sales", {})} card={card} empty="passwords">
      {(rows) => (
        <FigureTable
          title={t("salesByPassword")}
          rows={rows.map((row) => ({
            ...row,
            revenue: takingsOf(row.numSales, row.cost, row.refundedAmount),
            grossRevenue: takingsOf(row.numSales, row.price, row.refundedAmount),
          }))}
          currency={ownCurrencyOf(card.event)}
          sort={{ key: "ticketType", direction: "asc" }}
          totalLabel={t("totalFooterLabel")}
          columns={[
            { key: "ticketType", title: t("ticketType") },
            { key: "password", title: t("password") },
            { key: "cost", title: t("priceExclFees"), kind: "money" },
            { key: "numSales", title: t("noOfSales"), kind: "count", total: true },
            { key: "revenue", title: t("revenue"), kind: "money", total: true, isSortable: false },
            !card.hideGross && { key: "grossRevenue", title: t("grossRevenue"), kind: "money", total: true },
          ]}
        />
      )}
    </SectionState>
  );
}

/**
 * Holds counts only, so no currency is passed; a money column added here would need one.
 */
export function TicketResaleCard(card: CardProps) {
  const { t } = useTranslation("events");
  return (
    <SectionState of={usePerformanceSection(card, "resale", {})} card={card} empty="resale">
      {(rows) => (
        <FigureTable
          title={t("performance.resale.title")}
          rows={rows}
          sort={{ key: "ticketType", direction: "asc" }}
          totalLabel={t("common:total")}
          hasSummary
          columns={[
            { key: "ticketType", title: t("performance.ticketType") },
            { key: "listed", title: t("performance.resale.listed"), kind: "count", total: true },
            { key: "resold", title: t("performance.resale.resold"), kind: "count", total: true },
          ]}
        />
      )}
    </SectionState>
  );
}
