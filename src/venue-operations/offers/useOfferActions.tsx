/*
 * Works out which actions an offer allows and runs them. `actionsOf` builds the list from the
 * offer's status, the right to edit and the settlements of its event; pressing an action either
 * starts a step, which may ask a question first, or opens one of the dialogs. Which dialog is
 * open, and for which offer, is shared state of the hook. The caller has to render the returned
 * `dialogs` too, or neither questions nor forms appear.
 */
import { useQuery, useQueryClient } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { toDayText } from "@/kernel/format/dates";
import { useFormat } from "@/kernel/format/useFormat";
import type { Action } from "@/kit/actions/Actions";
import { sentences } from "@/kit/values/sentences";
import { EventOffNotice } from "@/workspace/EventOffNotice";
import type { VenueOffer, VenueSettlement } from "../work/records";
import { calendarQuery, othersConfirmed } from "../calendar/calendar-items";
import { OfferSpaceNotice } from "../OfferSpaceNotice";
import { NewSettlementDialog } from "../settlements/NewSettlementDialog";
import { isForecast } from "../settlements/settlements";
import { useVenueWork, useVenueWrite } from "../work/venue-work";
import { isAgreed, isOpen, offerQuery, takeStep, type OfferStep } from "./offers";
import { OfferFormDialog } from "./OfferFormDialog";
import { OfferTermsDialog } from "./OfferTermsDialog";
import { TemplateDialog } from "./TemplateDialog";

/**
 * The order here is the order of the buttons. A status that is missing, such as "contracted" or
 * "declined", has no next step, and "send" after the first time means sending again.
 */
const STEPS: Partial<Record<string, OfferStep[]>> = {
  draft: ["send"],
  sent: ["accept", "decline", "send"],
  countered: ["accept", "decline", "send"],
  accepted: ["contract"],
  // Some answer a day late.
  expired: ["accept"],
};

