/*
 * Builds the columns of the customer table and puts a customer's marketing consent into words. The
 * column builder closes over one currency, translator and format, so the cells and the copied
 * values agree; a change of currency needs a new set of columns. Two small factories make the
 * money and count columns, and the customer and marketing columns are written out in full. The
 * sign-up history uses the same consent wording.
 */
import type { TFunction } from "i18next";
import type { Format } from "@/kernel/format/useFormat";
import { copyAndTell } from "@/kit/actions/copy-text";
import type { DataTableColumn } from "@/kit/table/column";
import { PersonCell } from "@/kit/table/PersonCell";
import { capitalised } from "@/kit/values/capitalised";
import { amountInCurrency, type BrandCustomer } from "./brand-customer";
import { MultiCurrencyAmount } from "./MultiCurrencyAmount";

type Column = DataTableColumn<BrandCustomer>;

/**
 * The ** variant reaches the elements nested in the header cell, so the title inside wraps and
 * aligns right too.
 */
const WRAPPED = "tw:**:text-right tw:**:whitespace-normal";

/**
 * Opt-ins are text. Case is ignored, so "Yes" and "TRUE" count; anything else, "" included, means
 * no.
 */
const isYes = (optIn: string) => ["yes", "true", "1"].includes(optIn.toLowerCase());

/** What the customer agrees to by now: "Email and texts". */
export function marketingOf(customer: BrandCustomer, t: TFunction<"customers">, format: Format): string {
  const { brandOptIn, brandSmsOptIn } = customer;
  // Each entry is a phrase or false, and the flatMap below drops the false ones. With neither way
  // left the joined text is empty, and marketingNone takes its place.
  const ways = [isYes(brandOptIn) && t("table.marketingEmail"), isYes(brandSmsOptIn) && t("table.marketingTexts")];
  return capitalised(format.and(ways.flatMap((way) => way || []).map(format.inSentence))) || t("table.marketingNone");
}

/**
 * The translator must have no key prefix, as the keys used here begin with "table." and "csv.".
 */
interface ColumnOptions {
  currency: string;
  t: TFunction<"customers">;
  format: Format;
  open: (customer: BrandCustomer) => void;
}

export function buildCustomerColumns({ currency, t, format, open }: ColumnOptions): Column[] {
  // The key does double duty: it names the column and, with ByCurrency added, the field to read.
  // "revenue" reads row.revenueByCurrency, so a new key needs a field to match.
  const money = (key: "revenueImpact" | "revenue" | "referredRevenue", title: string): Column => ({
    key,
    title,
    width: "minmax(max-content, 1fr)",
    // Money is as wide as it must be; its title wraps within that.
    className: "tw:min-w-21 tw:pl-2 tw:whitespace-nowrap",
    align: "right",
    sortable: true,
    headerClassName: `${WRAPPED} tw:w-0 tw:min-w-full tw:pl-2`,
    // The cell is given the amounts of all currencies along with the chosen one, while a copied
    // value is just the amount in the chosen one.
    render: (row) => <MultiCurrencyAmount buckets={row[`${key}ByCurrency`]} currency={currency} />,
    copyValueNormalizer: (row) => amountInCurrency(row[`${key}ByCurrency`], currency),
  });
  const count = (
    key: "visits" | "tickets" | "ticketsReferred" | "clicksGenerated",
    title: string,
    unit: string,
  ): Column => ({
    key,
    title,
    width: "minmax(78px, 0.75fr)",
    className: "tw:whitespace-nowrap",
    align: "right",
    sortable: true,
    headerClassName: WRAPPED,
    // The count goes in twice: the raw number picks the plural form, and the one under replace is
    // the text that is printed, such as "1,234 tickets".
    render: (row) => t(`table.${unit}`, { count: row[key], replace: { count: format.number(row[key]) } }),
  });
  const marketing = (row: BrandCustomer) => marketingOf(row, t, format);
  const copyEmail = ({ email }: BrandCustomer) => void copyAndTell(email, t("table.emailCopied"));

  return [
    {
      key: "customer",
      title: t("table.columnCustomer"),
      width: "minmax(200px, 2.5fr)",
      className: "tw:[td&>*>*]:w-full",
      sortable: true,
      // The entry for copying the address is left out of the menu when the customer has no email.
      render: (row) => (
        <PersonCell
          variant="condensed"
          name={row.name}
          email={row.email}
          imageUrl={row.profileImageUrl}
          fbUserId={row.fbUserId}
          note={row.isSubscriberOnly && t("table.subscriberOnly")}
          menuItems={[
            { key: "view", label: t("table.viewCustomer"), onClick: () => open(row) },
            ...(row.email ? [{ key: "copy", label: t("table.copyEmail"), onClick: () => copyEmail(row) }] : []),
          ]}
        />
      ),
      copyHeader: [t("csv.firstName"), t("csv.lastName"), t("csv.emailAddress"), t("common:currency")],
      // This one column is copied as four, in the order of copyHeader. The currency goes along
      // because the copied amounts are bare values in it.
      copyValueNormalizer: (row) => [row.firstName, row.lastName, row.email, currency],
    },
    { ...money("revenueImpact", t("table.columnRevenueImpact")), isMobileSummary: true },
    count("visits", t("table.columnVisits"), "visits"),
    count("tickets", t("table.columnTickets"), "tickets"),
    money("revenue", t("table.columnRevenue")),
    count("ticketsReferred", t("table.columnTicketsReferred"), "tickets"),
    count("clicksGenerated", t("table.columnClicksGenerated"), "clicks"),
    money("referredRevenue", t("table.columnReferredRevenue")),
    {
      key: "marketing",
      title: t("table.columnMarketing"),
      width: "minmax(104px, 1fr)",
      render: marketing,
      copyValueNormalizer: marketing,
    },
  ];
}
