import { useTranslation } from "react-i18next";
import { useForm } from "@/kit/form/useForm";
import { Callout } from "@/kit/status/Callout";
import type { VenueOffer } from "../work/records";

/** In a form that moves an offer to another day or space: what is held for it keeps both. */
export function HoldStaysNotice({ offer }: { offer: VenueOffer }) {
  const { t } = useTranslation("venueOps", { keyPrefix: "offers.form" });
  const { showDate, spaceId = offer.spaceId } = useForm<{ showDate: string; spaceId?: string | null }>().values;
  const hasMoved = showDate !== offer.showDate || (spaceId || null) !== offer.spaceId;
  return !!offer.spaceId && !!offer.showDate && hasMoved && <Callout iconName="warning">{t("holdStays")}</Callout>;
}
