/*
 * Runs the kit section: tabs for the kit list, outstanding loans, the radio plan and orders, plus
 * a desk for finding kit, the item drawer and the dialogs. The collections of items and loans feed
 * the list, the outstanding tab, the desk and the drawer, so they work from the same data.
 * Buttons, menus and the desk don't write anything when handing out or taking back; they set one
 * task, and that task decides which dialog is open. Deleting is the exception: it asks first, then
 * removes the item and offers an undo.
 */
import { useState } from "react";
import { useEventNow } from "@/artists/useEventNow";
import { usePlannedEvent } from "@/kernel/events/useOpenEvent";
import { useOpenRecord } from "@/kernel/lists/useOpenRecord";
import { currentOf } from "@/kernel/lists/current-of";
import { useOpenRow } from "@/kernel/lists/useStaying";
import type { Actions } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { showToast } from "@/kit/popups/toast";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { noted } from "@/kit/values/sentences";
import { kitWalkthrough } from "@/kit/walkthrough/definitions/site";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useCollection } from "@/workspace/useCollection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { equipmentOrders } from "../equipment";
import { availableOf, kitItems, type KitItem } from "./kit-items";
import { useEquipmentLabels } from "../useEquipmentLabels";
import { useLostPropertyLabels } from "../lost-property/useLostPropertyLabels";
import { AddKitDialog, EditKitDialog } from "./AddKitDialog";
import { EquipmentOrders } from "./EquipmentOrders";
import { HandOutDialog } from "./HandOutDialog";
import { isOutstanding, kitLoans, useKitActions, type KitLoan } from "./kit";
import { KitDesk } from "./KitDesk";
import { KitItemDrawer } from "./KitItemDrawer";
import { KitList } from "./KitList";
import { OutstandingKit } from "./OutstandingKit";
import { RadioPlan } from "./RadioPlan";
import { TakeKitBackDialog } from "./TakeKitBackDialog";

/**
 * Each form has a single key of its own, and the dialogs below are chosen by testing for that key.
 * As there is one task at a time, setting a new one replaces the dialog that was open.
 */
type Task = { add: true } | { edit: KitItem } | { handOut: KitItem } | { takeBack: KitLoan[] };

