import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useDiffersFromBooking } from "@/artists/useDiffersFromBooking";
import { Callout } from "@/kit/status/Callout";
import { sectionAddress } from "@/workspace/sections";

interface BookingNoteProps {
  eventId: string;
}

/** The event goes on owing what its booking says. */
export function BookingNote({ eventId }: BookingNoteProps) {
  const { t } = useTranslation("venueOps", { keyPrefix: "offers.terms" });
  const { t: contracts } = useTranslation("eventContracts");
  return (
    <Callout>
      <p>{t("booking", { action: contracts("paperwork.next.use_offer_terms") })}</p>
      <Link to={sectionAddress(eventId, "contracts", { view: "paperwork" })} className="tw:link">
        {contracts("section.views.paperwork")}
      </Link>
    </Callout>
  );
}

/** For an agreed offer: shows only where the booking says something else. */
export const OtherBookingNote = ({ eventId, offerId }: BookingNoteProps & { offerId: string }) =>
  useDiffersFromBooking(eventId, offerId) && <BookingNote eventId={eventId} />;
