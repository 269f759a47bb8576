// What the printed report says, apart from how it is drawn.
import type { Format } from "@/kernel/format/useFormat";
import { currencySymbol } from "@/kernel/format/currencies";
import { compareNames } from "@/kit/values/compare-names";
import { currencyFractionDigits } from "@/kit/values/currency-digits";
import type { AddOnBreakdownRow, ReleaseBreakdownRow, SalesRow, SectionRow } from "../../performance-service";
import { addOnsBy, releasesBy, totalOfSales, withGroupName } from "../breakdowns";
import { amountOf, countOf, plus, type Amount } from "../figures";

/**
 * Each name is a key of ReportOptions, a checkbox id and part of a translation key in the dialog,
 * so a rename touches the translations too. The dialog lists them in this order.
 */
export const REPORT_OPTIONS = [
  "chkPaidTickets",
  "chkFreeTickets",
  "chkPaidAddOns",
  "chkFreeAddOns",
  "chkBoxOfficeSales",
  "chkShowRevenue",
  "chkShowPrices",
  "chkShowRefunds",
] as const;

export type ReportOptions = Record<(typeof REPORT_OPTIONS)[number], boolean>;

/**
 * What the options leave out arrives empty: no box office rows, null rebates, or a refund count of
 * 0 with a null amount.
 */
export interface ReportFigures {
  sales: SalesRow[];
  releases: ReleaseBreakdownRow[];
  addOns: AddOnBreakdownRow[];
  boxOffice: SectionRow<"box_office_sales">[];
  rebates: number | null;
  refunds: { count: number; amount: Amount };
}

export interface ReportStatistic {
  label: string;
  value: string;
  note?: string;
}

/** The last row holds the totals. */
export interface ReportTable {
  title: string;
  head: string[];
  rows: string[][];
}

export interface ReportWriter {
  /**
   * Takes the last part of a key; the dialog's print function puts the common prefix before it.
   */
  label: (key: string, values?: Record<string, unknown>) => string;
  format: Format;
  currency: string;
  hideGross: boolean;
}

/**
 * Writes the statistics first, then the tables. Entries that don't apply are false and are
 * filtered out on return. The statistics count all sales, so with paid or free items left out, the
 * totals in the tables can be smaller.
 */
