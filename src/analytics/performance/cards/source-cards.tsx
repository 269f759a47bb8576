// The tabs that tell through whom, or through which page, tickets were sold.
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useWrite } from "@/kernel/form/useWrite";
import { hasResourcePermission } from "@/kernel/roles/event-permissions";
import { commissionOf } from "@/kernel/roles/promoter-commission";
import { useAppSelector } from "@/kernel/store/store";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { showToast } from "@/kit/popups/toast";
import { canManageCommission } from "@/promoters/commission-access";
import { resendAllPromoterLinks, type SalesLine } from "../../performance-service";
import { rollUpSalesByTicketType, totalOfLines } from "../breakdowns";
import { TopSellers } from "../tables/charts";
import { FigureTable, type FigureColumns } from "../tables/FigureTable";
import { activeCurrencyOf, SectionState, usePerformanceSection, type CardProps } from "./card";

/**
 * The totals are spread last, so they win over fields of the same name in the row. The sales lines
 * stay on the row because the table that opens below it is built from them.
 */
const withTotals = <Row extends { sales: SalesLine[] }>(row: Row) => ({ ...row, ...totalOfLines(row.sales) });

/** The figures of a promoter or a view, and the table by ticket type that opens below its row. */
function useSourceTable({ event, hideGross }: CardProps, withOwnOrders: boolean) {
  // This calls a hook, so it has to be called at the top of a component, not inside the callback
  // that receives the rows.
  const { t } = useTranslation("events");
  const currency = activeCurrencyOf(event);
  // The outer and the nested table use the same columns, so rows rolled up by ticket type must
  // carry the same fields as the totals of a whole row. Typing the keys by totalOfLines makes a
  // renamed total fail to compile. A column that isn't wanted is left in the list as false.
  const figures: FigureColumns<ReturnType<typeof totalOfLines>> = [
    { key: "quantity", title: t("performance.noOfSales"), kind: "count", total: true },
    { key: "freeQuantity", title: t("performance.freeTickets"), kind: "count", total: "footer" },
    withOwnOrders && { key: "ownOrderQuantity", title: t("performance.ownOrders"), kind: "count", total: "footer" },
    { key: "revenue", title: t("common:revenue"), kind: "money", total: true },
    !hideGross && { key: "grossRevenue", title: t("performance.grossRevenue"), kind: "money", total: true },
  ];
  // Rolls up just the lines of the opened row. Its title is the row's name, which is also how the
  // page test finds the nested table.
  const details = ({ name, sales }: { name: string; sales: SalesLine[] }) => (
    <FigureTable
      isNested
      title={name}
      rows={rollUpSalesByTicketType(sales, !!event.flagTimeSlotsEnabled)}
      currency={currency}
      columns={[{ key: "ticketTypeName", title: t("performance.ticketType") }, ...figures]}
    />
  );
  // Rows are known by id, not by position: sorting by quantity can move them when new sales come
  // in, and an opened row has to stay open through that.
  const idOf = ({ id }: { id: string }) => id;
  // Without the const assertion the direction would widen to string, as the object isn't written
  // directly in the table's props.
  const sort = { key: "quantity", direction: "desc" } as const;
  // Callers spread these props first, so whatever they set after the spread takes precedence.
  return { figures, table: { currency, details, idOf, sort, totalLabel: t("common:total"), hasSummary: true } };
}

export function SalesByPromoterTab(card: CardProps) {
  const { t } = useTranslation("events");
  const { figures, table } = useSourceTable(card, true);
  return (
    <SectionState of={usePerformanceSection(card, "promoters")} card={card} empty="promoters">
      {(promoters) => {
        // Worked out once, so that the table and the chart below show the same totals.
        const rows = promoters.map(withTotals);
        return (
          <FigureTable
            {...table}
            title={t("performance.promoters.title")}
            rows={rows}
            isSearchable
            columns={[
              { key: "name", title: t("common:personName") },
              { key: "email", title: t("common:email"), width: "minmax(200px, 2.4fr)" },
              ...figures,
            ]}
          >
            <TopSellers
              title={t("performance.promoters.top")}
              rightAction={<PromoterActions {...card} />}
              sellers={rows}
              currency={table.currency}
            />
          </FigureTable>
        );
      }}
    </SectionState>
  );
}

/**
 * The two buttons have separate conditions, so a user may get both, one or neither. The commission
 * link needs an owner who has commission as well as a user who may manage it.
 */
function PromoterActions({ event }: CardProps) {
  const { t } = useTranslation("events", { keyPrefix: "performance.promoters" });
  // May be empty: the spread below then adds nothing, and ksRole is read with a guard.
  const user = useAppSelector(({ auth }) => auth.user);
  const role = event.self?.role;
  // A click only starts the write; the request goes out once the dialog is confirmed. The dialog
  // is rendered by this component, so without resend.dialog in the markup there would be nothing
  // to confirm.
  const resend = useWrite({
    isLetter: true,
    // The attempt comes from useWrite and has to be handed on to the service unchanged. The input
    // is void, which is why start() takes no argument.
    write: (_: void, attempt) => resendAllPromoterLinks(event.id, attempt),
    confirm: { title: t("resendTitle"), message: t("resendMessage"), confirmLabel: t("resend") },
    // The server's own message is preferred; an empty one falls back to the translated text too,
    // because of the ||.
    onSuccess: (answer) => void showToast(answer?.message || t("resent")),
  });
  return (
    <div className="tw:flex tw:flex-wrap tw:gap-2">
      {commissionOf(event.owner).hasCommission && canManageCommission(role, user?.ksRole) && (
        <Button as={Link} to={`/event/${event.id}/team/commission`} variant="tertiary" size="sm">
          {t("commission")}
        </Button>
      )}
      {hasResourcePermission({ ...user, resourceRole: role }, "event_promoter_sales:resend_links") && (
        <Button
          variant="tertiary"
          size="sm"
          startIcon={<Icon name="resend" />}
          isLoading={resend.isPending}
          onClick={() => resend.start()}
        >
          {t("resend")}
        </Button>
      )}
      {resend.dialog}
    </div>
  );
}

/**
 * Works like the promoter tab but without the column of own orders and without search. The
 * description heading reuses the key of the additional charges table, so rewording that
 * translation changes both.
 */
export function AlternativeViewSalesCard(card: CardProps) {
  const { t } = useTranslation("events");
  const { figures, table } = useSourceTable(card, false);
  return (
    <SectionState of={usePerformanceSection(card, "alternative_views")} card={card} empty="views">
      {(views) => (
        <FigureTable
          {...table}
          title={t("performance.salesByView")}
          rows={views.map(withTotals)}
          columns={[
            { key: "name", title: t("common:name"), width: "minmax(180px, 2.4fr)" },
            { key: "description", title: t("performance.chargeDescription") },
            ...figures,
          ]}
        >
          <TopSellers title={t("performance.bestSellers")} sellers={views.map(withTotals)} currency={table.currency} />
        </FigureTable>
      )}
    </SectionState>
  );
}
