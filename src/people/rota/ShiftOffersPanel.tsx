/*
 * Loads one page of the shifts that can be offered, and sets the people who are missing or haven't
 * answered above it. One shift id is shared by the parts: a row's button or the search for cover
 * sets it, the dialog at the end receives it, and closing clears it. The page number is part of
 * the query, so a change of page loads another answer while the one before stays on screen. The
 * right to manage is worked out once here and handed to the parts that need it.
 */
import { keepPreviousData, useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { Button } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { NotedCell } from "@/kit/table/NotedCell";
import { shiftOffersWalkthrough } from "@/kit/walkthrough/definitions/people";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { labelled } from "@/kit/values/labelled";
import type { RotaViewProps } from "./RotaSection";
import { usePeopleLabels } from "../usePeopleLabels";
import { useTeamNames } from "../useTeamNames";
import { PendingShiftRequests } from "../volunteers/PendingShiftRequests";
import { NotHereList } from "./NotHereList";
import { OfferList } from "./OfferList";
import { OfferShiftDialog } from "./OfferShiftDialog";
import { offersPageQuery, type OfferedShift } from "./rota";
import { StillComingCard } from "./StillComingCard";

/** Fills the rota's open places: who still comes, who isn't here, and which shifts can be offered. */
export function ShiftOffersPanel({ eventId, canManage: mayManage }: RotaViewProps) {
  const { t } = usePeopleLabels();
  // Counts from 1. If a later page comes back empty, it goes back one page per answer, so an empty
  // page 3 asks for page 2 next. Placeholder data is passed over, because it belongs to another
  // page.
  const [page, setPage] = useState(1);
  // An id and not a shift, because the search for cover sets it without looking the shift up on
  // the loaded page.
  const [offered, setOffered] = useState<string>();
  const offers = useQuery({ ...offersPageQuery(eventId, page), placeholderData: keepPreviousData });
  useWalkthrough(shiftOffersWalkthrough);
  // Before the first answer there are no shifts and no meta, which also keeps the button for the
  // next page locked.
  const { shifts = [], meta } = offers.data ?? {};
  // Whoever is marked as here goes at once.
  const notHere = offers.data?.notHere.filter(({ status }) => status !== "checked_in") ?? [];
  // The last shift of the last page has been filled.
  if (page > 1 && offers.data && !shifts.length && !offers.isPlaceholderData) setPage(page - 1);
  // The answer can only take the right away: without meta the prop decides, and a prop of false
  // stays false whatever the answer says.
  const canManage = mayManage && meta?.canManage !== false;

  // The pager stays on every page after the first, even if none follows, so that there is a way
  // back. Going back counts from the latest number and stops at 1, however fast it is pressed.
  return (
    <div className="tw:flex tw:flex-col tw:gap-5">
      {canManage && <PendingShiftRequests eventId={eventId} />}
      <StillComingCard {...{ eventId, canManage }} />
      {notHere.length > 0 && <NotHereList {...{ eventId, canManage }} places={notHere} onFindCover={setOffered} />}
      <Card
        data-walkthrough="em-offers-shifts"
        title={t("offers.title")}
        subtitle={t(meta?.autoSendOffers ? "offers.introAuto" : "offers.intro")}
      >
        <LoadState
          of={offers}
          loading={<LoadingPanel title={t("offers.loading")} />}
          isEmpty={() => !shifts.length}
          empty={<EmptyState title={t("offers.emptyTitle")} description={t("offers.emptyBody")} />}
        >
          {() => (
            <ul className="tw:flex tw:flex-col tw:divide-y tw:divide-line">
              {shifts.map((shift) => (
                <ShiftOfferRow key={shift.id} {...{ eventId, canManage, shift }} onOffer={() => setOffered(shift.id)} />
              ))}
            </ul>
          )}
        </LoadState>
        {(page > 1 || meta?.hasMore) && (
          <div className="tw:flex tw:items-center tw:justify-end tw:gap-3">
            <Button
              size="sm"
              variant="tertiary"
              disabled={page === 1}
              onClick={() => setPage((shown) => Math.max(1, shown - 1))}
            >
              {t("actions.previous")}
            </Button>
            {t("actions.page", { page })}
            <Button size="sm" variant="tertiary" disabled={!meta?.hasMore} onClick={() => setPage(page + 1)}>
              {t("actions.next")}
            </Button>
          </div>
        )}
      </Card>
      <OfferShiftDialog eventId={eventId} shiftId={offered} onClose={() => setOffered(undefined)} />
    </div>
  );
}

interface ShiftOfferRowProps extends RotaViewProps {
  shift: OfferedShift;
  onOffer: () => void;
}

function ShiftOfferRow({ eventId, canManage, shift, onOffer }: ShiftOfferRowProps) {
  const { t, when } = usePeopleLabels();
  const { teamLabel } = useTeamNames();
  // Leaves out the parts that are empty: a team and a zone without a role are joined by a single
  // dot. If all are empty, the name is an empty text.
  const name = [teamLabel(shift.department ?? ""), shift.role, shift.zone].filter(Boolean).join(" · ");
  // Without a name the time becomes the title, and is then left out of the notes so that it isn't
  // there twice. The button's label carries name and time, as its visible text is the same on
  // every row.
  return (
    <li className="tw:flex tw:flex-col tw:gap-2 tw:py-3">
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
        <div className="tw:min-w-0 tw:grow">
          <NotedCell notes={[name && when(shift), t("offers.openPlaces", { count: shift.openPlaces })]}>
            <strong className="tw:font-medium">{name || when(shift)}</strong>
          </NotedCell>
        </div>
        {canManage && (
          <Button
            size="sm"
            variant="tertiary"
            aria-label={labelled(t("send.title"), `${name}, ${when(shift)}`)}
            onClick={onOffer}
          >
            {t("send.title")}
          </Button>
        )}
      </div>
      {shift.offers.length > 0 && (
        <div className="tw:pl-4">
          <OfferList {...{ eventId, canManage }} offers={shift.offers} />
        </div>
      )}
    </li>
  );
}
