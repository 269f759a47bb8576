/*
 * Renders one request as a list item: what is wished for, its status, the volunteer's note and,
 * while it is pending, the buttons to approve or decline it. The wording is built from the shifts
 * named in the request, and the event's clock decides whether approving is still offered. Both
 * buttons go through the same decideRequest action, so while one answer is being saved the other
 * can't be given.
 */
import { useEventNow } from "@/artists/useEventNow";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { NamedItem } from "@/kit/layout/NamedItem";
import { labelled } from "@/kit/values/labelled";
import { useTeamWord } from "../useTeamWord";
import { useVolunteeringLabels } from "../useVolunteeringLabels";
import { useVolunteerProgrammeActions } from "./useVolunteerProgrammeActions";
import type { RequestedShift, ShiftRequest } from "./volunteering";

interface ShiftRequestItemProps {
  eventId: string;
  request: ShiftRequest;
  /** In a list of several people's wishes. */
  showName?: boolean;
  /**
   * Needed for the buttons, but not enough: the request must also be pending. The rest of the item
   * looks the same without it.
   */
  canManage: boolean;
}

/** A volunteer's wish to drop a shift or to swap it, with the answers to it. */
export function ShiftRequestItem({ eventId, request, showName = false, canManage }: ShiftRequestItemProps) {
  const { t, shiftTimes } = useVolunteeringLabels();
  const teamWord = useTeamWord();
  const { decideRequest } = useVolunteerProgrammeActions(eventId);
  const { kind, status, note, volunteerName } = request;
  // Approving is withdrawn as soon as either shift has started, the one given up or the one wanted
  // in return, and a start at exactly this moment counts. Declining stays possible. The times are
  // compared as they stand, so `startsAt` and this value must have a form that sorts by time.
  const now = useEventNow();
  // Hours that were worked would go with it.
  const isTooLate = [request.shift, request.swapShift].some((shift) => shift?.startsAt && shift.startsAt <= now);
  // Names the shift by its team, or by its role if the team has no word, followed by its times. A
  // part that is missing is left out together with its comma.
  const named = (shift: RequestedShift | null) =>
    shift
      ? [teamWord(shift.department) || shift.role, shiftTimes(shift.startsAt, shift.endsAt)].filter(Boolean).join(", ")
      : "";
  const wish = { shift: named(request.shift), swap: named(request.swapShift) };
  // Every kind other than "drop" is worded as a swap.
  const text = t(kind === "drop" ? "requests.drop" : "requests.swap", wish);
  return (
    <NamedItem
      as="li"
      aria-label={showName ? labelled(volunteerName, text) : text}
      className="tw:flex tw:flex-col tw:gap-2 tw:py-3"
    >
      <div className="tw:flex tw:flex-wrap tw:items-start tw:justify-between tw:gap-2">
        <div className="tw:min-w-0 tw:wrap-anywhere">
          {showName && <strong className="tw:block tw:font-medium">{volunteerName}</strong>}
          {text}
        </div>
        <StatusBadge status={status} texts="eventVolunteering:requests.status" exceptions={{ approved: "silver" }} />
      </div>
      {note && (
        <p className="tw:wrap-anywhere tw:text-ink-soft">
          <q>{note}</q>
        </p>
      )}
      {status === "pending" && canManage && (
        <div className="tw:flex tw:gap-2">
          {!isTooLate && (
            <Button
              size="sm"
              data-confirms
              isLoading={decideRequest.isPending}
              onClick={() => decideRequest.start({ request, decision: "approve" })}
            >
              {t("requests.approve")}
            </Button>
          )}
          <Button
            size="sm"
            variant="tertiary"
            data-confirms
            disabled={decideRequest.isPending}
            onClick={() => decideRequest.start({ request, decision: "decline" })}
          >
            {t("requests.decline")}
          </Button>
        </div>
      )}
    </NamedItem>
  );
}
