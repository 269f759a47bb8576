/*
 * Lists traders in three tabs, for those to review, those trading and all of them, with key
 * figures above. One rule sorts a trader into trading, another into review, and whoever declined
 * or withdrew appears under "all". The search narrows the lists and their tabs, while the figures
 * at the top are counted over all traders given. The chosen tab also decides which columns the
 * table has.
 */
import { useState } from "react";
import { Badge } from "@/kit/badges/Badge";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { StatStrip } from "@/kit/display/StatStrip";
import { usePlannedEvent } from "@/kernel/events/useOpenEvent";
import { useListAddress } from "@/kernel/lists/useListAddress";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { NotedCell } from "@/kit/table/NotedCell";
import { foundTabs } from "@/kit/tabs/found-tabs";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { searchFor } from "@/kit/values/typed-search";
import { tradersWalkthrough } from "@/kit/walkthrough/definitions/site";
import { isTrading, papersToChase, searchedTexts, type Trader } from "../traders";
import { useTraderLabels } from "../useTraderLabels";
import { PaymentBadge } from "./PaymentBadge";

/**
 * Colours for the better fits. A fit without an entry, such as "weak", gets the silver badge.
 */
const FITS: Partial<Record<string, "success" | "pending">> = { strong: "success", possible: "pending" };
/**
 * Best first: the position in this list is the sort value of the fit column.
 */
const FIT_ORDER = ["strong", "possible", "weak"];
/**
 * Defined by exclusion, so a status that is neither trading nor one of the two closed ones counts
 * as waiting for review. The pattern is anchored at both ends and matches whole words.
 */
const isToReview = (trader: Trader) => !isTrading(trader) && !/^(declined|withdrawn)$/.test(trader.status);

export interface TraderListProps {
  traders: Trader[];
  onOpen: (trader: Trader) => void;
}

/** Who wants to trade, the best fits first, and who does. */
export function TraderApplications({ traders, onOpen }: TraderListProps) {
  const { vendorsT: t, kindLabel, format } = useTraderLabels();
  // Settled once, on the first render: the review tab if anyone is waiting, otherwise the trading
  // one. Deciding on the last application therefore doesn't move the default to another tab in the
  // middle of the work.
  const [first] = useState(traders.some(isToReview) ? "toReview" : "trading");
  const { filters, setFilters, filterBar } = useListAddress({ filters: { show: first } }).controls;
  const trading = traders.filter(isTrading);
  const { endDate } = usePlannedEvent();
  // Papers are checked against the end of the planned event, the same measure for the total above
  // and the column below.
  const toChaseOf = ({ paperwork }: Trader) => papersToChase(paperwork, endDate).length;
  // Counts papers, not traders: one trader with two to chase and another with one make 3.
  // Applicants without a place aren't included.
  const toChase = trading.reduce((total, trader) => total + toChaseOf(trader), 0);
  const toReview = traders.filter(isToReview);
  const typed = filterBar.search.value;
  const isFound = searchFor(typed);
  const found = traders.filter((trader) => isFound(...searchedTexts(trader)));
  // The keys double as the values of the tabs, in this order, and as part of their translation
  // keys, so a new list needs a matching filter text.
  const lists: Record<string, Trader[]> = {
    toReview: found.filter(isToReview),
    trading: found.filter(isTrading),
    all: found,
  };
  // The value comes from the list's filter state and may not match a key. All found traders are
  // shown then.
  const shown = lists[filters.show] ?? found;

  const fitColumn: DataTableColumn<Trader> = {
    key: "fit",
    title: t("columns.fit"),
    sortable: true,
    // Gives strong 0, possible 1 and weak 2. A trader without an assessment gets 3, so ascending
    // order puts them after the weak ones.
    value: ({ orin }) => (orin ? FIT_ORDER.indexOf(orin.fit) : FIT_ORDER.length),
    render: ({ orin }) =>
      orin && FIT_ORDER.includes(orin.fit) ? (
        <Badge variant={FITS[orin.fit] ?? "silver"} text={t(`orin.${orin.fit}`)} />
      ) : (
        "—"
      ),
  };
  const tradingColumns: DataTableColumn<Trader>[] = [
    {
      key: "payment",
      title: t("columns.payment"),
      // Under "all" this column also meets applicants who have no place, and for them a payment
      // status would say nothing.
      render: (trader) => (isTrading(trader) ? <PaymentBadge payment={trader.payment} /> : "—"),
    },
    {
      key: "paperwork",
      title: t("columns.paperwork"),
      sortable: true,
      value: toChaseOf,
      render(trader) {
        // The dash keeps applicants apart from traders whose count is 0, who are shown as having
        // their paperwork done.
        if (!isTrading(trader)) return "—";
        const count = toChaseOf(trader);
        return count ? t("row.toChase", { count }) : t("row.paperworkDone");
      },
    },
  ];

  // The fit column is dropped once the list is about those trading, and payment and paperwork are
  // dropped while it is about review. The "all" tab has both sets. Tab counts come from the
  // searched lists, so they agree with the rows shown.
  return (
    <>
      <StatStrip
        items={[
          { key: "toReview", label: t("metrics.toReview"), value: format.number(toReview.length) },
          { key: "trading", label: t("metrics.trading"), value: format.number(trading.length) },
          { key: "toChase", label: t("metrics.toChase"), value: format.number(toChase), highlight: toChase > 0 },
        ]}
      />
      <div data-walkthrough={tradersWalkthrough.anchors.filters} className="tw:flex tw:flex-col tw:gap-4">
        <TabsGroup
          aria-label={t("filters.label")}
          tabs={foundTabs(
            typed,
            Object.keys(lists).map((value) => ({ value, label: t(`filters.${value}`) })),
            ({ value }) => lists[value]!.length,
          )}
          selectedValue={filters.show}
          onChange={(show) => setFilters({ show })}
        />
        <FilterBar search={{ ...filterBar.search, placeholder: t("filters.search") }} />
      </div>
      <DataTable
        aria-label={t("views.applications")}
        data-walkthrough={tradersWalkthrough.anchors.list}
        data={shown}
        getRowId={({ id }) => id}
        initialSort={{ key: "fit", direction: "asc" }}
        emptyViewProps={{ emptyDataTitle: t("filters.noMatches") }}
        onRowClick={onOpen}
        columns={[
          {
            key: "businessName",
            title: t("columns.trader"),
            sortable: true,
            width: "minmax(240px, 4fr)",
            // Just the first of the reasons for the fit is given, to keep the row short. The pitch
            // is mentioned when a code has been assigned.
            render: ({ businessName, kind, offering, pitchCode, orin }) => (
              <NotedCell
                notes={[kindLabel(kind), offering, pitchCode && t("row.pitch", { code: pitchCode }), orin?.reasons[0]]}
              >
                <span className="tw:font-medium tw:text-ink">{businessName}</span>
              </NotedCell>
            ),
          },
          ...(filters.show === "trading" ? [] : [fitColumn]),
          ...(filters.show === "toReview" ? [] : tradingColumns),
          {
            key: "status",
            title: t("columns.status"),
            sortable: true,
            isMobileSummary: true,
            render: ({ status }) => <StatusBadge status={status} texts="eventVendors:status" />,
          },
        ]}
      />
    </>
  );
}
