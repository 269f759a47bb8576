import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useWrite } from "@/kernel/form/useWrite";
import { ConfirmModal } from "@/kit/dialogs/ConfirmModal";
import { CountStepper } from "@/kit/inputs/CountStepper";
import type { AddOn } from "@/tickets/add-on";
import { issueTicketAddOns, touchedBy } from "../order-service";
import type { TicketDialogProps } from "./TicketModals";

interface IssueAddOnModalProps extends TicketDialogProps {
  addOns: AddOn[];
  /** How many the order has, as its panel shows them. */
  issuedCount: number;
}

export function IssueAddOnModal({ order, ticket, addOns, issuedCount, onClose }: IssueAddOnModalProps) {
  const { t } = useTranslation("orders", { keyPrefix: "modal.issueAddon" });
  const [quantities, setQuantities] = useState<Record<string, number>>({});
  const [countBefore] = useState(issuedCount);
  const chosen = addOns.flatMap(({ id }) => (quantities[id] ? [{ id, quantity: quantities[id] }] : []));
  const issue = useWrite({
    write: (lines: typeof chosen, attempt) => issueTicketAddOns(order.eventId, ticket.ticketHash, lines, attempt),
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
        {addOns.map(({ id, name: own, groupName, stock }) => {
          const name = groupName ? `${groupName} · ${own}` : own;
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
