/*
 * Turns the loaded hire data into the view of one list: a summary, tabs for items, suppliers and
 * shopping days, and the drawer and dialogs that act on a single line. Lines are narrowed to the
 * list on each render, so new query data flows through to the panes without a copy in state. Row
 * menus and the drawer open nothing themselves; they set the state in `HireListPanel`, which
 * renders the matching dialog, and closing it clears that state. Changes leave through `mutations`
 * or `goods`, while editing is handed up through `onEdit`.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { Link } from "react-router";
import { useOpenRecord } from "@/kernel/lists/useOpenRecord";
import { useOpenRow } from "@/kernel/lists/useStaying";
import { Button } from "@/kit/actions/Button";
import { CountBadge } from "@/kit/badges/CountBadge";
import { buildPrintableSheet } from "@/kit/print/printable-sheet";
import { PrintDialog } from "@/kit/print/PrintDialog";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { useAddressTab } from "@/kit/tabs/useAddressTab";
import { hireListsWalkthrough } from "@/kit/walkthrough/definitions/artists";
import { useEquipmentLabels } from "@/site/useEquipmentLabels";
import { sectionAddress } from "@/workspace/sections";
import { useWorkspace } from "@/workspace/useWorkspace";
import { useHireListsFormat } from "../useHireListsFormat";
import { ChooseLineDialog } from "./ChooseLineDialog";
import { GoodsCountModal, type GoodsCounting } from "./GoodsCountModal";
import {
  hasNoPrice,
  hireGoodsQuery,
  needsReview,
  shoppingDaysOf,
  type HireLine,
  type HireListKey,
  type HireLists,
  type ShoppingDay,
} from "./hire";
import { HireLineDrawer } from "./HireLineDrawer";
import { HireLinesPane } from "./HireLinesPane";
import { HireSuppliersPane } from "./HireSuppliersPane";
import { ShoppingListByDay } from "./ShoppingListByDay";
import type { useHireActs } from "./useHireActs";
import { useHireGoodsActions } from "./useHireGoodsActions";
import type { HireListsActions } from "./useHireListsActions";
import { useShoppingPlaces } from "./useShoppingPlaces";

interface HireListPanelProps {
  list: HireListKey;
  /**
   * Holds the lines of every list, so whatever is shown for one list has to be filtered by `list`
   * first.
   */
  lists: HireLists;
  choices: ReturnType<typeof useHireActs>;
  mutations: HireListsActions;
  onEdit: (line: HireLine) => void;
}

