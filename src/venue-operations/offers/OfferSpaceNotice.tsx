/*
 * Feeds an offer's days and performer name to SpaceTakenNotice; the named props override the
 * spread.
 */
import { SpaceTakenNotice } from "../calendar/SpaceTakenNotice";
import type { VenueOffer } from "../work/records";

export const OfferSpaceNotice = ({ offer }: { offer: VenueOffer }) => (
  <SpaceTakenNotice {...offer} firstDay={offer.showDate} lastDay={offer.showEndDate} name={offer.performerName} />
);
