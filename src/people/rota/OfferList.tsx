import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { NotedCell } from "@/kit/table/NotedCell";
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
  const { withdraw } = useShiftOfferActions(eventId);
  return (
    <ul className="tw:flex tw:flex-col tw:divide-y tw:divide-line">
      {offers.map((offer) => (
        <li key={offer.id} className="tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:py-2">
          <div className="tw:min-w-0 tw:grow">
            <NotedCell notes={t(`offerSources.${offer.source}`)}>{offer.personName}</NotedCell>
          </div>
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
        </li>
      ))}
    </ul>
  );
}
