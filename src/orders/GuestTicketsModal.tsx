import { Suspense } from "react";
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { useDistinctName } from "@/kernel/events/namesakes";
import { notifySuccess } from "@/kernel/store/notices";
import type { GuestSeating } from "./guest-seating";
import { GuestTicketDialog } from "./guest-tickets/GuestTicketDialog";
import type { GuestTicketUploadItem, KnownRecipient } from "./guest-upload";

interface GuestTicketsModalProps {
  isModalOpen: boolean;
  closeModal: () => void;
  event: Event;
  enableCsvUpload?: boolean;
  selectedSubmission?: KnownRecipient;
  /** For seats that were picked on the provider's chart beforehand; else the dialog shows the chart itself. */
  seating?: GuestSeating;
  reserveAgain?: () => Promise<unknown>;
  /** Takes the place of the dialog's own toast. */
  onIssued?: (items: GuestTicketUploadItem[]) => void;
}

/** Issues guest tickets from anywhere in the dashboard. */
export function GuestTicketsModal({ isModalOpen, ...props }: GuestTicketsModalProps) {
  return <Suspense>{isModalOpen && <OpenModal {...props} />}</Suspense>;
}

function OpenModal({ closeModal, selectedSubmission, onIssued, ...rest }: Omit<GuestTicketsModalProps, "isModalOpen">) {
  const { t } = useTranslation(["customers", "events"]);
  const title = t("common:quickActions.issueGuestTickets");
  const name = useDistinctName(rest.event);
  return (
    <GuestTicketDialog
      {...rest}
      title={t("common:quickActions.modalTitleWithName", { title, name })}
      recipient={selectedSubmission}
      onIssued={(items) => (onIssued ? onIssued(items) : notifySuccess(t("customerForms.guestTicketsUploadedSuccess")))}
      onClose={closeModal}
    />
  );
}
