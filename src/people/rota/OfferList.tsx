/*
 * Lists the offers made for a shift with their source and status, and lets managers withdraw those
 * that are still unanswered.
 */
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { usePeopleLabels } from "../usePeopleLabels";
import type { ShiftOffer } from "./rota";
import { useShiftOfferActions } from "./useShiftOfferActions";

/** Whom a shift was offered, and what they said. */
export function OfferList({
  eventId,
  offers,
  canManage,
}: {
  eventId: string;
  offers: ShiftOffer[];
  canManage: boolean;
}) {
  const { t } = usePeopleLabels();
  // Its pending input is the offer being withdrawn, so only that row's button shows that it is
  // loading.
  const { withdraw } = useShiftOfferActions(eventId);
  // The withdraw button needs both the right to manage and the status "offered"; an offer in any
  // other status is only shown.
  return (
    <RecordList>
      {offers.map((offer) => (
        <RecordRow key={offer.id} title={offer.personName} notes={t(`offerSources.${offer.source}`)}>
          <StatusBadge status={offer.status} texts="eventPeople:offerStatuses" exceptions={{ filled: "silver" }} />
          {canManage && offer.status === "offered" && (
            <Button
              size="sm"
              variant="tertiary"
              data-confirms
              isLoading={withdraw.pendingInput?.id === offer.id}
              onClick={() => withdraw.start(offer)}
            >
              {t("offers.withdraw")}
            </Button>
          )}
        </RecordRow>
      ))}
    </RecordList>
  );
}
