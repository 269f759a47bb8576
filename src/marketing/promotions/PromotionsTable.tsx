/*
 * Shows promotions in a searchable table, one row each, with their sales figures. Sales arrive per
 * code, so they are joined to promotions by `codeKey` and summed before the columns see them,
 * which gives status, uses and revenue as plain values on the row. The codes, discount and dates
 * are formatted from the promotion at render time. Opening and deleting are passed up through
 * callbacks, and the table itself saves nothing.
 */
import { useTranslation } from "react-i18next";
import type { PromoCodeSalesRow } from "@/analytics/performance-service";
import { isEventCancelled } from "@/kernel/events/event-time";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { decimalToMinor } from "@/kernel/format/minor-units";
import { useFormat } from "@/kernel/format/useFormat";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { useNow } from "@/kit/status/useNow";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { NotedCell } from "@/kit/table/NotedCell";
import { usePageSearch } from "@/kit/table/usePageSearch";
import { getEventCurrencyCodes } from "@/tickets/event-currencies";
import { useSellableTypes } from "@/tickets/useSellableTypes";
import { CopyPromotionLink } from "./CopyPromotionLink";
import { formatDiscountValue, statusOf } from "./promotion-facts";
import { codeKey, discountToFormRow } from "./promotion-form";
import type { Promotion } from "../promotion-service";

interface PromotionsTableProps {
  promotions: Promotion[];
  /** Missing until they have loaded, and where the platform doesn't tell them. */
  redemptions?: PromoCodeSalesRow[];
  onOpen: (promotion: Promotion) => void;
  onDelete: (promotion: Promotion) => void;
}

