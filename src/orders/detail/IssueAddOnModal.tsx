/*
 * Lets a user pick quantities of add-ons for one ticket and issues them in a single write. The
 * steppers fill a map from add-on id to quantity, its non-zero entries become the lines to send,
 * and confirming passes those lines to the write, which first checks the order against what the
 * panel showed. The dialog closes when the write succeeds and stays open, with its quantities,
 * when it fails.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { checkUnchanged } from "@/kernel/form/check-unchanged";
import { useWrite } from "@/kernel/form/useWrite";
import { ConfirmModal } from "@/kit/dialogs/ConfirmModal";
import { CountStepper } from "@/kit/inputs/CountStepper";
import type { AddOn } from "@/tickets/add-on";
import { labelWithState } from "@/tickets/closed-label";
import { issueTicketAddOns, orderQuery, touchedBy } from "../order-service";
import type { OrderAddOn } from "./order";
import type { TicketDialogProps } from "./TicketModals";

interface IssueAddOnModalProps extends TicketDialogProps {
  /**
   * In `stock`, null stands for no limit and 0 for sold out, so null must not be treated as 0: it
   * lifts the stepper's maximum to Infinity, while 0 leaves nothing to add.
   */
  addOns: AddOn[];
  /** Those that the order has, as its panel shows them. */
  issued: OrderAddOn[];
}

export function IssueAddOnModal({ order, ticket, addOns, issued, onClose }: IssueAddOnModalProps) {
  const { t } = useTranslation("orders", { keyPrefix: "modal.issueAddon" });
  const [quantities, setQuantities] = useState<Record<string, number>>({});
  // Kept in state so that it stays the count from the opening of the dialog. `issued` may grow
  // when the order is loaded again, and the `once` values below must not change with it.
  const [countBefore] = useState(issued.length);
  // An id that was never touched and one stepped back to 0 both drop out: { a: 2, b: 0 } gives one
  // line, a with quantity 2. The lines follow the order of `addOns`, not that of the clicks.
  const chosen = addOns.flatMap(({ id }) => (quantities[id] ? [{ id, quantity: quantities[id] }] : []));
  const issue = useWrite({
    async write(lines: typeof chosen, attempt) {
      // A colleague may have given the same guest theirs.
      await checkUnchanged(orderQuery(order), { addOns: issued }, (now) => [now.addOns.length]);
      // Runs only after the check has resolved. That check looks at the number of add-ons alone,
      // so other changes to the order do not hold this up.
      return issueTicketAddOns(order.eventId, ticket.ticketHash, lines, attempt);
    },
    once: (lines) => [ticket, lines, countBefore],
    refreshes: touchedBy(order),
    success: (answer) => answer?.message,
  });

  return (
    <ConfirmModal
      isOpen
      title={t("title")}
      confirmLabel={t("title")}
      disabled={!chosen.length}
      isLoading={issue.isPending}
      onConfirm={() => void issue(chosen).then(onClose, () => {})}
      onClose={onClose}
    >
      <p>{t("body")}</p>
      <div className="tw:mt-4 tw:flex tw:flex-col tw:gap-3 tw:text-ink">
        {addOns.map(({ id, name: own, groupName, stock, active }) => {
          const name = labelWithState(groupName ? `${groupName} · ${own}` : own, { active });
          return (
            <CountStepper
              key={id}
              label={name}
              description={stock === null ? t("unlimited") : stock ? t("left", { count: stock }) : t("outOfStock")}
              increaseLabel={t("more", { name })}
              decreaseLabel={t("fewer", { name })}
              min={0}
              max={stock ?? Infinity}
              value={quantities[id] ?? 0}
              onChange={(quantity) => setQuantities({ ...quantities, [id]: quantity })}
            />
          );
        })}
      </div>
    </ConfirmModal>
  );
}
