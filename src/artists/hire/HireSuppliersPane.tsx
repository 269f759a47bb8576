/*
 * Shows, for one list, a card per supplier with what they bring, their times, their orders and
 * what has changed, below the answers that wait for a decision. The pane holds which dialog is
 * open and for whom; a card only reports a dialog's name through onOpen, and the pane adds the
 * supplier. Writes that need no dialog, such as ordering, marking as sent and uploading a quote,
 * start straight from the card on the mutations and goods objects that the cards share. Cancelled
 * lines are left out of the counts taken here and of the printout.
 */
import { useRef, useState } from "react";
import { Link } from "react-router";
import { currentOf } from "@/kernel/lists/current-of";
import { notifyError } from "@/kernel/store/notices";
import { SecondaryActions } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { CollapsibleSection } from "@/kit/layout/CollapsibleSection";
import { buildPrintableSheet } from "@/kit/print/printable-sheet";
import { PrintDialog } from "@/kit/print/PrintDialog";
import { EmptyState } from "@/kit/status/EmptyState";
import { useEquipmentLabels } from "@/site/useEquipmentLabels";
import { sectionAddress } from "@/workspace/sections";
import { useWorkspace } from "@/workspace/useWorkspace";
import { labelled } from "@/kit/values/labelled";
import { fileRefusal, PAPERWORK_TYPES } from "../chosen-file";
import { useHireListsFormat } from "../useHireListsFormat";
import type { HireLine, HireSupplier } from "./hire";
import { SendToSupplierModal } from "./SendToSupplierModal";
import { SupplierAnswers } from "./SupplierAnswers";
import { SupplierForm, SupplierTeamDialog } from "./SupplierForm";
import type { useHireGoodsActions } from "./useHireGoodsActions";
import type { HireListsActions } from "./useHireListsActions";

interface HireSuppliersPaneProps {
  list: string;
  lines: readonly HireLine[];
  suppliers: readonly HireSupplier[];
  mutations: HireListsActions;
  goods: ReturnType<typeof useHireGoodsActions>;
}

/**
 * The supplier is missing only when a new one is being made, which opens the "edit" dialog without
 * one. The other three dialogs render nothing unless there is a supplier.
 */
type Opened = { dialog: "send" | "print" | "edit" | "team"; supplier?: HireSupplier };

/** What a supplier brings. */
const linesOf = (lines: readonly HireLine[], { id }: HireSupplier) =>
  lines.filter((line) => line.supplier?.id === id && line.status !== "cancelled");

/** Who supplies what is on a list: what they were sent, what has changed since, and their orders. */
export function HireSuppliersPane({ list, lines, suppliers, mutations, goods }: HireSuppliersPaneProps) {
  const { t } = useHireListsFormat();
  const { eventId, canManage } = useWorkspace();
  const [opened, setOpened] = useState<Opened>();
  const { dialog } = opened ?? {};
  // Looked up among the present suppliers, so that an open dialog isn't tied to the object that
  // was captured when its button was clicked.
  const supplier = opened?.supplier && currentOf(suppliers, opened.supplier);
  const close = () => setOpened(undefined);
  // Counts lines, not pieces: one line of 12 chairs without a supplier counts as 1. At 0 the
  // sentence is left out, but its paragraph stays and keeps the button on the right.
  const without = lines.filter((line) => !line.supplier && line.status !== "cancelled").length;
  // A supplier who is on no list yet shows up under every list, or a newly made one could not be
  // found anywhere. Once they have lists, they show only under those: someone with just a
  // hospitality entry is absent from the other lists.
  const shown = suppliers.filter((each) => !each.lists.length || each.lists.some((own) => own.list === list));
  return (
    <>
      <SupplierAnswers {...{ eventId, list, lines }} mayEdit={canManage} actions={goods} />
      <div className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-3">
        <p className="tw:text-ink-soft">{without > 0 && t("suppliers.without", { count: without })}</p>
        {canManage && (
          <Button
            size="sm"
            variant="tertiary"
            startIcon={<Icon name="plus" size={16} />}
            onClick={() => setOpened({ dialog: "edit" })}
          >
            {t("suppliers.new")}
          </Button>
        )}
      </div>
      {!shown.length && (
        <EmptyState iconName="orders" title={t("suppliers.none")} description={t("suppliers.noneHint")} />
      )}
      <div className="tw:flex tw:flex-col tw:gap-4">
        {shown.map((each) => (
          <SupplierCard
            key={each.id}
            {...{ list, lines, mutations, goods }}
            supplier={each}
            onOpen={(name) => setOpened({ dialog: name, supplier: each })}
          />
        ))}
      </div>
      {dialog === "send" && supplier && (
        <SendToSupplierModal {...{ eventId, list, supplier, mutations }} onClose={close} />
      )}
      {dialog === "print" && supplier && <SupplierPrintout {...{ list, lines, supplier }} onClose={close} />}
      {dialog === "edit" && <SupplierForm {...{ supplier, mutations }} onClose={close} />}
      {dialog === "team" && supplier && <SupplierTeamDialog {...{ supplier, goods }} onClose={close} />}
    </>
  );
}

