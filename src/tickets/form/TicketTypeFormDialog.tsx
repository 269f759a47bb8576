import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { ticketFormWalkthrough } from "@/kit/walkthrough/definitions/tickets";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { WalkthroughReplayButton } from "@/kit/walkthrough/WalkthroughReplayButton";
import { readCount } from "./figures";
import { RowFormDialog } from "./RowFormDialog";
import type { TicketTypeFormValues } from "./ticket-values";
import { TicketAdmissionFields } from "./TicketAdmissionFields";
import { MAIN_FIELDS, TicketMainFields } from "./TicketMainFields";
import { TicketRulesFields } from "./TicketRulesFields";
import { TicketSaleDatesField } from "./TicketSaleDatesField";
import { TicketTextFields } from "./TicketTextFields";
import { TicketVisibilityFields } from "./TicketVisibilityFields";
import { useTicketTypeForm, type TicketTypeFormOptions } from "./useTicketTypeForm";

export interface TicketTypeFormDialogProps extends TicketTypeFormOptions {
  isOpen: boolean;
  /** In place of "Create Ticket Type" and the like. */
  title?: string;
  /** Stands before Cancel. */
  extraAction?: ReactNode;
}

/** Creates or edits a ticket type, a time slot or a table type. It reloads the lists; telling of success is the host's. */
export function TicketTypeFormDialog({ isOpen, ...props }: TicketTypeFormDialogProps) {
  return isOpen && <OpenDialog key={`${props.mode} ${props.kind} ${props.initialValues?.id}`} {...props} />;
}

function OpenDialog({ title, extraAction, ...options }: Omit<TicketTypeFormDialogProps, "isOpen">) {
  const { t } = useTranslation("events");
  const question = useConfirm();
  const controller = useTicketTypeForm({ ...options, confirm: confirmDeposit });
  const { kind, mode, eventContext: context, form } = controller;
  const isTicket = kind === "ticket";
  useWalkthrough(ticketFormWalkthrough, { enabled: isTicket && controller.canSubmit });

  async function confirmDeposit(values: TicketTypeFormValues): Promise<boolean> {
    const depositPercent = readCount(values.depositPercent) ?? 100;
    const wasConfirmed = mode === "edit" && values.depositPercent === form.initialValues.depositPercent;
    if (isTicket || depositPercent === 100 || wasConfirmed) return true;
    const message = t("ticket.depositConfirmMessage", { depositPercent, remainingPercent: 100 - depositPercent });
    return question.confirm({ title: t("common:areYouSure"), message });
  }

  const isStoredSlot = !!form.values.id && form.values.flagTicketHasTimeSlots;
  return (
    <>
      <RowFormDialog
        controller={controller}
        title={title ?? t(isStoredSlot ? "ticket.timeSlots.editTimeSlot" : `wizard.${kind}.${mode}Title`)}
        createLabel={t(`wizard.${kind}.createTitle`)}
        headerActions={isTicket && <WalkthroughReplayButton config={ticketFormWalkthrough} className="tw:-my-1.5" />}
        extraAction={extraAction}
        mainFields={MAIN_FIELDS}
        advancedAnchor={ticketFormWalkthrough.anchors.advanced}
        advanced={
          <>
            <TicketTextFields kind={kind} context={context} />
            <TicketRulesFields kind={kind} />
            <TicketVisibilityFields kind={kind} />
            <TicketAdmissionFields kind={kind} context={context} />
            <TicketSaleDatesField kind={kind} />
          </>
        }
        onClose={options.onClose}
      >
        <TicketMainFields kind={kind} context={context} />
      </RowFormDialog>
      {question.dialog}
    </>
  );
}
