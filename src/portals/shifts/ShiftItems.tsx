import { useState, type ReactNode } from "react";
import { fileAddress } from "@/kernel/api/file-address";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { NamedItem } from "@/kit/layout/NamedItem";
import type { MyOffer, MyPlace } from "@/people/my-shifts-api";
import { usePeopleLabels } from "@/people/usePeopleLabels";
import { useTeamWord } from "@/people/useTeamWord";
import { ShiftNotes } from "./ShiftNotes";
import { useMyShiftsActions } from "./useMyShiftsActions";

function ShiftLine({ shift, badge }: { shift: MyOffer | MyPlace; badge?: ReactNode }) {
  const { when } = usePeopleLabels();
  const teamWord = useTeamWord();
  return (
    <div className="tw:flex tw:items-start tw:justify-between tw:gap-3">
      <span className="tw:min-w-0 tw:wrap-anywhere">
        <span className="tw:font-medium">{when(shift)}</span>
        <span className="tw:block tw:text-sm tw:text-ink-soft">
          {[shift.eventName, teamWord(shift.department), shift.role, shift.zone].filter(Boolean).join(" · ")}
        </span>
        <ShiftNotes shift={shift} />
      </span>
      {badge}
    </div>
  );
}

/** A shift that somebody can take, as long as nobody else has. */
export function OfferItem({ token, offer }: { token: string; offer: MyOffer }) {
  const { t, when } = usePeopleLabels();
  const { accept, decline } = useMyShiftsActions(token);
  const [isAgeConfirmed, setAgeConfirmed] = useState(false);
  const { id, status, allowedActions, needsAgeConfirmation, minAge } = offer;
  const canAccept = allowedActions.includes("accept");
  const asksForAge = needsAgeConfirmation && minAge !== null;
  return (
    <NamedItem
      as="li"
      aria-label={when(offer)}
      className="tw:flex tw:flex-col tw:gap-3 tw:py-3 tw:first:pt-0 tw:last:pb-0"
    >
      <ShiftLine
        shift={offer}
        badge={
          !canAccept && (
            <Badge
              size="small"
              variant={status === "accepted" ? "success" : "silver"}
              text={t(`mine.offerStatuses.${status}`, status)}
            />
          )
        }
      />
      {canAccept && (
        <>
          {asksForAge && (
            <TwCheckbox
              label={t("mine.confirmAge", { age: minAge })}
              checked={isAgeConfirmed}
              onChange={({ target }) => setAgeConfirmed(target.checked)}
            />
          )}
          <div className="tw:flex tw:flex-wrap tw:gap-2">
            <Button
              size="lg"
              disabled={asksForAge && !isAgeConfirmed}
              isLoading={accept.isPending}
              onClick={() => accept.start({ offerId: id, isAgeConfirmed })}
            >
              {t("mine.accept")}
            </Button>
            <Button size="lg" variant="tertiary" isLoading={decline.isPending} onClick={() => decline.start(offer)}>
              {t("mine.decline")}
            </Button>
          </div>
        </>
      )}
      {decline.dialog}
    </NamedItem>
  );
}

/** A shift that somebody is on, and whether they come. */
export function PlaceItem({ token, place }: { token: string; place: MyPlace }) {
  const { t, when } = usePeopleLabels();
  const { answer } = useMyShiftsActions(token);
  const { status, allowedActions, stillComing } = place;
  const calendar = fileAddress(place.calendarUrl);
  const mayConfirm = allowedActions.includes("yes");
  const isAsked = mayConfirm && !!stillComing.askedAt && !stillComing.answer;
  // Once the shift has begun, nothing is left to confirm.
  const hasState = status !== "invited" || mayConfirm;
  const isAnswering = (said: string) => answer.pendingInput?.answer === said;
  return (
    <NamedItem
      as="li"
      aria-label={when(place)}
      className="tw:flex tw:flex-col tw:gap-3 tw:py-3 tw:first:pt-0 tw:last:pb-0"
    >
      <ShiftLine
        shift={place}
        badge={
          hasState && (
            <Badge
              size="small"
              variant={status === "invited" ? "pending" : "success"}
              text={t([`mine.placeStatuses.${status}`, "mine.placeStatuses.confirmed"])}
            />
          )
        }
      />
      {isAsked && <p>{t("mine.stillComingQuestion")}</p>}
      {stillComing.answer === "yes" && <p className="tw:text-ink-soft">{t("mine.saidYes")}</p>}
      {(allowedActions.length > 0 || calendar) && (
        <div className="tw:flex tw:flex-wrap tw:gap-2">
          {mayConfirm && (
            <Button size="lg" isLoading={isAnswering("yes")} onClick={() => answer.start({ place, answer: "yes" })}>
              {t(isAsked ? "mine.yesComing" : "mine.confirmPlace")}
            </Button>
          )}
          {allowedActions.includes("no") && (
            <Button
              size="lg"
              variant="tertiary"
              isLoading={isAnswering("no")}
              onClick={() => answer.start({ place, answer: "no" })}
            >
              {t("mine.cannotCome")}
            </Button>
          )}
          {calendar && (
            <Button as="a" href={calendar} size="lg" variant="tertiary">
              {t("mine.addToCalendar")}
            </Button>
          )}
        </div>
      )}
      {answer.dialog}
    </NamedItem>
  );
}