interface SupplierCardProps extends Pick<HireSuppliersPaneProps, "list" | "lines" | "mutations" | "goods"> {
  supplier: HireSupplier;
  /**
   * Takes the dialog's name alone, since the pane's callback already knows which card it was given
   * to.
   */
  onOpen: (dialog: Opened["dialog"]) => void;
}

function SupplierCard({ list, lines, supplier, mutations, goods, onOpen }: SupplierCardProps) {
  const { t, when } = useHireListsFormat();
  const equipment = useEquipmentLabels();
  // Printing is offered without any permission check. The other actions need canManage, and
  // ordering and uploading a quote need canViewFinance as well.
  const { eventId, canManage, permissions } = useWorkspace();
  // Reaches the hidden file input at the end of the card, which the upload action clicks to open
  // the browser's file chooser.
  const input = useRef<HTMLInputElement>(null);
  const times = useSupplierTimes();
  const { id: supplierId, name } = supplier;
  const own = supplier.lists.find((each) => each.list === list);
  // Without an entry for this list sentAt is undefined, which is kept apart from null: null prints
  // that nothing was sent, undefined prints nothing about sending at all.
  const { toOrder, sentAt, changes = [], orders = [] } = own ?? {};
  // The entry's own count wins, even when it is 0; only without an entry are the supplier's lines
  // counted. Two lines of 4 and 6 pieces then give 2, not 10.
  const items = own?.items ?? linesOf(lines, supplier).length;
  // Also whoever was sent something that isn't needed any more.
  const isToTell = items > 0 || changes.length > 0;
  const to = { list, supplierId };
  // The writes are shared by the cards, so a pending one has to be matched by its supplier, or the
  // actions of every card would show as loading at once.
  const isBusy = (write: { pendingInput?: { supplierId: string } }) => write.pendingInput?.supplierId === supplierId;

  function upload(file?: File) {
    // Having no file, as when the chooser gives none, ends quietly, while any other refusal is
    // told to the user. The upload relies on this check reporting "no_file" for an undefined file,
    // which is why the file can be taken as present in the last branch.
    const refusal = fileRefusal(file);
    if (refusal === "no_file") return;
    if (refusal) notifyError(t(`errors.${refusal}`));
    else goods.uploadQuote.start({ supplierId, list, file: file! });
  }
  return (
    <Card
      title={name}
      subtitle={times(supplier)}
      rightAction={
        <SecondaryActions
          size="sm"
          menuLabel={labelled(t("common:moreActions"), name)}
          actions={[
            canManage && isToTell && { label: t("send.open"), startIcon: "send", onClick: () => onOpen("send") },
            canManage &&
              permissions.canViewFinance &&
              items > 0 && {
                label: t("suppliers.order"),
                // It keeps its place, or a second click would press its neighbour.
                disabled: toOrder === 0,
                tooltip: t("errors.nothing_to_order"),
                isLoading: isBusy(mutations.purchaseOrder),
                // Only the list and the supplier's id are passed on, not the lines this card was
                // drawn from.
                onClick: () => mutations.purchaseOrder.start(to),
              },
            canManage &&
              isToTell && {
                label: t("suppliers.markSent"),
                isLoading: isBusy(mutations.markSent),
                onClick: () => mutations.markSent.start(to),
              },
            { label: t("actions.print"), onClick: () => onOpen("print") },
            canManage &&
              permissions.canViewFinance && {
                label: equipment.t("quotes.upload"),
                isLoading: isBusy(goods.uploadQuote),
                onClick: () => input.current?.click(),
              },
            canManage && { label: t("suppliers.team"), onClick: () => onOpen("team") },
            canManage && { label: t("need.edit"), onClick: () => onOpen("edit") },
          ]}
        />
      }
    >
      <p>
        {[
          t("suppliers.items", { count: items }),
          sentAt && t("suppliers.sentAt", { when: when(sentAt) }),
          sentAt === null && t("suppliers.notSent"),
        ]
          .filter(Boolean)
          .join(" · ")}
      </p>
      {orders.length > 0 && (
        <p className="tw:mt-1">
          {orders.map(({ id, poNumber }) => (
            <Link key={id} to={sectionAddress(eventId, "contracts", { view: "orders", order: id })} className="tw:mr-3">
              {poNumber}
            </Link>
          ))}
        </p>
      )}
      {changes.length > 0 && (
        <CollapsibleSection title={t("changes.title")} defaultOpen={false} className="tw:mt-3">
          <ul>
            {changes.map(({ kind, name: item, quantity, before }, place) => (
              <li key={place}>
                {labelled(
                  t(`changes.${kind}`),
                  // The same number may be wanted on other days.
                  t(kind === "changed" && quantity !== before ? "changes.from" : "changes.item", {
                    item,
                    quantity,
                    before,
                  }),
                )}
              </li>
            ))}
          </ul>
        </CollapsibleSection>
      )}
      <input
        ref={input}
        hidden
        type="file"
        accept={PAPERWORK_TYPES.join(",")}
        onChange={({ target }) => {
          // The file is taken out before the input is emptied on the next line; the File object
          // stays usable after that.
          upload(target.files?.[0]);
          // Browsers fire no change event when the same file is chosen again, so without this a
          // refused or failed upload could not be tried again with that file.
          target.value = "";
        }}
      />
    </Card>
  );
}