/** One of the three lists: its items, its suppliers, and for what is bought also day by day. */
export function HireListPanel({ list, lists, choices, mutations, onEdit }: HireListPanelProps) {
  const { t } = useHireListsFormat();
  const equipment = useEquipmentLabels();
  const { eventId, canManage } = useWorkspace();
  const goods = useHireGoodsActions(eventId);
  const opened = useOpenRecord("line");
  // Keeps the line as it was when the count was started, together with its direction: "arrived" or
  // "returned".
  const [counting, setCounting] = useState<GoodsCounting>();
  const [merging, setMerging] = useState<HireLine>();
  // Only the day's key is kept, not its lines, so the printout is rebuilt from current data. If
  // the day drops out of `days`, `printed` becomes undefined and the printout disappears.
  const [printedDay, setPrintedDay] = useState<string>();

  // Bought goods get the pane by day, but no menu entries for counting in or out, as those belong
  // to hired goods.
  const isBought = list === "hospitality";
  // Removed lines stay in here because the items pane shows them with a menu to restore them. The
  // counts, costs and printouts below use `lines`, which leaves them out.
  const all = lists.lines.filter((line) => line.list === list);
  const lines = all.filter(({ removed }) => !removed);
  // A cancelled line remains in the list but must not reach the shopping list, so it is dropped
  // before the days are built.
  const days = shoppingDaysOf(lines.filter(({ status }) => status !== "cancelled"));
  const printed = days.find(({ day }) => day === printedDay);
  const { data: answers } = useQuery(hireGoodsQuery(eventId));
  // Counts the replies whose line is in this list and not removed: of five replies, two for such
  // lines give a badge of 2. It is undefined until the query has data, and `!!waiting` hides the
  // badge both then and at zero.
  const waiting = answers?.replies.filter((reply) => lines.some(({ id }) => id === reply.line.id)).length;
  const panes = [
    { value: "items", label: t("filters.panes.items") },
    {
      value: "suppliers",
      label: (
        <>
          {t("filters.panes.suppliers")} {!!waiting && <CountBadge count={waiting} tone="danger" size="sm" />}
        </>
      ),
    },
    ...(isBought ? [{ value: "days", label: t("filters.panes.days") }] : []),
  ];
  // The key "pane" has to differ from the "view" that `HireSection` uses for the list, as both tab
  // choices exist side by side.
  const [pane, setPane] = useAddressTab(panes, undefined, "pane");

  // Searches the lines of all lists, removed ones too, so the opened line need not belong to the
  // list on show.
  const open = useOpenRow(lists.lines, opened.id);
  // The lines that this one can be merged into: same list, not removed, not itself. It compares
  // with `line.list` rather than the shown `list`, since the open line may come from another one.
  const othersOf = (line: HireLine) =>
    lists.lines.filter((each) => each.list === line.list && each.id !== line.id && !each.removed);

  // A removed line can only be restored. For the others, an entry whose condition fails leaves
  // `false` in the array instead of an action.
  const menuOf = (line: HireLine) =>
    line.removed
      ? [{ label: t("line.restore"), onClick: () => mutations.restoreLine.start(line) }]
      : [
          { label: t("need.edit"), onClick: () => onEdit(line) },
          !isBought && {
            label: equipment.t("goods.countIn"),
            onClick: () => setCounting({ line, direction: "arrived" }),
          },
          !isBought &&
            (line.stillOut ?? 0) > 0 && {
              label: equipment.t("goods.countOut"),
              // Offered only while something is out: a `stillOut` of 3 shows this entry, 0 or a
              // missing value does not.
              onClick: () => setCounting({ line, direction: "returned" }),
            },
          othersOf(line).length > 0 && { label: t("line.merge"), onClick: () => setMerging(line) },
          {
            label: t("confirm.remove"),
            variant: "danger" as const,
            // The `dialog` that belongs to this action is rendered at the end of the panel and has
            // to stay there for the action to show it.
            onClick: () => mutations.removeLine.start(line),
          },
        ];

  // The tabs appear as soon as there is any line, even a removed one, or any supplier. With
  // suppliers but no lines, the items pane shows the empty state on its own. The drawer is keyed
  // by line id, so opening another line starts it with fresh state.
  return (
    <>
      <HireListSummary {...{ list, lines }} />
      {all.length > 0 || lists.suppliers.length > 0 ? (
        <>
          <TabsGroup
            aria-label={t("filters.panes.label")}
            tabs={panes}
            selectedValue={pane}
            onChange={setPane}
            data-walkthrough={hireListsWalkthrough.anchors.suppliers}
          />
          {pane === "items" &&
            (all.length ? (
              <HireLinesPane lines={all} menuOf={canManage ? menuOf : undefined} onOpen={({ id }) => opened.open(id)} />
            ) : (
              <EmptyList />
            ))}
          {pane === "suppliers" && (
            <HireSuppliersPane {...{ list, lines, mutations, goods }} suppliers={lists.suppliers} />
          )}
          {pane === "days" && <ShoppingListByDay days={days} stages={choices.stages} onPrintDay={setPrintedDay} />}
        </>
      ) : (
        <EmptyList />
      )}
      {open && (
        <HireLineDrawer
          key={open.id}
          {...{ choices, mutations, goods }}
          line={open}
          others={othersOf(open)}
          onCount={(direction) => setCounting({ line: open, direction })}
          onEdit={() => onEdit(open)}
          onClose={opened.close}
        />
      )}
      {counting && (
        <GoodsCountModal
          {...{ eventId, counting }}
          onSave={(input) => goods.count({ lineId: counting.line.id, input })}
          onClose={() => setCounting(undefined)}
        />
      )}
      {merging && (
        <ChooseLineDialog
          title={t("line.mergeTitle", { name: merging.name })}
          body={t("line.mergeBody")}
          lines={othersOf(merging)}
          submitLabel={t("line.mergeConfirm")}
          onChoose={(into) => mutations.mergeLine({ line: merging, into })}
          onClose={() => setMerging(undefined)}
        />
      )}
      {printed && (
        <DayPrintout day={printed} lines={lines} stages={choices.stages} onClose={() => setPrintedDay(undefined)} />
      )}
      {mutations.removeLine.dialog}
    </>
  );
}

