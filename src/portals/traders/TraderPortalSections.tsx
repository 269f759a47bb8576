/*
 * Chooses which cards about a trader's place to show, and holds the two smaller ones itself:
 * asking for another pitch, and giving up a date. TraderPortalSections looks at the trader's
 * standing and at what the page contains; a card is drawn where its part was sent. The cards write
 * through actions made from the token and read the result from the page they are given next. Each
 * button or form here is also held back on a read-only page.
 */
import { useTranslation } from "react-i18next";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { Button } from "@/kit/actions/Button";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { TextAreaField } from "@/kit/form/fields";
import { Card } from "@/kit/layout/Card";
import { Callout } from "@/kit/status/Callout";
import { isTrading } from "@/site/traders";
import { useTraderLabels } from "@/site/useTraderLabels";
import type { TraderCardProps } from "./trader-link";
import { TraderListingCard } from "./TraderListingCard";
import { TraderPitchCard } from "./TraderPitchCard";
import { TraderTakingsCard } from "./TraderTakingsCard";
import { TraderVehiclesCard } from "./TraderVehiclesCard";
import { useTraderPortalActions } from "./useTraderPortalActions";

/** Their place at the event, and all that comes with it. */
export function TraderPortalSections({ token, page }: TraderCardProps) {
  // Pitch, move, vehicles and takings need a place at the event. Dates and listing don't depend on
  // it, so somebody who still waits for an answer can see them.
  const approved = isTrading(page.trader);
  // An empty list of vehicles still shows its card, as the first one is booked there, whereas null
  // hides it. Dates need at least two entries: a single one would only repeat the event in the
  // header.
  const { yourPitch, pitchMove, canAskToMove, dates, vehicles, listing, takings } = page;
  return (
    <>
      {approved && yourPitch && <TraderPitchCard pitch={yourPitch} />}
      {approved && (pitchMove || canAskToMove) && <TraderMoveCard token={token} page={page} />}
      {dates.length > 1 && <TraderDatesCard token={token} page={page} />}
      {approved && vehicles && <TraderVehiclesCard token={token} page={page} vehicles={vehicles} />}
      {listing && <TraderListingCard token={token} listing={listing} readOnly={page.readOnly} />}
      {approved && takings && <TraderTakingsCard token={token} page={page} declared={takings.declared} />}
    </>
  );
}

/**
 * Shown for a request already made, for the right to make one, or for both, so the callout and the
 * form can stand together. An answered request stays readable after the form is gone.
 */
function TraderMoveCard({ token, page: { pitchMove, canAskToMove, readOnly } }: TraderCardProps) {
  // These keys come from another namespace than the ones in the dates card, although both begin
  // with "portal".
  const { t } = useTranslation("eventSitePlan");
  const { askToMove, withdrawMove } = useTraderPortalActions(token);
  // False without a request, so the withdraw button, which needs the request's id, is drawn only
  // when there is one. An answered request gets the text for its status, or the general one if
  // that status has no text; a note is shown in place of the reason.
  const isOpen = pitchMove?.status === "open";
  return (
    <Card title={t("portal.title")} contentClassName="tw:flex tw:flex-col tw:items-start tw:gap-4">
      {pitchMove && (
        <Callout className="tw:w-full">
          <p className="tw:font-medium">
            {isOpen ? t("portal.waiting") : t([`moves.states.${pitchMove.status}`, "moves.states.other"])}
          </p>
          <p className="tw:whitespace-pre-line tw:wrap-anywhere">{pitchMove.note || pitchMove.reason}</p>
        </Callout>
      )}
      {isOpen && !readOnly && (
        <Button
          variant="tertiary"
          isLoading={withdrawMove.isPending}
          onClick={() => withdrawMove.start(pitchMove.id)}
          data-confirms
        >
          {t("portal.withdraw")}
        </Button>
      )}
      {canAskToMove && !readOnly && (
        <Form
          draftName="move"
          className="tw:w-full"
          initialValues={{ reason: "" }}
          onSubmit={({ reason }) => askToMove(reason.trim())}
        >
          {({ isDirty }) => (
            <>
              <TextAreaField
                name="reason"
                label={t("portal.reason")}
                hint={t("portal.body")}
                rows={1}
                autoResize
                required
                maxLength={1000}
              />
              {isDirty && <SubmitButton variant="tertiary">{t("portal.send")}</SubmitButton>}
            </>
          )}
        </Form>
      )}
    </Card>
  );
}

function TraderDatesCard({ token, page: { dates, readOnly } }: TraderCardProps) {
  const { t, day } = useTraderLabels();
  // Starting a withdrawal opens the dialog at the end of the card, so that must stay drawn. The
  // pending input is compared by identity: start has to be given the very object from the list, or
  // its button wouldn't show that it is busy.
  const { withdrawDate } = useTraderPortalActions(token);
  return (
    <Card title={t("portal.dates.title")} subtitle={t("portal.dates.hint")}>
      <RecordList>
        {dates.map((date) => (
          <RecordRow
            key={date.salesVendorId}
            title={[day(date.date), date.eventName].filter(Boolean).join(" · ")}
            notes={[
              t([`portal.dates.status.${date.status}`, "portal.dates.status.waiting"]),
              date.pitchCode && t("portal.pitch.code", { code: date.pitchCode }),
            ]}
          >
            {date.canWithdraw && !readOnly && (
              <Button
                size="sm"
                variant="tertiary"
                isLoading={withdrawDate.pendingInput === date}
                onClick={() => withdrawDate.start(date)}
              >
                {t("portal.dates.withdraw")}
              </Button>
            )}
          </RecordRow>
        ))}
      </RecordList>
      {withdrawDate.dialog}
    </Card>
  );
}