export function PromotionsTable({ promotions, redemptions, onOpen, onDelete }: PromotionsTableProps) {
  const { t } = useTranslation("events", { keyPrefix: "promotions" });
  const { t: common } = useTranslation();
  const format = useFormat();
  const event = useOpenEvent();
  // Renewed every 60,000 ms, so a promotion can go from scheduled to live to ended while the page
  // stays open.
  const now = useNow(60_000);
  const { nameOf } = useSellableTypes(event.id);
  const currencies = getEventCurrencyCodes(event);
  // The event's first currency stands for the whole revenue column.
  const currency = currencies[0] ?? "";
  // Both sides of the join use `codeKey`, so a difference in case alone doesn't lose a sale. If
  // two sales rows share a key, the later one wins. Without redemptions the map is simply empty.
  const byCode = new Map(redemptions?.map((sales) => [codeKey(sales.code), sales]));

  const rows = promotions.map((promotion) => {
    // A code without sales adds an empty array, which `flatMap` drops.
    const sales = promotion.codes.flatMap((code) => byCode.get(codeKey(code)) ?? []);
    // Stays undefined while the redemptions are missing, which keeps "not known" apart from "not
    // used". Once they are there, codes used 2 and 3 times give 5, and a promotion without sales
    // gives 0.
    const total = (of: (row: PromoCodeSalesRow) => number) =>
      redemptions && sales.reduce((sum, row) => sum + of(row), 0);
    // Revenue is converted to minor units before it is added up, and an amount that can't be
    // converted counts as 0.
    return {
      promotion,
      name: promotion.name,
      status: statusOf(promotion, event.timezone, now),
      uses: total(({ quantity }) => quantity),
      revenue: total(({ revenue }) => decimalToMinor(revenue, currency) ?? 0),
    };
  });

  // Searches all of a promotion's codes, although the codes column prints only the first.
  const search = usePageSearch(rows, ({ name, promotion }) => [name, ...promotion.codes]);

  function discountOf({ items }: Promotion): string {
    // Cut down to one currency because the cell has room for a single value.
    const [first, ...others] = items.map((item) => discountToFormRow(item, currencies.slice(0, 1)));
    // Called without an argument, this gives the first row's key. Ticket type and limit are left
    // out, so two rows of 10 percent on different tickets count as the same discount, while 10 and
    // 20 percent show as various.
    const key = (row = first) => JSON.stringify([row?.discountType, row?.percentage, row?.amounts]);
    if (others.some((row) => key(row) !== key())) return t("variousDiscounts");
    // The dash covers a promotion without items and a first row that has no amount to print.
    return (first && formatDiscountValue(first, format, t)[0]) ?? "—";
  }

  const columns: DataTableColumn<(typeof rows)[number]>[] = [
    { key: "name", title: t("descriptionTitle"), width: "minmax(150px, 2fr)", sortable: true },
    {
      key: "codes",
      title: t("promoCodesTitle"),
      width: "minmax(150px, 2fr)",
      isMobileSummary: true,
      // The note counts the codes that aren't printed: with four codes it is given the number 3.
      render: ({ promotion: { codes } }) => (
        <NotedCell notes={codes.length > 1 && t("moreCodes", { number: format.number(codes.length - 1) })}>
          <div className="tw:flex tw:items-center tw:gap-1.5">
            <span className="tw:truncate">{codes[0] ?? "—"}</span>
            {codes[0] && <CopyPromotionLink code={codes[0]} />}
          </div>
        </NotedCell>
      ),
    },
    {
      key: "discount",
      title: t("discount"),
      width: "minmax(130px, 2fr)",
      // `items[0]!` holds because the length has just been checked. An empty list takes the other
      // branch, with a count of 0.
      render: ({ promotion, promotion: { items } }) => (
        <NotedCell
          notes={
            items.length === 1
              ? nameOf(items[0]!.ticketTypeID, items[0]!.ticketName)
              : t("typeCount", { count: items.length })
          }
        >
          {discountOf(promotion)}
        </NotedCell>
      ),
    },
    {
      key: "status",
      title: t("status"),
      width: "minmax(210px, 2fr)",
      isMobileSummary: true,
      renderMobile: ({ status }) => <StatusBadge text={t(`statuses.${status}`)} status={status} />,
      sortable: true,
      // A scheduled promotion tells when it begins, any other when it ends. Testing `startDate`
      // covers both dates, as the form refuses a schedule with only one of them.
      render: ({ status, promotion: { startDate, endDate } }) => (
        <NotedCell
          notes={
            startDate &&
            (status === "scheduled"
              ? t("from", { date: format.venueTime(startDate) })
              : t("until", { date: format.venueTime(endDate) }))
          }
        >
          <StatusBadge text={t(`statuses.${status}`)} status={status} />
        </NotedCell>
      ),
    },
    {
      key: "uses",
      title: t("uses"),
      align: "right",
      sortable: true,
      isMobileSummary: true,
      render: ({ uses }) => format.number(uses),
      // On mobile, 0 uses and unknown uses both leave the summary out.
      renderMobile: ({ uses }) => (uses ? t("useCount", { count: uses, formatted: format.number(uses) }) : null),
    },
    {
      key: "revenue",
      title: t("revenue"),
      align: "right",
      sortable: true,
      render: ({ revenue }) => format.money(revenue, currency),
    },
  ];

  return (
    <>
      <FilterBar search={{ value: search.searchValue, onChange: search.setSearchValue, placeholder: t("search") }} />
      <DataTable
        aria-label={t("title")}
        columns={columns}
        data={search.matchingRows}
        getRowId={({ promotion }) => promotion.id}
        emptyViewProps={{
          emptyDataTitle: common("noSearchResults"),
          emptyDataText: common("noSearchResultsSuggestion"),
        }}
        onRowClick={({ promotion }) => onOpen(promotion)}
        rowMenu={({ promotion }) => [
          { label: common("edit"), onClick: () => onOpen(promotion) },
          {
            label: common("delete"),
            variant: "danger",
            disabled: isEventCancelled(event),
            // Deleting is off for a cancelled event. Editing stays open, as the dialog blocks the
            // submit itself.
            onClick: () => onDelete(promotion),
          },
        ]}
      />
    </>
  );
}
