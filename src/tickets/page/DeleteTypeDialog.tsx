import { useMutation, useQueryClient } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { failureMessage } from "@/kernel/api/failures";
import { ConfirmModal } from "@/kit/dialogs/ConfirmModal";
import { labelled } from "@/kit/values/labelled";
import { refreshInventory, useEventAddonsQuery } from "../inventory-queries";
import type { TicketKind, TicketType } from "../ticket-type";
import { useFreedAddOns } from "../useFreedAddOns";
import { deleteType, requiresType } from "./delete-type";
import { KINDS } from "./kinds";
import { QuestionBody } from "./QuestionBody";

export interface DeleteTypeDialogProps {
  eventId: string;
  kind: TicketKind;
  type: TicketType;
  onDeleted?: () => void;
  onClose: () => void;
}

export function DeleteTypeDialog({ eventId, kind, type, onClose, onDeleted = onClose }: DeleteTypeDialogProps) {
  const { t } = useTranslation("events");
  const client = useQueryClient();
  const { list, noun, cannotDelete } = KINDS[kind];
  const isRequired = useEventAddonsQuery(eventId).data?.some((addOn) => requiresType(addOn, type.id));
  const freed = useFreedAddOns(eventId)([type.id]);
  const removal = useMutation({
    mutationFn: () => deleteType(eventId, type.id),
    onSettled: () => refreshInventory(client, eventId, [list, "addons"]),
  });
  const holds = (type.ticketHolds ?? []).filter(({ quantity, sales = 0 }) => quantity > sales);
  const block = removal.data && t(cannotDelete[removal.data]);

  return (
    <ConfirmModal
      isOpen
      tone="danger"
      title={t(isRequired ? "eventTickets.deleteAddonTitle" : "eventTickets.deleteTitle")}
      confirmLabel={t("eventTickets.deleteButton")}
      isLoading={removal.isPending}
      onConfirm={() => removal.mutate(undefined, { onSuccess: (blocked) => !blocked && onDeleted() })}
      onClose={onClose}
    >
      <QuestionBody type={type} error={removal.isError ? failureMessage(removal.error) : (block ?? undefined)}>
        {t("eventTickets.deleteMessage", { type: t(noun) })}
        {/* They are promised to somebody, who gets none of them any more. */}
        {holds.map(({ description, quantity, sales = 0 }, place) => (
          <span key={place} className="tw:block tw:text-danger">
            {labelled(description, t("eventTickets.details.held", { count: quantity - sales }))}
          </span>
        ))}
        {freed && <span className="tw:block tw:text-danger">{freed}</span>}
      </QuestionBody>
    </ConfirmModal>
  );
}
