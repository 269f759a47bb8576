/*
 * Sums up an event's tickets, tables and add-ons in two cards and lists them in up to three
 * tables. `Listing` draws all the tables and knows nothing of the kinds: each call brings its rows
 * and a function that renders a row's status. Totals are taken from the lists as given, while the
 * ticket rows get their names from `withTime` first.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { useFormat } from "@/kernel/format/useFormat";
import { Icon, type IconName } from "@/kit/icons/Icon";
import { StatCard } from "@/kit/display/StatCard";
import type { AddOn } from "@/tickets/add-on";
import { SaleStatus } from "@/tickets/SaleStatus";
import { ticketLabel } from "@/tickets/slot-groups";
import { isTimeSlot, type TableType, type TicketKind, type TicketType } from "@/tickets/ticket-type";
import { useTypeTerms, type TypeTerms } from "@/tickets/useTypeTerms";

interface PublishInventorySummaryProps {
  event: Event;
  ticketTypes?: readonly TicketType[];
  tableTypes?: readonly TableType[];
  addOns?: readonly AddOn[];
}

/** All slots of a group may bear one name. */
const withTime = (type: TicketType) => (isTimeSlot(type) ? { ...type, name: ticketLabel(type) } : type);

/** What goes on sale with the event. */
export function PublishInventorySummary({ event, ...lists }: PublishInventorySummaryProps) {
  const { t } = useTranslation("events", { keyPrefix: "publish" });
  const format = useFormat();
  // Nothing is shown only if no list was given at all. An empty list is different: it still brings
  // the cards, with zeros.
  if (!lists.ticketTypes && !lists.tableTypes && !lists.addOns) return null;

  const { ticketTypes = [], tableTypes = [], addOns = [] } = lists;
  // A type without a number adds nothing, so stocks of 40 and null make 40. Add-ons aren't part of
  // the sum; their card counts them instead.
  const sum = (field: "stock" | "maxInventory") =>
    [...ticketTypes, ...tableTypes].reduce((total, type) => total + (type[field] ?? 0), 0);
  const left = format.number(sum("stock"));
  // What sells from stock has no maximum.
  const most = sum("maxInventory");
  // Hides the imported `ticketLabel` function within this component, which is why `withTime` uses
  // that one from outside.
  const ticketLabel = t("ticketTypeCount", { count: ticketTypes.length });
  const tableLabel = t("tableTypeCount", { count: tableTypes.length });
  // Tables are named only if there are some, and tickets are left out if there are tables alone.
  // With neither, the ticket label stands with its count of 0.
  const counted = !tableTypes.length
    ? ticketLabel
    : ticketTypes.length
      ? t("ticketAndTableTypeCount", { ticketLabel, tableLabel })
      : tableLabel;

  // The status gets the whole list, because a type may go on sale after the one before it. A time
  // slot's row is a copy made by `withTime`, so it isn't the same object as its entry in `types`.
  const statusAmong = (types: readonly TicketType[]) => (type: TicketType) => (
    <SaleStatus of={type} event={event} types={types} />
  );
  const addOnStatus = ({ active }: AddOn) =>
    active ? (
      t("addOnAvailable")
    ) : (
      <>
        {t("addOnNotAvailablePrefix")} <strong>{t("not")}</strong> {t("addOnNotAvailableSuffix")}
      </>
    );
  // May be undefined, and goes to `format.money` as it is.
  const currency = event.currency?.currency;

  return (
    <section className="tw:flex tw:flex-col tw:gap-4">
      <div className="tw:grid tw:grid-cols-2 tw:gap-2">
        <StatCard title={t("totalStock")} value={most ? `${left}/${format.number(most)}` : left} footer={counted} />
        <StatCard title={t("totalAddOns")} value={addOns.length} footer={t("addOnCount", { count: addOns.length })} />
      </div>
      <Listing
        icon="ticket"
        title={t("ticketTypes")}
        rows={ticketTypes.map(withTime)}
        currency={currency}
        status={statusAmong(ticketTypes)}
      />
      <Listing
        icon="ticket"
        title={t("tableTypes")}
        rows={tableTypes}
        kind="table"
        currency={currency}
        status={statusAmong(tableTypes)}
      />
      <Listing icon="plus" title={t("addOns")} rows={addOns} currency={currency} status={addOnStatus} />
    </section>
  );
}

/**
 * What a row needs in order to be listed, whichever kind it is. `price` is shown under a heading
 * that says fees are included, and nothing is added to it here.
 */
type Listed = TypeTerms & { name: string; price?: number; stock?: number | null };

interface ListingProps<Row extends Listed> {
  icon: IconName;
  title: string;
  rows: readonly Row[];
  kind?: TicketKind;
  currency: string | undefined;
  /**
   * Sharing `Row` with `rows` keeps a status function for add-ons from being paired with a list of
   * tickets.
   */
  status: (row: Row) => ReactNode;
}

function Listing<Row extends Listed>({ icon, title, rows, kind, currency, status }: ListingProps<Row>) {
  const { t } = useTranslation("events");
  const format = useFormat();
  const termsOf = useTypeTerms();
  // An empty list leaves out its heading too. The check comes after the hooks, so that their order
  // holds when a list fills up.
  if (!rows.length) return null;
  // Rows are keyed by their place, as `Listed` has no id and names may repeat. A stock of 0 reads
  // as 0, and only a stock that isn't a number reads as unlimited. Long lists scroll inside their
  // own frame, below a head that stays put.
  return (
    <div>
      <h4 className="tw:mb-1.5 tw:flex tw:items-center tw:gap-2 tw:font-semibold">
        <Icon name={icon} className="tw:text-ink-faint" />
        {title}
      </h4>
      <div className="tw:max-h-72 tw:overflow-auto tw:rounded-control tw:border tw:border-line">
        <table
          aria-label={title}
          className="tw:w-full tw:text-left tw:text-sm tw:[&_:is(td,th)]:px-2.5 tw:[&_:is(td,th)]:py-1.5"
        >
          <thead className="tw:sticky tw:top-0 tw:bg-canvas tw:text-xs tw:text-ink-soft tw:[&_th]:font-medium">
            <tr>
              <th className="tw:w-2/5">{t("common:name")}</th>
              <th className="tw:w-1/4 tw:text-right">{t("publish.priceWithFees")}</th>
              <th className="tw:w-1/6 tw:text-right">{t("publish.stock")}</th>
              <th className="tw:text-right">{t("common:status")}</th>
            </tr>
          </thead>
          <tbody>
            {rows.map((row, place) => (
              <tr key={place} className="tw:border-t tw:border-line">
                <td className="tw:font-medium">
                  {row.name}
                  <p className="tw:text-xs tw:font-normal tw:text-ink-soft">{termsOf(row, kind).join(" · ")}</p>
                </td>
                <td className="tw:text-right tw:tabular-nums">{format.money(row.price, currency)}</td>
                <td className="tw:text-right tw:tabular-nums">
                  {typeof row.stock === "number" ? format.number(row.stock) : t("publish.unlimited")}
                </td>
                <td className="tw:text-right">{status(row)}</td>
              </tr>
            ))}
          </tbody>
        </table>
      </div>
    </div>
  );
}
