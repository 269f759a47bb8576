/** In place of an offer's id, it opens the form for one. */
export const NEW_OFFER = "new";

/** What is known of the performer already, as the state of the link to the form. */
export interface OfferStart {
  performer: string;
  showDate: string;
  showEndDate: string;
  currency: string;
  /** In minor units, like the deposit. */
  guarantee: number | null;
  deposit: number | null;
  depositMode: string;
  depositDue: string;
  balanceDue: string;
  agentName: string;
  agentEmail: string;
}

/** A brand's offer, or the form for one to a performer at the event. */
export const offerAddress = (brandId: string, eventId: string, offerId = NEW_OFFER): string =>
  `/brand/${brandId}/event-operations/offers?${new URLSearchParams({ event: eventId, offer: offerId })}`;