/**
 * Hands back a function rather than a text, so that the card and the printout word the times
 * alike. A time that isn't set is left out along with its separator, and with neither set the
 * result is an empty string.
 */
function useSupplierTimes() {
  const { t, eventTime } = useHireListsFormat();
  return ({ deliveryAt, collectionAt }: HireSupplier): string =>
    [
      deliveryAt && t("suppliers.deliveryOn", { when: eventTime(deliveryAt) }),
      collectionAt && t("suppliers.collectionOn", { when: eventTime(collectionAt) }),
    ]
      .filter(Boolean)
      .join(" · ");
}

interface SupplierPrintoutProps extends Pick<HireSuppliersPaneProps, "list" | "lines"> {
  supplier: HireSupplier;
  onClose: () => void;
}

/** What a supplier brings, on paper. */
function SupplierPrintout({ list, lines, supplier, onClose }: SupplierPrintoutProps) {
  const { t, listLabel, period } = useHireListsFormat();
  const times = useSupplierTimes();
  const title = t("print.supplierTitle", { list: listLabel(list), name: supplier.name });
  // Built from linesOf, so cancelled lines don't get onto the paper. The period is left out for
  // the hospitality list, and a line with neither period nor notes gets an empty detail.
  const rows = linesOf(lines, supplier).map((line) => ({
    quantity: line.quantity,
    name: line.name,
    // What is bought stays.
    detail: [list !== "hospitality" && line.period && period(line.period), line.notes].filter(Boolean).join(" · "),
  }));
  // Without rows the groups are left empty instead of holding a heading with nothing under it, and
  // emptyLabel supplies the words for that case.
  const sheet = buildPrintableSheet({
    title,
    subtitle: times(supplier),
    quantityLabel: t("print.quantity"),
    itemLabel: t("print.item"),
    detailLabel: t("print.detail"),
    emptyLabel: t("print.empty"),
    groups: rows.length ? [{ heading: supplier.name, rows }] : [],
  });
  return <PrintDialog title={title} page={sheet} onClose={onClose} />;
}