function EmptyList() {
  const { t } = useHireListsFormat();
  return <EmptyState iconName="orders" title={t("empty.title")} description={t("empty.body")} />;
}

/** How long the list is, what it costs, and what somebody has to look at. */
function HireListSummary({ list, lines }: { list: string; lines: readonly HireLine[] }) {
  const { t, moneyList } = useHireListsFormat();
  const { eventId, permissions } = useWorkspace();
  const toReview = lines.filter(needsReview).length;
  // One sum for each currency, as amounts in different currencies cannot be added up.
  const totals = new Map<string, number>();
  // Lines costing 12000 and 3000 cents in EUR and 5000 in USD give EUR 15000 and USD 5000. A
  // missing or zero cost is skipped, so a currency without any priced line gets no entry.
  for (const { costCents, currency } of lines)
    if (costCents) totals.set(currency, (totals.get(currency) ?? 0) + costCents);
  // Has to come after the hooks above, which React needs to run in the same order on each render.
  if (!lines.length) return null;
  // Puts a link behind the words that leads to this same list, with `show` naming which lines to
  // look at.
  const noted = (words: string, show: string) => (
    <>
      {words}
      <Button as={Link} size="xs" variant="tertiary" to={sectionAddress(eventId, "hire_list", { view: list, show })}>
        {t("callouts.show")}
      </Button>
    </>
  );
  // Both the total and the hint about missing prices depend on `canViewFinance`. Parts that do not
  // apply are `false` and are filtered out before joining, so no stray separator is left.
  return (
    <>
      <p className="tw:text-ink-soft">
        {[
          t("summary.lines", { lines: lines.length }),
          toReview > 0 && t("summary.toReview", { lines: toReview }),
          permissions.canViewFinance &&
            t("summary.cost", { amount: moneyList([...totals].map(([currency, cents]) => ({ currency, cents }))) }),
        ]
          .filter(Boolean)
          .join(" · ")}
      </p>
      {toReview > 0 && <Callout iconName="warning">{noted(t("callouts.riderChanged"), "toReview")}</Callout>}
      {permissions.canViewFinance && lines.some(hasNoPrice) && (
        <Callout>{noted(t("callouts.priceMissing"), "noPrice")}</Callout>
      )}
    </>
  );
}

interface DayPrintoutProps {
  day: ShoppingDay;
  /**
   * Needed for the status, which is looked up here by line id.
   */
  lines: readonly HireLine[];
  stages: ReturnType<typeof useHireActs>["stages"];
  onClose: () => void;
}

/** Whoever goes shopping with it reads what a colleague has bought or ordered already. */
function DayPrintout({ day, lines, stages, onClose }: DayPrintoutProps) {
  const { t, listLabel, longDay, statusLabel } = useHireListsFormat();
  const placesOf = useShoppingPlaces(stages);
  const title = t("print.supplierTitle", { list: listLabel("hospitality"), name: longDay(day.day) });
  // The quantity and name come from the day's own entry; only the status comes from the hire line.
  const rows = day.lines.map((line) => {
    // An entry without a matching line falls back to "needed", which prints no status.
    const { status = "needed" } = lines.find(({ id }) => id === line.lineId) ?? {};
    // A line still needed prints just its places; any other status is added behind them, as in
    // "places · status".
    const detail = [placesOf(line), status !== "needed" && statusLabel(status, "hospitality")];
    return { quantity: line.quantity, name: line.name, detail: detail.filter(Boolean).join(" · ") };
  });
  const sheet = buildPrintableSheet({
    title,
    quantityLabel: t("print.quantity"),
    itemLabel: t("print.item"),
    detailLabel: t("print.detail"),
    emptyLabel: t("print.empty"),
    groups: [{ heading: longDay(day.day), rows }],
  });
  return <PrintDialog title={title} page={sheet} onClose={onClose} />;
}
