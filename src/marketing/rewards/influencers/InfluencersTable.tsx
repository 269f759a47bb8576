/*
 * Draws a searchable, paged table of the people who referred ticket sales, with their amounts in
 * one currency. Referrers are first flattened by rowOf, so that columns, search and sorting read
 * plain fields of a row, while money is formatted only when a cell is drawn. Opening a row shows
 * contact details, and its menu can copy the email address or open the customer overlay, which is
 * rendered next to the table.
 */
import { useMemo } from "react";
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { decimalToMinor } from "@/kernel/format/minor-units";
import { useFormat } from "@/kernel/format/useFormat";
import { copyAndTell } from "@/kit/actions/copy-text";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { PersonCell } from "@/kit/table/PersonCell";
import { useBrandCustomerOverlay } from "@/orders/useBrandCustomerOverlay";
import { amountsIn, type Referrer } from "./referrals";

function rowOf(referrer: Referrer, currency?: string) {
  // A chosen currency that the referrer's breakdown lacks makes amountsIn return undefined. The
  // empty object then lets the three amounts fall to 0 instead of failing.
  const { revenueGenerated = 0, originalPrice = 0, refundDue = 0 } = amountsIn(referrer, currency) ?? {};
  // Trimming covers a missing first or last name. With both empty the email stands in, so the row
  // still has something to show and search.
  const fullName = `${referrer.firstName} ${referrer.lastName}`.trim() || referrer.email;
  // The amounts come after the spread on purpose: they replace the referrer's own figures with
  // those of the chosen currency.
  return { ...referrer, id: referrer.referrerId, fullName, revenueGenerated, originalPrice, refundDue };
}
type Row = ReturnType<typeof rowOf>;

export function InfluencersTable({
  event,
  referrers,
  currency,
}: {
  event: Event;
  referrers: Referrer[];
  currency?: string;
}) {
  const { t } = useTranslation("events", { keyPrefix: "influencers" });
  const { t: say } = useTranslation("marketing");
  const format = useFormat();
  // Used for formatting and for the overlay. Rows are built from `currency` instead, because
  // leaving that undefined is what makes amountsIn read the referrer's own amounts.
  const code = currency ?? event.currency?.currency ?? "";
  const rows = useMemo(() => referrers.map((referrer) => rowOf(referrer, currency)), [referrers, currency]);
  const customer = useBrandCustomerOverlay({
    brandId: event.owner?.id ?? "",
    hasBrandCrmAccess: !!event.self?.hasBrandCrmAccess,
    primaryEventId: event.id,
    currency: code,
  });

  // Builds one amount column. The row keeps the number in major units under `key`, and render
  // alone turns it into minor units and text.
  const money = (key: "revenueGenerated" | "originalPrice" | "refundDue", title: string): DataTableColumn<Row> => ({
    key,
    title,
    align: "right",
    sortable: true,
    width: "minmax(130px, 1.3fr)",
    render: (row) => format.money(decimalToMinor(row[key], code), code),
  });
  const columns: DataTableColumn<Row>[] = [
    {
      key: "fullName",
      title: t("customer"),
      width: "minmax(220px, 2.5fr)",
      sortable: true,
      copyValueNormalizer: ({ fullName, email }) => `${fullName} ${email}`,
      render: ({ fullName, email }) => <PersonCell variant="condensed" name={fullName} email={email} />,
    },
    {
      key: "salesReferred",
      title: t("ticketsReferred"),
      align: "right",
      sortable: true,
      isMobileSummary: true,
      renderMobile: ({ salesReferred }) => say("influencers.ticketsReferred", { count: salesReferred }),
    },
    { key: "impressions", title: t("clicksGenerated"), align: "right", sortable: true },
    money("revenueGenerated", t("revenueGenerated")),
    money("originalPrice", t("originalPurchasePrice")),
    money("refundDue", t("refundDue")),
  ];
  const copy = (email: string) => copyAndTell(email, say("influencers.emailCopied"));

  // The empty texts are passed only when there are no rows at all, so a search without hits
  // doesn't claim that there are no influencers. A country without a city isn't shown.
  return (
    <>
      <DataTable
        title={t("title")}
        aria-label={t("title")}
        data={rows}
        columns={columns}
        getRowId={({ id }) => id}
        initialSort={{ key: "salesReferred", direction: "desc" }}
        isSearchable
        searchColumnKeys={["fullName"]}
        isPaginationEnabled
        emptyViewProps={rows.length ? undefined : { emptyDataTitle: t("emptyTitle"), emptyDataText: t("emptyText") }}
        getExpandedContent={({ email, phone, city, country }) => (
          <DefinitionList>
            <DefinitionItem label={t("emailAddress")}>{email}</DefinitionItem>
            {phone && <DefinitionItem label={t("phoneNumber")}>{phone}</DefinitionItem>}
            {city && <DefinitionItem label={t("location")}>{country ? `${city}, ${country}` : city}</DefinitionItem>}
          </DefinitionList>
        )}
        rowMenu={(row) => [
          customer.canOpen && { label: t("viewCustomer"), onClick: () => customer.open(row) },
          row.email && { label: t("copyEmail"), onClick: () => void copy(row.email) },
        ]}
      />
      {customer.overlay}
    </>
  );
}