/** What can be done with an offer, the likeliest first, and the dialogs for it. */
export function useOfferActions() {
  const { t } = useTranslation("venueOps");
  const { and } = useFormat();
  const { brandId, canEdit } = useVenueWork();
  const client = useQueryClient();
  // One value for all four dialogs, so opening one replaces another.
  const [opened, setOpened] = useState<{ dialog: "edit" | "terms" | "template" | "settle"; offer: VenueOffer }>();
  const onClose = () => setOpened(undefined);

  const step = useVenueWrite({
    write: ({ offer, name }: { offer: VenueOffer; name: OfferStep; takers?: string[] }, attempt) =>
      takeStep(brandId, offer, name, attempt),
    success: (_, { name }) => t(`offers.done.${name}`),
    // Returning nothing starts the step without a question. That is the case for "contract" and
    // for "accept" when nobody else has the space.
    confirm({ offer, name, takers = [] }) {
      const { performerName: performer, agentEmail: email } = offer;
      if (name === "send")
        return {
          title: t("offers.sendTitle", { performer }),
          message: (
            <div className="tw:flex tw:flex-col tw:gap-3">
              <EventOffNotice eventId={offer.eventId} />
              <p>{email ? t("offers.sendTo", { email }) : t("offers.sendYourself")}</p>
              <OfferSpaceNotice brandId={brandId} offerId={offer.id} />
            </div>
          ),
          confirmLabel: t("offers.actions.send"),
        };
      if (name === "accept" && takers.length)
        return {
          title: t("offers.acceptTitle", { performer }),
          message: t("spaces.taken", { names: and(takers) }),
          confirmLabel: t("offers.actions.accept"),
        };
      if (name === "decline")
        return {
          title: t("offers.declineTitle", { performer }),
          message: t("offers.declineBody"),
          confirmLabel: t("offers.actions.decline"),
          tone: "danger",
        };
      // The text depends on how far the offer got: an agreed one repeats its cancellation terms, a
      // draft and an unanswered one each have their own sentence.
      if (name === "withdraw")
        return {
          title: t("offers.withdrawTitle", { performer }),
          message: isAgreed(offer) ? (
            <div className="tw:flex tw:flex-col tw:gap-3">
              <p>{t("offers.withdrawAgreed")}</p>
              {offer.cancellationTerms && (
                <p className="tw:font-medium tw:wrap-anywhere tw:whitespace-pre-line">{offer.cancellationTerms}</p>
              )}
              {(offer.eventId || offer.spaceId) && (
                <p>{sentences(!!offer.eventId && t("offers.withdrawCost"), t("offers.withdrawRest"))}</p>
              )}
            </div>
          ) : (
            t(offer.status === "draft" ? "offers.withdrawDraft" : "offers.withdrawBody")
          ),
          confirmLabel: t("offers.actions.withdraw"),
          tone: "danger",
        };
    },
  });

  /** Asks first where the space was given to somebody else while the performer thought about it. */
  async function accept(offer: VenueOffer): Promise<void> {
    // An offer without a last day is for one day, so the first day stands for both.
    const { spaceId, eventId, holdId, performerName: name, showDate: firstDay, showEndDate } = offer;
    // A stale time of 0 makes the cache fetch again, because an older calendar could lack the very
    // confirmation that is looked for.
    const query = { ...calendarQuery(brandId, firstDay, showEndDate || firstDay), staleTime: 0 };
    // A calendar that can't be loaded, or an offer without a space or a day, leads to no takers,
    // and the step then starts without a question.
    const calendar = spaceId && firstDay && (await client.fetchQuery(query).catch(() => undefined));
    // The offer's name, event and hold go along, so that its own entries can be told from those of
    // others.
    const takers = calendar ? othersConfirmed(calendar, { spaceId, name, eventId, holdId }) : [];
    step.start({ offer, name: "accept", takers });
  }

  /** A show that is settled leads to what it came to. */
  function settlingOf(offer: VenueOffer, settlements?: VenueSettlement[]): Action[] {
    const { eventId, performerName } = offer;
    // Until they are known, a show might be settled twice.
    if (!isAgreed(offer) || !eventId || !settlements) return [];
    // Days are compared as text, which works for year-month-day: "2026-11-17" comes after
    // "2026-11-16". A show of today is no longer to come. Until its day a forecast counts as its
    // settlement; from that day on only a real one does.
    const isStillToCome = offer.showDate > toDayText(new Date());
    // Without an offer, all who played were settled together.
    const own = settlements.find(
      (each) => (!each.performerName || each.performerName === performerName) && (isStillToCome || !isForecast(each)),
    );
    // Comes before the check for `canEdit`, so those who may only read get the link as well.
    if (own)
      return [
        { label: t("settlements.open"), to: `/brand/${brandId}/event-operations/settlements?settlement=${own.id}` },
      ];
    return canEdit && !isStillToCome
      ? [{ label: t("offers.detail.settle"), onClick: () => setOpened({ dialog: "settle", offer }) }]
      : [];
  }

  /** What was agreed can be taken back until the show is settled. */
  function mayWithdraw(offer: VenueOffer, settlements?: VenueSettlement[]): boolean {
    // Declined, expired and withdrawn offers are neither agreed nor open, so they can't be
    // withdrawn.
    if (!isAgreed(offer)) return isOpen(offer);
    // While the settlements are unknown the comparison gives false and the action stays hidden. An
    // empty list passes, as does one with forecasts only.
    return !offer.eventId || settlements?.every(isForecast) === true;
  }

  /** What rests on how its event was settled comes only with those `settlements`. */
  function actionsOf(offer: VenueOffer, settlements?: VenueSettlement[]): Action[] {
    if (!canEdit) return settlingOf(offer, settlements);
    const open = (dialog: NonNullable<typeof opened>["dialog"]) => () => setOpened({ dialog, offer });
    const isSent = offer.status !== "draft";
    // Waiting is shown on the one button whose step is under way for this very offer, as the hook
    // may serve a whole list.
    const actionFor = (name: OfferStep): Action => ({
      label: t(`offers.actions.${name}`),
      ...(name === "send" && isSent && { label: t("common:resend"), isFolded: true }),
      ...(name === "withdraw" && { variant: "danger", isFolded: true }),
      isLoading: step.pendingInput?.offer.id === offer.id && step.pendingInput.name === name,
      // Accepting takes the way round by the calendar; the other steps start directly.
      onClick: () => (name === "accept" ? void accept(offer) : step.start({ offer, name })),
    });
    // Sending again needs an agent's address. A draft can do without, and its question then says
    // that the offer has to be passed on by the user.
    return [
      ...settlingOf(offer, settlements),
      ...(STEPS[offer.status] ?? []).filter((name) => name !== "send" || !isSent || offer.agentEmail).map(actionFor),
      ...(isOpen(offer) || isAgreed(offer) ? [{ label: t("shared.edit"), onClick: open("edit") }] : []),
      ...(isAgreed(offer) ? [{ label: t("offers.actions.terms"), onClick: open("terms") }] : []),
      { label: t("offers.actions.saveTemplate"), onClick: open("template") },
      ...(mayWithdraw(offer, settlements) ? [actionFor("withdraw")] : []),
    ];
  }

  // Reads the offer anew for the open dialog and uses the one that was clicked until the answer is
  // there. With no dialog open the query is off, so the empty id isn't asked for.
  const { data: offer = opened?.offer } = useQuery({
    ...offerQuery(brandId, opened?.offer.id ?? ""),
    enabled: !!opened,
  });
  const dialogs = (
    <>
      {step.dialog}
      {opened?.dialog === "edit" && <OfferFormDialog offer={offer} onClose={onClose} />}
      {opened?.dialog === "terms" && <OfferTermsDialog offer={offer ?? opened.offer} onClose={onClose} />}
      {opened?.dialog === "template" && <TemplateDialog offer={offer} onClose={onClose} />}
      {opened?.dialog === "settle" && (
        <NewSettlementDialog eventId={offer?.eventId ?? undefined} offerId={offer?.id} onClose={onClose} />
      )}
    </>
  );
  return { actionsOf, dialogs };
}
