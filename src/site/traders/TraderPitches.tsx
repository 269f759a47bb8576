/*
 * Shows the traders in a table with their pitch, power, water and payment, narrowed by the search
 * box above it. The search text comes from useListAddress, not from state here: a render builds a
 * matcher from it, filters the given traders and passes the rest to the table, which starts out
 * sorted by pitch code. A click on a row goes to onOpen.
 */
import { useListAddress } from "@/kernel/lists/useListAddress";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { NotedCell } from "@/kit/table/NotedCell";
import { searchFor } from "@/kit/values/typed-search";
import { searchedTexts } from "../traders";
import { useTraderLabels } from "../useTraderLabels";
import { PaymentBadge } from "./PaymentBadge";
import type { TraderListProps } from "./TraderApplications";

/** Where everybody who trades stands, and what they need there. */
export function TraderPitches({ traders, onOpen }: TraderListProps) {
  const { vendorsT: t, kindLabel } = useTraderLabels();
  const { filterBar } = useListAddress({}).controls;
  const isFound = searchFor(filterBar.search.value);
  // The matcher takes a trader's searchable texts as separate arguments. Which texts count is
  // settled by searchedTexts, not by the columns shown here.
  const shown = traders.filter((trader) => isFound(...searchedTexts(trader)));

  return (
    <>
      <FilterBar search={{ ...filterBar.search, placeholder: t("filters.search") }} />
      <DataTable
        aria-label={t("views.pitches")}
        data={shown}
        getRowId={({ id }) => id}
        initialSort={{ key: "pitchCode", direction: "asc" }}
        emptyViewProps={{ emptyDataTitle: t("filters.noMatches") }}
        onRowClick={onOpen}
        columns={[
          {
            key: "businessName",
            title: t("columns.trader"),
            sortable: true,
            width: "minmax(240px, 4fr)",
            render: ({ businessName, kind, pitchFee, pitchNeeds }) => (
              <NotedCell notes={[kindLabel(kind), pitchFee?.name, pitchNeeds]}>
                <span className="tw:font-medium tw:text-ink">{businessName}</span>
              </NotedCell>
            ),
          },
          {
            key: "pitchCode",
            title: t("columns.pitch"),
            sortable: true,
            isMobileSummary: true,
            render: ({ pitchCode }) => pitchCode ?? t("pitches.none"),
          },
          {
            key: "powerAmps",
            title: t("columns.power"),
            sortable: true,
            // Sorting needs a number, so a trader without power ranks as 0, below anyone who asked
            // for amps.
            value: ({ powerAmps }) => powerAmps ?? 0,
            // Null alone means that no power is needed. A stored 0 would be worded as an amount,
            // although both sort alike.
            render: ({ powerAmps }) =>
              powerAmps === null ? t("pitches.noPower") : t("pitches.amps", { count: powerAmps }),
          },
          {
            key: "needsWater",
            title: t("columns.water"),
            render: ({ needsWater }) => (needsWater ? t("pitches.water") : "—"),
          },
          {
            key: "payment",
            title: t("columns.payment"),
            render: ({ payment }) => <PaymentBadge payment={payment} />,
          },
        ]}
      />
    </>
  );
}
