/*
 * Supplies the buttons for a delivery and the one dialog that check-in and decline share.
 * `gateSteps` decides which buttons appear; a press starts the matching write, and a finished gate
 * step shows a toast that can undo it. The dialog has two uses, told apart by whether a refusal is
 * remembered: with one it repeats the check-in with a reason, without one it declines a request. A
 * view has to render `dialog` along with the buttons, or neither of these can be completed.
 */
import { useState } from "react";
import { ReasonDialog } from "@/kernel/form/ReasonDialog";
import { claimFailure } from "@/kernel/form/untold-failures";
import { currentOf } from "@/kernel/lists/current-of";
import { Button } from "@/kit/actions/Button";
import { showToast } from "@/kit/popups/toast";
import { useWorkspace } from "@/workspace/useWorkspace";
import { gateSteps, isOverridable, useDeliveryActions, useDeliveryApproval, type DeliveryBooking } from "./deliveries";
import { useDeliveryLabels } from "./useDeliveryLabels";

/** The buttons that each delivery has now, and the dialog in which some of them ask for a reason. */
export function useGate(bookings: readonly DeliveryBooking[]) {
  const { t } = useDeliveryLabels();
  const { eventId, canManage } = useWorkspace();
  const { arrive, depart, noShow, undo } = useDeliveryActions(eventId);
  const decide = useDeliveryApproval(eventId);
  const [asked, setAsked] = useState<{ booking: DeliveryBooking; refusal?: string }>();

  /** `now` is the delivery as the step has left it. */
  const tell = (text: string, now: DeliveryBooking) =>
    showToast(t(text, { code: now.referenceCode }), "success", {
      action: { label: t("actions.undo"), onClick: () => undo.start(now) },
    });

  // Tries without a reason first, so that an ordinary arrival takes one press.
  async function checkIn(booking: DeliveryBooking): Promise<void> {
    try {
      tell("gate.checkedIn", await arrive({ booking }));
    } catch (failure) {
      // Only a refusal that a reason may get past opens the dialog. Other failures aren't thrown
      // on, which is why the button can ignore the promise.
      if (isOverridable(failure)) setAsked({ booking, refusal: claimFailure(failure) });
    }
  }

  // These two writes take an object around the booking, while the three added below take the
  // booking itself.
  const pending = [arrive.pendingInput?.booking, decide.pendingInput?.booking];
  // A pending write disables the buttons of its own delivery and leaves the others usable. Idle
  // writes put undefined in the list, which equals no booking's id.
  const busyIds = [...pending, depart.pendingInput, noShow.pendingInput, undo.pendingInput].map((each) => each?.id);

  function decisionsOn(booking: DeliveryBooking) {
    // Checked here as well as in `stepsOn`, because this function is also handed out on its own.
    if (!canManage || !gateSteps(booking).decide) return null;
    const disabled = busyIds.includes(booking.id);
    return (
      <>
        <Button
          size="sm"
          disabled={disabled}
          onClick={() => decide.start({ booking, decision: "approve" })}
          data-confirms
        >
          {t("gate.approve")}
        </Button>
        <Button size="sm" variant="tertiary" disabled={disabled} onClick={() => setAsked({ booking })}>
          {t("gate.decline")}
        </Button>
      </>
    );
  }

  function stepsOn(booking: DeliveryBooking) {
    const can = gateSteps(booking);
    // Returns null and not an empty fragment, so that a caller can tell when there is nothing to
    // press. `decide` is among these values, so a request with only a decision to make still gets
    // its buttons.
    if (!canManage || !Object.values(can).includes(true)) return null;
    // `as const` keeps "sm" a literal type; as a plain string it wouldn't fit a `size` that allows
    // only certain words.
    const shared = { size: "sm", disabled: busyIds.includes(booking.id), "data-confirms": true } as const;
    return (
      <>
        {decisionsOn(booking)}
        {can.checkIn && (
          <Button
            {...shared}
            variant="tertiary"
            isLoading={arrive.pendingInput?.booking.id === booking.id}
            onClick={() => void checkIn(booking)}
          >
            {t("gate.checkIn")}
          </Button>
        )}
        {can.checkOut && (
          <Button
            {...shared}
            variant="tertiary"
            onClick={() =>
              void depart(booking).then(
                (now) => tell("gate.checkedOut", now),
                () => {},
              )
            }
          >
            {t("gate.checkOut")}
          </Button>
        )}
        {can.noShow && (
          <Button
            {...shared}
            variant="tertiary"
            onClick={() =>
              void noShow(booking).then(
                (now) => tell("gate.markedNotArrived", now),
                () => {},
              )
            }
          >
            {t("gate.notArrived")}
          </Button>
        )}
        {can.undo && (
          <Button {...shared} variant="tertiary" onClick={() => undo.start(booking)}>
            {t("actions.undo")}
          </Button>
        )}
      </>
    );
  }

  // Passes the remembered booking through the current list, so that the dialog isn't tied to the
  // copy from the moment of the press. Without a booking there is no dialog.
  const booking = currentOf(bookings, asked?.booking);
  const refusal = asked?.refusal;
  const dialog = booking && (
    <ReasonDialog
      title={t(refusal ? "gate.overrideTitle" : "gate.declineTitle", { name: booking.organisation.name })}
      // Without words of the server's, the title asks enough.
      body={refusal ? refusal !== t("errors.generic") && refusal : t("gate.declineBody")}
      label={t(refusal ? "gate.overrideReason" : "gate.declineReason")}
      confirmLabel={t(refusal ? "gate.override" : "gate.decline")}
      maxLength={500}
      restsOn={booking.status}
      onConfirm={async (reason) =>
        refusal
          ? tell("gate.checkedIn", await arrive({ booking, overrideReason: reason }))
          : decide({ booking, decision: "decline", reason })
      }
      onClose={() => setAsked(undefined)}
    />
  );
  // `undo` is handed out too, since `gateSteps` gives an arrived delivery no button for it and a
  // view may want to offer it elsewhere.
  return { stepsOn, decisionsOn, undo, dialog };
}
