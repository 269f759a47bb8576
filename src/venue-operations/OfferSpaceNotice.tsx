/*
 * Reads the offer first, then, for an agreed offer with a space and a date, the calendar of its
 * days to find a hold that is still open. Such a hold gets a link to where it can be confirmed,
 * below the notice about a space that is taken.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { Callout } from "@/kit/status/Callout";
import { calendarQuery, openHoldFor } from "./calendar/calendar-items";
import { SpaceTakenNotice } from "./calendar/SpaceTakenNotice";
import { isAgreed, offerQuery } from "./offers/offers";
import type { VenueOffer } from "./work/records";

interface OfferSpaceNoticeProps {
  brandId: string;
  offerId: string;
}

/** What still stands between a performer and the space that they are offered. */
export function OfferSpaceNotice({ brandId, offerId }: OfferSpaceNoticeProps) {
  const { data: offer } = useQuery(offerQuery(brandId, offerId));
  return offer && <SpaceNotice brandId={brandId} offer={offer} />;
}

function SpaceNotice({ brandId, offer }: { brandId: string; offer: VenueOffer }) {
  const { t } = useTranslation("venueOps");
  const { spaceId, eventId, holdId, performerName: name, showDate: firstDay } = offer;
  // An offer without an end date covers one day, so its first day is the last one too.
  const lastDay = offer.showEndDate || firstDay;
  const isBooked = isAgreed(offer) && !!spaceId && !!firstDay;
  // firstDay can be missing; enabled keeps the calendar from being fetched until isBooked is true.
  const { data } = useQuery({ ...calendarQuery(brandId, firstDay, lastDay), enabled: isBooked });
  const hold = isBooked && data && openHoldFor(data, { spaceId, name, eventId, holdId });
  return (
    <>
      <SpaceTakenNotice {...{ brandId, spaceId, firstDay, lastDay, name, eventId, holdId }} />
      {hold && (
        <Callout iconName="warning">
          {t("offers.detail.holdOpen")}{" "}
          <Link to={`/brand/${brandId}/event-operations/holds?hold=${hold.id}`} className="tw:link">
            {t("holds.actions.confirm")}
          </Link>
        </Callout>
      )}
    </>
  );
}
