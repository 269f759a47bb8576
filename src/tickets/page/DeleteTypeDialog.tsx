/*
 * Asks whether to delete a type and does so on confirmation. `deleteType` may resolve with a
 * reason for refusing, which is a key of `cannotDelete`; an empty result counts as deleted. A
 * reason or a thrown error is shown in the dialog, which stays open, and otherwise `onDeleted`
 * runs.
 */
import { useMutation, useQueryClient } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { failureMessage } from "@/kernel/api/failures";
import { ConfirmModal } from "@/kit/dialogs/ConfirmModal";
import { refreshInventory, useEventAddonsQuery } from "../inventory-queries";
import type { TicketKind, TicketType } from "../ticket-type";
import { useDeletionEffects } from "../useDeletionEffects";
import { deleteType, requiresType } from "./delete-type";
import { KINDS } from "./kinds";
import { QuestionBody } from "./QuestionBody";

export interface DeleteTypeDialogProps {
  eventId: string;
  kind: TicketKind;
  type: TicketType;
  /**
   * Takes the place of `onClose` after a deletion, so a caller that passes it must see to the
   * closing itself.
   */
  onDeleted?: () => void;
  onClose: () => void;
}

export function DeleteTypeDialog({ eventId, kind, type, onClose, onDeleted = onClose }: DeleteTypeDialogProps) {
  const { t } = useTranslation("events");
  const client = useQueryClient();
  const { list, noun, cannotDelete } = KINDS[kind];
  // Undefined until the add-ons have loaded, which gives the plain title.
  const isRequired = useEventAddonsQuery(eventId).data?.some((addOn) => requiresType(addOn, type.id));
  const effects = useDeletionEffects(eventId)([type.id]);
  const removal = useMutation({
    mutationFn: () => deleteType(eventId, type.id),
    // Runs after a refusal or an error too, and before the `onSuccess` given to `mutate`, which
    // may unmount the dialog.
    onSettled: () => refreshInventory(client, eventId, [list, "addons"]),
  });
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
        {effects.map((effect) => (
          <span key={effect} className="tw:block tw:text-danger">
            {effect}
          </span>
        ))}
      </QuestionBody>
    </ConfirmModal>
  );
}
