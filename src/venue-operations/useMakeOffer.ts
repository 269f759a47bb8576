import { useNavigate } from "react-router";
import { OVER_LIST } from "@/kernel/lists/useStepBack";
import { offerAddress, type OfferStart } from "./offer-address";

/** Opens the form for an offer to a performer at an event. Whoever closes it, or the offer, is back where they were. */
export function useMakeOffer() {
  const navigate = useNavigate();
  return (brandId: string, eventId: string, offer?: OfferStart) =>
    void navigate(offerAddress(brandId, eventId), { state: { ...OVER_LIST, offer } });
}
