import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Callout } from "@/kit/status/Callout";
import { ticketFormWalkthrough } from "@/kit/walkthrough/definitions/tickets";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { RowFormDialog } from "./RowFormDialog";
import { TicketAdmissionFields } from "./TicketAdmissionFields";
import { TicketMainFields } from "./TicketMainFields";
import { TicketRulesFields } from "./TicketRulesFields";
import { TicketSaleDatesField } from "./TicketSaleDatesField";
import { TicketTextFields } from "./TicketTextFields";
import { TicketVisibilityFields } from "./TicketVisibilityFields";
import { useTicketTypeForm, type TicketTypeFormOptions } from "./useTicketTypeForm";

interface TicketTypeFormDialogProps extends TicketTypeFormOptions {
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
  const { form, kind, eventContext: context, question, isSoldOut, soldOutQuestion } = useTicketTypeForm(options);
  const { mode, initialValues } = form;
  const isTicket = kind === "ticket";
  const isReady = !form.context.isLoading && !form.context.isError;
  useWalkthrough(ticketFormWalkthrough, { enabled: isTicket && isReady });

  const isStoredSlot = !!initialValues.id && initialValues.flagTicketHasTimeSlots;
  return (
    <>
      <RowFormDialog
        form={form}
        title={title ?? t(isStoredSlot ? "ticket.timeSlots.editTimeSlot" : `wizard.${kind}.${mode}Title`)}
        createLabel={t(`wizard.${kind}.createTitle`)}
        actions={extraAction}
        advancedAnchor={ticketFormWalkthrough.anchors.advanced}
        // Saturday's ticket is copied for Sunday, which has other dates, and a pass for a single day. Held tickets are
        // kept back once more, and what is hidden stays so.
        opensAdvanced={
          initialValues.flagDifferentTime ||
          initialValues.displaySaleDates ||
          initialValues.holdTicketsEnabled ||
          initialValues.flagHidden ||
          initialValues.ticketRules.ticket_scan_rules.length > 0
        }
        advanced={
          <>
            <TicketTextFields kind={kind} context={context} />
            <TicketRulesFields kind={kind} context={context} />
            <TicketVisibilityFields kind={kind} />
            <TicketAdmissionFields kind={kind} context={context} />
            <TicketSaleDatesField kind={kind} context={context} />
          </>
        }
        onClose={options.onClose}
      >
        {isSoldOut && <Callout>{t("ticket.soldOutNow")}</Callout>}
        <TicketMainFields
          kind={kind}
          context={context}
          isWithoutSeatMap={!!initialValues.id && !initialValues.seatMapId}
        />
      </RowFormDialog>
      {question}
      {soldOutQuestion}
    </>
  );
}
