import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useBookedAct } from "@/artists/useBookedAct";
import { Callout } from "@/kit/status/Callout";
import { sectionAddress } from "@/workspace/sections";
import { eventSettlementsQuery, isForecast } from "../settlements/settlements";
import { useVenueWork } from "../work/venue-work";

interface BookingNoteProps {
  eventId: string;
  offerId: string;
  /** The offer's terms are about to become other than the booking's. */
  isChanging?: boolean;
}

/** The event goes on owing what its booking of the act or its settlement says: shows where the offer says otherwise. */
export function BookingNote({ eventId, offerId, isChanging }: BookingNoteProps) {
  const { t } = useTranslation("venueOps", { keyPrefix: "offers.terms" });
  const { t: contracts } = useTranslation("eventContracts");
  const act = useBookedAct(eventId, offerId);
  const { data: settlements } = useQuery(eventSettlementsQuery(useVenueWork().brandId, eventId));
  if (settlements?.some((each) => !isForecast(each))) return isChanging ? <Callout>{t("settled")}</Callout> : null;
  if (!act || (!isChanging && !act.offerDifferences.length)) return null;
  return (
    <Callout>
      <p>{t("booking", { action: contracts("paperwork.next.use_offer_terms") })}</p>
      <Link to={sectionAddress(eventId, "contracts", { view: "paperwork" })} className="tw:link">
        {contracts("section.views.paperwork")}
      </Link>
    </Callout>
  );
}
