import type { VenueHold, VenueOffer } from "../records";

interface OfferFormDialogProps {
  /** The offer that is changed; without it, one is made. */
  offer?: VenueOffer;
  /** The hold that the new offer is made from. */
  hold?: VenueHold;
  onClose: () => void;
}

export function OfferFormDialog(_: OfferFormDialogProps) {
  return null;
}