/** What is handed out on site, who has it, the radio plan, and what outside teams have ordered. */
export function KitSection() {
  const { t } = useLostPropertyLabels();
  const { t: ordersT } = useEquipmentLabels();
  const { eventId, canManage } = useWorkspace();
  const { endDate } = usePlannedEvent();
  const now = useEventNow();
  // The first 16 characters keep the date, hours and minutes: 2030-06-01T23:00:00 becomes
  // 2030-06-01T23:00. The event is over only once now is past that minute, and without an end date
  // it doesn't count as over.
  const isOver = !!endDate && now > endDate.slice(0, 16);
  const items = useCollection(kitItems);
  const loans = useCollection(kitLoans);
  // Shown next to the orders tab's title; at 0 the title stands alone.
  const waiting = useCollection(equipmentOrders).rows.filter(({ status }) => status === "requested").length;
  const { restore } = useKitActions(eventId);
  const opened = useOpenRecord("kit");
  const { confirm, dialog } = useConfirm();
  const [task, setTask] = useState<Task>();
  // Stays undefined until the loans have loaded, so that the outstanding tab can tell loading from
  // an empty list.
  const out = loans.data?.filter(isOutstanding);
  // Looked up by id among the current rows, so the drawer isn't tied to the copy that was clicked.
  const openItem = useOpenRow(items.rows, opened.id);
  // Gives an empty list while loans are loading, which looks the same as nothing lent. The desk
  // therefore gets its items only once the loans are there too; otherwise takeUp could offer to
  // hand out a thing that somebody still has.
  const loansOf = ({ id }: KitItem) => (out ?? []).filter(({ itemId }) => itemId === id);
  const stop = () => setTask(undefined);
  // Waits for the items, so that the walkthrough doesn't start on a list that is still loading.
  useWalkthrough(kitWalkthrough, { enabled: !!items.data });

  /** Scanned kit is taken back from whoever has it, or else handed out. */
  function takeUp(item: KitItem): void {
    // Takes the first loan, or undefined when nobody has the item.
    const [loan] = loansOf(item);
    // Only a tagged item goes to take-back, as its tag stands for one single thing. Untagged kit
    // is counted and may be with several people, so finding it leads to a hand-out even when some
    // is out: which loan to end can't be told from the item.
    setTask(item.tag && loan ? { takeBack: [loan] } : { handOut: item });
  }

  // Goes through question, removal and message in that order. If the removal fails, the error
  // leaves here before the success message, and the menu that called this swallows it.
  async function remove(item: KitItem): Promise<void> {
    const name = kitItems.nameOf(item);
    const question = {
      title: t("remove.title"),
      message: t("remove.body", { name }),
      confirmLabel: t("common:delete"),
    };
    if (!(await confirm({ ...question, tone: "danger" }))) return;
    await items.remove(item);
    // The undo keeps the whole item as it was before removal, since the row is no longer in the
    // collection to be looked up.
    const undo = { label: t("remove.undo"), onClick: () => restore.start(item) };
    showToast(t("remove.done", { name }), "success", { action: undo });
  }

  // Entries that don't apply become false or empty in place of an action. Hand-out needs something
  // available, and take-back needs both a tag and a loan, by the same rule as in takeUp. Edit and
  // delete are offered for every item.
  const menuOf = (item: KitItem): Actions => {
    const [loan] = loansOf(item);
    return [
      availableOf(item) > 0 && { label: t("actions.handOut"), onClick: () => setTask({ handOut: item }) },
      item.tag && loan && { label: t("actions.takeBack"), onClick: () => setTask({ takeBack: [loan] }) },
      { label: t("common:edit"), onClick: () => setTask({ edit: item }) },
      { label: t("common:delete"), variant: "danger", onClick: () => void remove(item).catch(() => {}) },
    ];
  };

  const add = canManage && (
    <Button startIcon={<Icon name="plus" />} onClick={() => setTask({ add: true })}>
      {t("actions.add")}
    </Button>
  );
  // The values end up in the address through the "view" parameter. KitItemDrawer links to "orders"
  // by that name, so renaming a value here breaks such links. The outstanding tab passes the
  // filtered loans on in place of the collection's own data, keeping its loading state.
  const tabs = [
    {
      value: "list",
      label: t("views.list"),
      content: (
        <LoadState
          of={items}
          empty={<EmptyState iconName="orders" title={t("empty.title")} description={canManage && t("empty.body")} />}
        >
          {(rows) => (
            <KitList items={rows} menuOf={canManage ? menuOf : undefined} onOpen={({ id }) => opened.open(id)} />
          )}
        </LoadState>
      ),
    },
    {
      value: "outstanding",
      label: t(isOver ? "views.notReturned" : "views.outstanding"),
      content: (
        <LoadState of={{ ...loans, data: out }}>
          {(rows) => (
            <OutstandingKit
              loans={rows}
              isOver={isOver}
              mayEdit={canManage}
              onTakeBack={(takeBack) => setTask({ takeBack })}
            />
          )}
        </LoadState>
      ),
    },
    { value: "radio", label: t("views.radio"), content: <RadioPlan mayEdit={canManage} /> },
    {
      value: "orders",
      label: waiting ? noted(ordersT("orders.title"), waiting) : ordersT("orders.title"),
      content: <EquipmentOrders eventId={eventId} mayEdit={canManage} />,
    },
  ];

  // Hand-out and take-back look their records up again on each render instead of using the copies
  // stored in the task, so an open dialog follows changes made elsewhere. Edit keeps the item as
  // it was when the dialog opened.
  return (
    <DashboardSectionShell
      title={t("title")}
      subtitle={t("subtitle")}
      actions={add}
      tabs={tabs}
      tabsParameter="view"
      walkthroughId={kitWalkthrough.anchors.header}
      tabsWalkthroughId={kitWalkthrough.anchors.views}
    >
      {canManage && (
        <div data-walkthrough={kitWalkthrough.anchors.scan}>
          <KitDesk items={loans.data && items.data} onFound={takeUp} />
        </div>
      )}
      {openItem && (
        <KitItemDrawer
          item={openItem}
          loans={loansOf(openItem)}
          mayEdit={canManage}
          onHandOut={() => setTask({ handOut: openItem })}
          onTakeBack={(loan) => setTask({ takeBack: [loan] })}
          onEdit={() => setTask({ edit: openItem })}
          onClose={opened.close}
        />
      )}
      {task && "add" in task && <AddKitDialog onClose={stop} />}
      {task && "edit" in task && <EditKitDialog item={task.edit} onClose={stop} />}
      {task && "handOut" in task && <HandOutDialog item={currentOf(items.data, task.handOut)} onClose={stop} />}
      {task && "takeBack" in task && (
        <TakeKitBackDialog
          // As colleagues have left them meanwhile.
          loans={task.takeBack.map((loan) => currentOf(loans.data, loan))}
          onClose={stop}
        />
      )}
      {dialog}
    </DashboardSectionShell>
  );
}
