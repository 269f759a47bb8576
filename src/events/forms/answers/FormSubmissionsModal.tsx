/*
 * Shows what people sent in with one form, in a large dialog that switches between the answers and
 * their statistics. Both views get the ids of the event and the form. The row actions of the
 * answers view come back here as callbacks, are cut down to a name and an email by recipientOf,
 * and land in state that opens one of two order dialogs. Those dialogs and the guard's own are
 * drawn beside the content, so they outlast a change of view.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { isUnpublished } from "@/kernel/events/event-query";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { useUnpublishedEventGuard } from "@/kit/dialogs/useUnpublishedEventGuard";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import type { KnownRecipient } from "@/orders/guest-upload";
import { GuestTicketsModal } from "@/orders/GuestTicketsModal";
import { InviteToBuyModal } from "@/orders/InviteToBuyModal";
import type { CustomerForm } from "../customer-form";
import { AnswersView } from "./AnswersView";
import { FormStatisticsPanel } from "./FormStatisticsPanel";
import { recipientOf } from "./submissions";

interface FormSubmissionsModalProps {
  event: Event;
  formRow: CustomerForm;
  onClose: () => void;
}

export function FormSubmissionsModal({ event, formRow, onClose }: FormSubmissionsModalProps) {
  const { t } = useTranslation(["eventForms", "customers"]);
  // One view is mounted at a time, so state that a view keeps in itself starts over after a
  // switch.
  const [view, setView] = useState("answers");
  // The person is also the open flag: undefined means closed. GuestTicketsModal stays mounted and
  // gets that flag as a prop.
  const [guest, setGuest] = useState<KnownRecipient>();
  // InviteToBuyModal is mounted just while there is a person here, so its local state starts
  // afresh for the next one.
  const [invitee, setInvitee] = useState<KnownRecipient>();
  // Inviting goes through guard.run, which gets the opening of the dialog as a callback, while
  // guest tickets open directly. The guard can show its dialog only because guard.dialog is
  // rendered below.
  const guard = useUnpublishedEventGuard(isUnpublished(event));
  const { title } = formRow;
  return (
    <BaseModal
      isOpen
      size="xl"
      containerClassName="tw:md:h-[860px] tw:md:max-w-[1180px]"
      title={
        title ? t("customers:customerForms.submissionsForForm", { title }) : t("customers:customerForms.submissions")
      }
      contentLabel={t("customers:customerForms.formSubmissions")}
      onClose={onClose}
      actions={
        <Button variant="tertiary" onClick={onClose}>
          {t("actions.close")}
        </Button>
      }
      additionalContent={
        <>
          <GuestTicketsModal
            isModalOpen={!!guest}
            event={event}
            selectedSubmission={guest}
            closeModal={() => setGuest(undefined)}
          />
          {invitee && (
            <InviteToBuyModal isModalOpen selectedSubmission={invitee} closeModal={() => setInvitee(undefined)} />
          )}
          {guard.dialog}
        </>
      }
    >
      <div className="tw:flex tw:flex-col tw:gap-4">
        <SegmentedSwitch
          className="tw:self-start"
          ariaLabel={t("statistics.switchLabel")}
          options={[
            { value: "answers", label: t("statistics.answersView") },
            { value: "statistics", label: t("statistics.view") },
          ]}
          value={view}
          onChange={setView}
        />
        {view === "answers" ? (
          <AnswersView
            eventId={event.id}
            form={formRow}
            onGuestTickets={(row) => setGuest(recipientOf(row))}
            onInvite={(row) => void guard.run(() => setInvitee(recipientOf(row)))}
          />
        ) : (
          <FormStatisticsPanel eventId={event.id} formId={formRow.id} />
        )}
      </div>
    </BaseModal>
  );
}
