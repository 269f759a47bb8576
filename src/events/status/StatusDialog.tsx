/*
 * Renders the dialog that belongs to the current step of a status change. The step comes from
 * outside, and the dialogs answer through the actions: closing clears the step, confirming calls
 * the matching action. Postponing takes two steps, the form and then a confirmation that carries
 * the form's edit. The confirmations share one frame and differ in their texts and in what they
 * call.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { CLIENT_SUPPORT_EMAIL } from "@/kernel/support";
import { ConfirmModal } from "@/kit/dialogs/ConfirmModal";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { isEventPublished, type Event } from "@/kernel/events/event";
import { PostponeDialog } from "./PostponeDialog";
import type { StatusActions, StatusStep } from "./useEventStatusActions";

/** The dialog of one step of the status actions. */
export function StatusDialog({ event, step, actions }: { event: Event; step: StatusStep; actions: StatusActions }) {
  const { t } = useTranslation("events", { keyPrefix: "statusActions" });
  // Used by the reinstate step only, but declared up here because hooks must run in the same order
  // on every render, whichever case is taken.
  const [invalidateResaleInvites, setInvalidateResaleInvites] = useState(false);
  const onClose = () => actions.setStep(null);
  // isOpen is fixed at true, since the dialog closes by the step being cleared and not by this
  // prop. The arguments are translation keys, not finished texts.
  const frame = (title: string, confirmLabel: string) => ({
    isOpen: true,
    isLoading: actions.isLoading,
    title: t(title),
    confirmLabel: t(confirmLabel),
    onClose,
  });

  // Switching on the name also narrows the type, which is what makes step.values available in the
  // "confirmPostpone" case.
  switch (step.name) {
    // The extra warning appears only for events connected to Stripe.
    case "cancel":
      return (
        <ConfirmModal
          {...frame("cancelTitle", "cancelEvent")}
          cancelLabel={t("keepEvent")}
          tone="danger"
          onConfirm={actions.cancel}
        >
          <p>{t("cancelWarning")}</p>
          {event.flagIsStripeConnected && <p className="tw:mt-2">{t("cancelStripeWarning")}</p>}
        </ConfirmModal>
      );
    // The checkbox starts unticked, and its state is passed along when the confirm button is
    // pressed.
    case "reinstate":
      return (
        <ConfirmModal
          {...frame("reinstateEvent", "reinstateConfirm")}
          onConfirm={() => actions.reinstate(invalidateResaleInvites)}
        >
          <p className="tw:mb-4">{t("reinstateWarning")}</p>
          <TwCheckbox
            label={t("invalidateResaleInvitations")}
            checked={invalidateResaleInvites}
            onChange={({ target }) => setInvalidateResaleInvites(target.checked)}
          />
        </ConfirmModal>
      );
    // Submitting the form doesn't postpone yet: the edit is stored in the next step, which
    // replaces this form with the confirmation.
    case "postpone":
      return (
        <PostponeDialog
          event={event}
          onSubmit={(values) => actions.setStep({ name: "confirmPostpone", values })}
          onClose={onClose}
        />
      );
    // Hands on exactly what the form submitted. The wording depends on whether the event is
    // already postponed: updating a postponement or making a first one.
    case "confirmPostpone":
      return (
        <ConfirmModal
          {...(event.flagPostponed
            ? frame("updatePostponementTitle", "updatePostponementConfirm")
            : frame("postponeTitle", "postponeConfirm"))}
          onConfirm={() => actions.postpone(step.values)}
        >
          {t("postponeUpdateDatesContent", { email: CLIENT_SUPPORT_EMAIL })}
        </ConfirmModal>
      );
    // The text differs for published and unpublished events, so it has to be chosen from the event
    // as it is now.
    case "removePostponed":
      return (
        <ConfirmModal
          {...frame("removePostponedStatusTitle", "removePostponedStatus")}
          onConfirm={actions.removePostponed}
        >
          {t(isEventPublished(event) ? "removePostponedContentVisible" : "removePostponedContentHidden")}
        </ConfirmModal>
      );
    case "disclose":
      return (
        <ConfirmModal {...frame("discloseEventDateTitle", "discloseConfirm")} onConfirm={actions.disclose}>
          {t("discloseWarning")}
        </ConfirmModal>
      );
  }
}
