/** In place of an offer's id, it opens the form for one. */
export const NEW_OFFER = "new";

/** A brand's offer, or the form for one to a performer at the event. */
export const offerAddress = (brandId: string, eventId: string, offerId = NEW_OFFER): string =>
  `/brand/${brandId}/event-operations/offers?${new URLSearchParams({ event: eventId, offer: offerId })}`;