export function composeReport(figures: ReportFigures, options: ReportOptions, writer: ReportWriter) {
  const { label, format, currency, hideGross } = writer;
  const digits = currencyFractionDigits(currency);
  // Writes null as zero, so an amount that must show as missing is tested beforehand, as the
  // refund amount is.
  const money = (amount: Amount) =>
    currencySymbol(currency) +
    format.number(amount ?? 0, { minimumFractionDigits: digits, maximumFractionDigits: digits });
  // The plain count is there for choosing the plural form, the formatted one for showing. Zero has
  // its own text.
  const counted = (count: number, some: string, none: string) =>
    count ? label(some, { count, formattedCount: format.number(count) }) : label(none);

  const tickets = totalOfSales(figures.sales);
  const net = plus(
    tickets.income,
    amountOf(figures.addOns, ({ netRevenue }) => netRevenue),
  );
  const gross = plus(
    tickets.grossIncome,
    amountOf(figures.addOns, ({ grossRevenue }) => grossRevenue),
  );
  // A net revenue of null hides the revenue figures even when the option is on, and gross never
  // shows without net.
  const showsNet = options.chkShowRevenue && net !== null;
  const showsGross = showsNet && !hideGross;
  const cash = amountOf(figures.boxOffice, (seller) => seller.cash);
  const refunded = counted(figures.refunds.count, "ticketsRefundedCancelled", "noTicketsRefundedCancelled");

  const statistics: (ReportStatistic | false)[] = [
    {
      label: label("totalSales"),
      value: counted(tickets.quantity, "ticketSalesCount", "noTickets"),
      note:
        options.chkPaidAddOns || options.chkFreeAddOns
          ? counted(
              countOf(figures.addOns, ({ numSales }) => numSales),
              "addOnsSoldCount",
              "noAddOnsSold",
            )
          : undefined,
    },
    showsNet && {
      label: label("netRevenue"),
      value: money(net),
      note: cash ? label("netRevenueDescription", { amount: money(cash) }) : undefined,
    },
    showsGross && { label: label("grossRevenue"), value: money(gross) },
    showsNet &&
      figures.rebates !== null && {
        label: label("referralRebates"),
        value: money(figures.rebates),
        note: label("separatedFromNetRevenue"),
      },
    options.chkShowRefunds && {
      label: label("refundAmount"),
      value: figures.refunds.amount === null ? "—" : money(figures.refunds.amount),
      note: refunded,
    },
  ];

  // The label is a translation key. Without a kind, a column is money that gets a total; a price
  // is money that gets none.
  type Column<Row> = false | [label: string, of: (row: Row) => Amount, kind?: "count" | "price"];
  function table<Row extends { name: string }>(title: string, first: string, rows: Row[], given: Column<Row>[]) {
    // A column goes when amountOf finds no amount in its rows.
    const columns = given.filter((column) => column !== false).filter(([, of]) => amountOf(rows, of) !== null);
    // A single row and the sum of all rows go through the same code. Prices of 10 and 20 don't add
    // up to anything useful, so their total stays blank.
    const cells = (summed: Row[], isTotal: boolean) =>
      columns.map(([, of, kind]) => {
        const sum = amountOf(summed, of);
        return kind === "count" ? format.number(sum) : kind === "price" && isTotal ? "" : money(sum);
      });
    const body = rows.toSorted((a, b) => compareNames(a.name, b.name)).map((row) => [row.name, ...cells([row], false)]);
    return (
      rows.length > 0 && {
        title: label(title),
        head: [first, ...columns.map(([key]) => key)].map((key) => label(key)),
        rows: [...body, [label("total"), ...cells(rows, true)]],
      }
    );
  }

  // Shared by the ticket and add-on tables. The quantity must stay first, since the drawing
  // centres the column after the name.
  const sold: Column<{ numSales: number; cost: Amount; revenue: Amount; grossRevenue: Amount }>[] = [
    ["qty", ({ numSales }) => numSales, "count"],
    options.chkShowPrices && ["faceValue", ({ cost }) => cost, "price"],
    showsNet && ["net", ({ revenue }) => revenue],
    showsGross && ["gross", ({ grossRevenue }) => grossRevenue],
  ];
  // A price that the server withholds may be either.
  const chosen = <Row extends { cost: Amount }>(rows: Row[], paid: boolean, free: boolean) =>
    rows.filter(({ cost }) => (cost === null ? paid || free : cost > 0 ? paid : free));
  // With paid on and free off, a cost of 25 stays, 0 goes and null stays.
  const releases = chosen(figures.releases, options.chkPaidTickets, options.chkFreeTickets);
  const addOns = chosen(figures.addOns, options.chkPaidAddOns, options.chkFreeAddOns).map(withGroupName);

  const tables: (ReportTable | false)[] = [
    table("salesByTicketType", "ticketType", releasesBy("ticketType", releases), sold),
    table("addOns", "name", addOnsBy("addOn", addOns), sold),
    table("boxOfficeSales", "name", options.chkBoxOfficeSales ? figures.boxOffice : [], [
      ["qty", ({ quantity }) => quantity, "count"],
      showsNet && ["cash", (seller) => seller.cash],
      showsNet && ["card", ({ card }) => card],
      showsNet && ["thirdPartyCardReaders", ({ cardReader }) => cardReader],
      showsNet && ["net", ({ revenue }) => revenue],
    ]),
  ];
  // Filtering also narrows the types, so ReportBody holds no false.
  return { statistics: statistics.filter((one) => one !== false), tables: tables.filter((one) => one !== false) };
}

export type ReportBody = ReturnType<typeof composeReport>;
