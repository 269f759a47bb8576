/*
 * Shows one line of a list in a drawer, with its status, needs, supplier, price, goods and
 * history. What the line itself holds is shown straight away, while counts and history come from a
 * query of their own and wait inside LoadState. Changes go out through the mutations and callbacks
 * passed in; the drawer keeps no copy of the line. Closing goes through the guard, which HireNeeds
 * tells of unsaved input.
 */
import { useQuery } from "@tanstack/react-query";
import { Button } from "@/kit/actions/Button";
import { Drawer } from "@/kit/dialogs/Drawer";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { Timeline, TimelineItem } from "@/kit/display/Timeline";
import { CollapsibleSection } from "@/kit/layout/CollapsibleSection";
import { Part } from "@/kit/layout/Part";
import { Select } from "@/kit/select/Select";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { RecordPeople } from "@/workspace/RecordPeople";
import { useGuardedClose } from "@/workspace/useGuardedClose";
import { useWorkspace } from "@/workspace/useWorkspace";
import { useHireListsFormat } from "../useHireListsFormat";
import type { GoodsCounting } from "./GoodsCountModal";
import { hasTooFew, hasTooMany, HIRE_STATUSES, hireLineRecordQuery, SHOPPING_STATUSES, type HireLine } from "./hire";
import { HireGoods } from "./HireGoods";
import { HireNeeds } from "./HireNeeds";
import type { useHireActs } from "./useHireActs";
import type { useHireGoodsActions } from "./useHireGoodsActions";
import type { HireListsActions } from "./useHireListsActions";

interface HireLineDrawerProps {
  line: HireLine;
  /**
   * Handed on to HireNeeds, as are the choices.
   */
  others: readonly HireLine[];
  choices: ReturnType<typeof useHireActs>;
  mutations: HireListsActions;
  goods: ReturnType<typeof useHireGoodsActions>;
  /**
   * Called from HireGoods with a direction only, so the caller has to join it with this line.
   */
  onCount: (direction: GoodsCounting["direction"]) => void;
  onEdit: () => void;
  onClose: () => void;
}

