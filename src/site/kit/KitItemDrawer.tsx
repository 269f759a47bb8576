/*
 * Shows one kit item in a side drawer: its condition and figures, the loans still out, the orders
 * that hold it and its past movements. The item and its loans arrive as props, the movements come
 * from a query of their own, and departments and orders are read from workspace collections.
 * Orders are narrowed to those with a line for this item that can still be handed out. The
 * hand-out, take-back and edit buttons change nothing themselves: they call back to the parent,
 * which opens the matching dialog.
 */
import { useQuery } from "@tanstack/react-query";
import { sum } from "@/kit/charts/figures";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Drawer } from "@/kit/dialogs/Drawer";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { Timeline, TimelineItem } from "@/kit/display/Timeline";
import { RowLink } from "@/kit/table/RowLink";
import { Part } from "@/kit/layout/Part";
import { LoadState } from "@/kit/status/LoadState";
import { departments } from "@/people/departments";
import { RecordPeople } from "@/workspace/RecordPeople";
import { sectionAddress } from "@/workspace/sections";
import { useCollection } from "@/workspace/useCollection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { equipmentOrderActions, equipmentOrders } from "../equipment";
import { useEquipmentLabels } from "../useEquipmentLabels";
import { availableOf, kitItems, type KitItem } from "./kit-items";
import { useLostPropertyLabels } from "../lost-property/useLostPropertyLabels";
import { kitHistoryQuery, type KitLoan } from "./kit";

interface KitItemDrawerProps {
  item: KitItem;
  /** Who has it now. */
  loans: KitLoan[];
  /**
   * Without it the footer and the take-back buttons are left out, and the drawer is for reading
   * only.
   */
  mayEdit: boolean;
  onHandOut: () => void;
  /**
   * Gets the loan rather than the item, because several people can hold parts of the same item at
   * once.
   */
  onTakeBack: (loan: KitLoan) => void;
  onEdit: () => void;
  onClose: () => void;
}

/**
 * Figures of one are left unsaid: a loan with 3 still out reads "Name × 3", with 1 just "Name". A
 * movement's title drops its empty parts in the same way, so a quantity of 1 with no holder leaves
 * only the kind. The quantity row is shown only for items without a tag.
 */
export function KitItemDrawer({ item, loans, mayEdit, onHandOut, onTakeBack, onEdit, onClose }: KitItemDrawerProps) {
  const { t, format, dateTimeLabel, conditionLabel, movementLabel } = useLostPropertyLabels();
  // The orders part has texts of its own, so this second t is renamed to keep the two apart.
  const { t: ordersT, days } = useEquipmentLabels();
  const { eventId } = useWorkspace();
  // Only the history part waits for this query; everything above it is drawn from props and
  // collections straight away.
  const history = useQuery(kitHistoryQuery(eventId, item.id));
  // Stays undefined when the item has no department or no row matches its id, and the department
  // row is then left out.
  const department = useCollection(departments).rows.find(({ id }) => id === item.departmentId);
  // Serves both the figure shown and the footer: at 0 the hand-out button is missing, while edit
  // stays.
  const available = availableOf(item);
  /** Approved orders keep their kit until it is fetched. */
  const holding = useCollection(equipmentOrders).rows.flatMap((order) => {
    // Order lines are matched to the item by name, not by id, so the two names have to be exactly
    // equal.
    const lines = order.lines.filter(({ itemName }) => itemName === item.name);
    // One order may list the item on several lines: lines of 2 and 3 give 5 held.
    const held = sum(lines.map(({ quantity }) => quantity));
    // With flatMap, an object adds one entry and an empty array adds none. An order without a
    // matching line has 0 held and drops out here, as does one whose kit can't be handed out now.
    // The total travels along with the order as held, for the row's title.
    return held && equipmentOrderActions(order).handOut ? { ...order, held } : [];
  });
  return (
    <Drawer
      open
      isBodyTabStop
      title={kitItems.nameOf(item)}
      panelClassName="tw:w-[520px]"
      className="tw:flex tw:flex-col tw:gap-6"
      onClose={onClose}
      footer={
        mayEdit && (
          <>
            <Button variant="tertiary" onClick={onEdit}>
              {t("drawer.edit")}
            </Button>
            {available > 0 && <Button onClick={onHandOut}>{t("actions.handOut")}</Button>}
          </>
        )
      }
    >
      <div>
        <StatusBadge status={item.condition} texts="eventKit:conditions" />
      </div>
      <DefinitionList>
        {!item.tag && <DefinitionItem label={t("addKit.quantity")}>{format.number(item.quantity)}</DefinitionItem>}
        <DefinitionItem label={t("list.available")}>{format.number(available)}</DefinitionItem>
        <DefinitionItem label={t("addKit.ownership")}>{t(`ownership.${item.ownership}`)}</DefinitionItem>
        {department && <DefinitionItem label={t("radio.department")}>{department.name}</DefinitionItem>}
        {item.notes && (
          <DefinitionItem label={t("drawer.notes")} className="tw:col-span-full tw:whitespace-pre-line">
            {item.notes}
          </DefinitionItem>
        )}
      </DefinitionList>
      {loans.length > 0 && (
        <Part title={t("views.outstanding")}>
          <RecordList>
            {loans.map((loan) => (
              <RecordRow
                key={loan.id}
                title={loan.stillOut > 1 ? `${loan.holderName} × ${format.number(loan.stillOut)}` : loan.holderName}
                notes={
                  loan.lostAt ? movementLabel("lost") : t("outstanding.since", { when: dateTimeLabel(loan.outAt) })
                }
              >
                {mayEdit && (
                  <Button size="sm" variant="tertiary" onClick={() => onTakeBack(loan)}>
                    {t("actions.takeBack")}
                  </Button>
                )}
              </RecordRow>
            ))}
          </RecordList>
        </Part>
      )}
      {holding.length > 0 && (
        <Part title={ordersT("orders.title")}>
          <RecordList>
            {holding.map(({ id, organisation, number, neededFrom, neededUntil, held }) => (
              <RecordRow
                key={id}
                title={
                  <RowLink to={sectionAddress(eventId, "kit", { view: "orders", order: id })}>
                    {`${organisation.name} × ${format.number(held)}`}
                  </RowLink>
                }
                notes={[ordersT("orders.number", { number }), days(neededFrom, neededUntil)]}
              />
            ))}
          </RecordList>
        </Part>
      )}
      <Part title={t("drawer.history")}>
        <LoadState of={history} empty={<p className="tw:text-ink-soft">{t("drawer.noHistory")}</p>}>
          {(movements) => (
            <Timeline ariaLabel={t("drawer.history")}>
              {movements.map(({ id, kind, quantity, holderName, condition, note, byName, createdAt }) => (
                <TimelineItem
                  key={id}
                  title={[movementLabel(kind), quantity > 1 && format.number(quantity), holderName]
                    .filter(Boolean)
                    .join(" · ")}
                  meta={[condition && conditionLabel(condition), byName].filter(Boolean).join(" · ")}
                  timestamp={dateTimeLabel(createdAt)}
                >
                  {note}
                </TimelineItem>
              ))}
            </Timeline>
          )}
        </LoadState>
      </Part>
      <RecordPeople kind="kit_item" id={item.id} label={item.name} version={item.version} />
    </Drawer>
  );
}
