/*
 * Turns a hold into the list of actions that its status, its rank and the user's rights allow, and
 * renders whatever dialog an action opens. Release and giving the date away are writes with their
 * own confirmation; the other actions put a dialog's name and the hold into shared state. A caller
 * needs both returned parts, because without the dialogs the actions would show nothing.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { whenWanted } from "@/kernel/when-wanted";
import type { Action } from "@/kit/actions/Actions";
import { parseUtc } from "@/kit/values/parse-utc";
import { sentences } from "@/kit/values/sentences";
import type { VenueHold } from "../work/records";
import { useVenueWork, useVenueWrite } from "../work/venue-work";
import { ChallengeHoldDialog, ConfirmHoldDialog } from "./decision-dialogs";
import { HoldFormDialog } from "./HoldFormDialog";
import { decide, holdQuery } from "./holds";
import { useGiveDate } from "./useGiveDate";
import { useHoldTexts } from "./useHoldTexts";

/**
 * The dynamic import leaves the offer form out of the initial load of this module.
 */
const OfferFormDialog = whenWanted(async () => (await import("../offers/OfferFormDialog")).OfferFormDialog);

/**
 * The keys are the names that open accepts, and each component gets the same two props, hold and
 * onClose.
 */
const DIALOGS = {
  confirm: ConfirmHoldDialog,
  challenge: ChallengeHoldDialog,
  edit: HoldFormDialog,
  offer: OfferFormDialog,
};

/** What can be done with a hold, the likeliest first, and the dialogs for it. */
export function useHoldActions() {
  const { t } = useTranslation("venueOps");
  const { brandId, canEdit } = useVenueWork();
  const { namesOf } = useHoldTexts();
  // Keeps the hold together with the dialog's name, as one hook serves a whole table of holds.
  // Undefined means that no dialog is open.
  const [opened, setOpened] = useState<{ dialog: keyof typeof DIALOGS; hold: VenueHold }>();
  const release = useVenueWrite({
    // Sends the version of the hold that the user saw, so the request says which state was meant
    // to be released.
    write: (hold: VenueHold, attempt) => decide(brandId, hold, "release", { version: hold.version }, attempt),
    success: t("holds.released"),
    // The sentence about the event appears only if the hold has one, and the last sentence depends
    // on the rank: 1 takes "tell", 2 and above take "tellBoth".
    confirm: (hold) => ({
      title: t("holds.decision.release.title", namesOf(hold)),
      message: (
        <>
          <p>
            {sentences(
              t("holds.decision.release.explain", namesOf(hold)),
              !!hold.eventId && t("holds.eventLoses"),
              t(`holds.decision.release.${hold.rank > 1 ? "tellBoth" : "tell"}`, namesOf(hold)),
            )}
          </p>
          <p className="tw:mt-2">{t("holds.decision.release.warning")}</p>
        </>
      ),
      confirmLabel: t("holds.decision.release.action"),
      tone: "danger",
    }),
  });

  const giveDate = useGiveDate();

  function actionsOf(hold: VenueHold): Action[] {
    const { status, rank, respondBy, challengerName: challenger } = hold;
    // A status outside these three, or a user without the right to edit, gets no actions at all.
    if (!canEdit || !["hold", "challenged", "confirmed"].includes(status)) return [];
    const open = (dialog: keyof typeof DIALOGS) => () => setOpened({ dialog, hold });
    // The deadline itself counts as over: with respondBy at 10:00 UTC, 09:59 is still in time and
    // 10:00 is not. A challenge without respondBy is never overdue.
    const isOverdue = status === "challenged" && !!respondBy && parseUtc(respondBy).getTime() <= Date.now();
    // Whoever let the time run out can only give the date away, if the platform says to whom.
    const toConfirm =
      isOverdue && challenger
        ? { label: t("attention.takeDate", { challenger }), onClick: () => giveDate.start(hold) }
        : { label: t("holds.actions.confirm"), onClick: open("confirm") };
    // The order matters, as the drawer makes the first entry its main button. A hold of rank 2
    // gets confirm, challenge, offer, edit, release; at rank 1 challenge is left out; a confirmed
    // one starts with the offer.
    return [
      ...(status === "confirmed" ? [] : [toConfirm]),
      ...(status === "hold" && rank > 1 ? [{ label: t("holds.actions.challenge"), onClick: open("challenge") }] : []),
      { label: t("holds.actions.makeOffer"), onClick: open("offer") },
      { label: t("shared.edit"), onClick: open("edit") },
      { label: t("holds.actions.release"), variant: "danger", onClick: () => release.start(hold) },
    ];
  }

  const Dialog = opened && DIALOGS[opened.dialog];
  // A decision is for what the user saw; a form tells by itself what has changed since.
  const isEditing = opened?.dialog === "edit";
  // Fetches only while editing, when a hold is always opened, so the blank id is never asked for.
  // Until it answers, the form gets the hold as it was when pressed.
  const { data: current } = useQuery({ ...holdQuery(brandId, opened?.hold.id ?? ""), enabled: isEditing });
  const dialogs = (
    <>
      {release.dialog}
      {giveDate.dialog}
      {Dialog && <Dialog hold={(isEditing && current) || opened.hold} onClose={() => setOpened(undefined)} />}
    </>
  );
  return { actionsOf, dialogs };
}
