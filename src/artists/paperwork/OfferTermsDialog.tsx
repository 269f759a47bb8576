/*
 * Shows where the accepted offer and the booking differ, and on submit asks for the booking to
 * take over all of those fields. There is nothing to fill in, so the form has no values and keeps
 * no draft. The booking is looked up in the artists collection, and submitting stays disabled
 * until it is found.
 */
import { FormDialog } from "@/kernel/form/FormDialog";
import { useCollection } from "@/workspace/useCollection";
import { artists } from "../artists";
import { BookingDifferenceList } from "./booking-terms";
import type { PaperworkAct } from "./papers";
import { usePaperworkActions } from "./usePaperworkActions";
import { usePaperworkLabels } from "./usePaperworkLabels";

interface OfferTermsDialogProps {
  eventId: string;
  act: PaperworkAct;
  onClose: () => void;
}

/** Lets the booking take over what the accepted offer says. */
export function OfferTermsDialog({ eventId, act, onClose }: OfferTermsDialogProps) {
  const { t } = usePaperworkLabels();
  const { applyBookingValues } = usePaperworkActions(eventId);
  const booking = useCollection(artists).rows.find(({ id }) => id === act.talentBookingId);
  return (
    <FormDialog
      title={t("paperwork.next.use_offer_terms")}
      submitLabel={t("paperwork.bookingTerms.use")}
      cancelLabel={t("actions.back")}
      draftName={false}
      isSubmitDisabled={!booking}
      initialValues={{}}
      onSubmit={async () => {
        // Only the names of the fields are passed on, not the offer's values. The version is that
        // of the booking as the collection holds it now.
        const fields = act.offerDifferences.map(({ field }) => field);
        if (booking) await applyBookingValues({ talentBookingId: booking.id, version: booking.version, fields });
      }}
      onClose={onClose}
    >
      <BookingDifferenceList differences={act.offerDifferences} documentLabel={t("paperwork.answer.offer")} />
    </FormDialog>
  );
}
