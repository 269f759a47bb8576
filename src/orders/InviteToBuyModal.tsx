/*
 * Connects the invitation form to the open event and to one chosen recipient, and mounts it only
 * while the modal is open.
 */
import { Suspense } from "react";
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import type { EmailTemplate } from "@/messaging/email-template-service";
import type { KnownRecipient } from "./guest-upload";
import { SendInvitationForm } from "./invitations/SendInvitationForm";

interface InviteToBuyModalProps {
  isModalOpen: boolean;
  closeModal: () => void;
  selectedSubmission: KnownRecipient;
  /** The templates on offer; the event's own when left out. */
  emailTemplatesOption?: EmailTemplate[];
}

/** Invites one person to buy tickets to the open event. */
export function InviteToBuyModal({ isModalOpen, ...props }: InviteToBuyModalProps) {
  // Unmounting on close means each opening starts with a fresh form, and the open event isn't read
  // while closed. The boundary keeps a suspending form from blanking the page around it; until it
  // is ready nothing is shown.
  return <Suspense>{isModalOpen && <OpenModal {...props} />}</Suspense>;
}

function OpenModal({
  closeModal,
  selectedSubmission,
  emailTemplatesOption,
}: Omit<InviteToBuyModalProps, "isModalOpen">) {
  const { t } = useTranslation(["customers", "events"]);
  return (
    <SendInvitationForm
      event={useOpenEvent()}
      title={t("customerForms.inviteToBuyTickets")}
      invitee={selectedSubmission}
      templates={emailTemplatesOption}
      onClose={closeModal}
    />
  );
}