/** One item of a list: how many and why, who supplies it, and what has come of it. */
export function HireLineDrawer(props: HireLineDrawerProps) {
  const { line, others, choices, mutations, goods, onCount, onEdit, onClose } = props;
  const { t, money, period, statusLabel, historyLabel, actorLabel, when } = useHireListsFormat();
  const { eventId, canManage, permissions } = useWorkspace();
  // The drawer must close through guard.close and not onClose, or the question about unsaved input
  // would be skipped; guard.question has to be rendered for it to appear.
  const guard = useGuardedClose(onClose);
  // Keyed by event and line through the shared query, which the count dialog also reads to find a
  // recorded count.
  const record = useQuery(hireLineRecordQuery(eventId, line.id));
  const { list, status, quantity, expected, removed, unitCents, costCents, currency } = line;
  // The hospitality list is bought, not hired: it has its own statuses and heading, and no goods
  // to count in or out.
  const isBought = list === "hospitality";
  // A removed line can still be restored by those who may manage, but nothing else in it can be
  // changed until then.
  const mayEdit = canManage && !removed;
  // The list goes into the label too, because the same status can be worded differently for each
  // list.
  const statuses = (isBought ? SHOPPING_STATUSES : HIRE_STATUSES).map((value) => ({
    value,
    label: statusLabel(value, list),
  }));
  // The footer offers restoring or editing, never both. The status select is also disabled while a
  // change is pending, so that a second one is not sent on top, and a status outside the list's
  // own set leaves it empty. The price needs the finance permission; a missing unit price gets its
  // own text, while a missing total beside a known price is shown as 0. History entries are keyed
  // by their place in the list.
  return (
    <Drawer
      open
      isBodyTabStop
      title={line.name}
      panelClassName="tw:w-[560px]"
      className="tw:flex tw:flex-col tw:gap-6"
      onClose={guard.close}
      footer={
        canManage &&
        (removed ? (
          <Button data-confirms onClick={() => mutations.restoreLine.start(line)}>
            {t("line.restore")}
          </Button>
        ) : (
          <Button variant="tertiary" onClick={onEdit}>
            {t("need.edit")}
          </Button>
        ))
      }
    >
      <div className="tw:flex tw:flex-col tw:gap-3">
        <div className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-3">
          <strong className="tw:text-xl">{t(isBought ? "line.toBuy" : "line.toHire", { count: quantity })}</strong>
          <Select
            size="sm"
            className="tw:w-48"
            ariaLabel={t("fields.status")}
            disabled={!mayEdit || mutations.setStatus.isPending}
            options={statuses}
            value={statuses.find(({ value }) => value === status) ?? null}
            onChange={(option) => option && mutations.setStatus.start({ line, status: option.value })}
          />
        </div>
        <HireBasis line={line} />
        {hasTooFew(line) && <Callout iconName="warning">{t("line.short", { expected, quantity })}</Callout>}
        {hasTooMany(line) && <Callout iconName="warning">{t("line.tooMany", { expected, quantity })}</Callout>}
      </div>
      <HireNeeds {...{ eventId, line, others, choices, mayEdit, mutations }} onUnsaved={guard.onUnsaved} />
      <DefinitionList>
        <DefinitionItem label={t("drawer.supplier")}>{line.supplier?.name ?? t("fields.noSupplier")}</DefinitionItem>
        <DefinitionItem label={t("drawer.period")}>{period(line.period)}</DefinitionItem>
        {permissions.canViewFinance && (
          <DefinitionItem label={t("fields.price")}>
            {unitCents === null
              ? t("line.noPrice")
              : t("line.price", { price: money(unitCents, currency), total: money(costCents ?? 0, currency) })}
          </DefinitionItem>
        )}
        {line.notes && <DefinitionItem label={t("drawer.notes")}>{line.notes}</DefinitionItem>}
      </DefinitionList>
      <LoadState of={record}>
        {({ counts, history }) => (
          <>
            {!isBought && <HireGoods {...{ line, counts, mayEdit, onCount }} actions={goods} />}
            {history.length > 0 && (
              <Part title={t("drawer.history")}>
                <Timeline>
                  {history.map((entry, place) => (
                    <TimelineItem
                      key={place}
                      spacing="compact"
                      title={historyLabel(entry)}
                      meta={actorLabel(entry)}
                      timestamp={when(entry.at)}
                    />
                  ))}
                </Timeline>
              </Part>
            )}
          </>
        )}
      </LoadState>
      <RecordPeople hasOwnHistory kind="hire_line" id={line.id} label={line.name} version={line.version} />
      {guard.question}
    </Drawer>
  );
}

/** How many are needed on each day, and which day decides. */
function HireBasis({ line: { basis, list } }: { line: HireLine }) {
  const { t, day } = useHireListsFormat();
  // Needed before the maximum below: Math.max of nothing is -Infinity, and no day would be found
  // for it.
  if (!basis.length) return null;
  const most = Math.max(...basis.map(({ quantity }) => quantity));
  // The first day that reaches the maximum is named: with 4, 7 and 7 it is the second day. The
  // assertion holds because the maximum comes from the same list.
  const busiest = basis.find(({ quantity }) => quantity === most)!;
  // Hospitality gets a general sentence about each day, so the busiest day is named for the other
  // lists only.
  return (
    <CollapsibleSection title={t("basis.title")} defaultOpen={false}>
      <ul>
        {basis.map((each) => (
          <li key={each.day}>{t("basis.perDay", { day: day(each.day), quantity: each.quantity })}</li>
        ))}
      </ul>
      <p className="tw:mt-2 tw:text-ink-soft">
        {list === "hospitality" ? t("basis.eachDay") : t("basis.busiestDay", { day: day(busiest.day) })}
      </p>
    </CollapsibleSection>
  );
}
