/*
 * Asks how many minutes a flight is late or early and moves its pickup by as many. The quick
 * buttons and the typed figure share one text, from which `signedMinutes` and the checkbox make
 * the shift that both the preview and the save use. The dialog closes once the move has succeeded;
 * after a failure it stays open and tells why.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { FigureInput } from "@/kernel/form/FigureInput";
import { useAsSeen } from "@/kernel/form/useAsSeen";
import { claimFailure } from "@/kernel/form/untold-failures";
import { useFormat } from "@/kernel/format/useFormat";
import { shiftClock } from "@/kernel/format/wall-clock";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { FormControl } from "@/kit/form/FormControl";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { Callout } from "@/kit/status/Callout";
import { describeLogisticsFailure } from "@/workspace/describe-failure";
import type { Pickup } from "./ground-day";
import { signedMinutes } from "./plan";
import type { GroundTransport } from "./useGroundTransport";

/**
 * Minutes that can be set with one tap. The field below the buttons takes other figures too.
 */
const QUICK = [15, 30, 45, 60, 90, 120];

interface FlightLateDialogProps {
  /** The dialog is open while there is one. */
  pickup: Pickup | null;
  onMove: GroundTransport["flightLate"];
  onClose: () => void;
}

/** Moves a pickup with its flight. */
export const FlightLateDialog = ({ pickup, ...rest }: FlightLateDialogProps) =>
  pickup && <OpenDialog key={pickup.id} pickup={pickup} {...rest} />;

/**
 * Mounted anew for each pickup id, so minutes, checkbox and error start empty when another pickup
 * is opened. A refresh of the same pickup keeps what was typed.
 */
function OpenDialog({ pickup: current, onMove, onClose }: FlightLateDialogProps & { pickup: Pickup }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "groundTransport.planner" });
  const { t: common } = useTranslation("eventManagement", { keyPrefix: "logistics" });
  const [typed, setTyped] = useState("");
  const [isEarly, setEarly] = useState(false);
  const [error, setError] = useState("");
  // The text is made of the two times that the shift starts from, so these are what the hook can
  // compare between the seen row and the current one. All below reads `pickup`, not `current`, and
  // `move` tells the hook when a save has failed.
  const { row: pickup, onFailure } = useAsSeen(current, ({ pickupAt, arrivesAt }) => `${pickupAt} ${arrivesAt}`);
  const minutes = signedMinutes(typed, isEarly);
  // Where the preview starts: from 18:40, a shift of 30 minutes shows 19:10. Without a pickup time
  // the arrival is taken, and with neither there is no preview.
  const from = pickup.pickupAt ?? pickup.arrivesAt;
  const { clock } = useFormat();
  const flight = pickup.flightNumber || t("theFlight");
  const { arrivesAt, scheduledArrivalAt } = pickup;
  // The minutes come on top of a delay that is known.
  const isKnownLate = !!scheduledArrivalAt && !!arrivesAt && arrivesAt !== scheduledArrivalAt;

  async function move() {
    // Repeats the check for minutes that disables the button, and also stops for a pickup that has
    // no version to save against.
    if (!minutes || pickup.version === null) return;
    // Takes away the message of an earlier try, which would otherwise stand there while the new
    // one is running.
    setError("");
    try {
      await onMove({ pickup, minutes });
      onClose();
    } catch (failure) {
      onFailure(failure);
      // The failure is described here only if `claimFailure` has no text for it.
      setError(claimFailure(failure) ?? describeLogisticsFailure(failure));
    }
  }

  // The title gives the arrival time only if it differs from the timetable: scheduled for 18:00
  // and arriving at 18:25, it names 18:25. With equal times, or one of them missing, it names the
  // flight alone.
  return (
    <BaseModal
      isOpen
      size="sm"
      title={isKnownLate ? t("laterTitle", { flight, time: clock(arrivesAt) }) : t("lateTitle", { flight })}
      onClose={onClose}
      actions={
        <>
          <Button variant="tertiary" onClick={onClose}>
            {common("cancel")}
          </Button>
          <Button data-confirms disabled={!minutes} isLoading={onMove.isPending} onClick={() => void move()}>
            {t("movePickup")}
          </Button>
        </>
      }
    >
      <div className="tw:flex tw:flex-col tw:gap-4">
        <fieldset aria-label={t("quickMinutes")} className="tw:flex tw:flex-wrap tw:gap-2 tw:border-0">
          {QUICK.map((count) => (
            <Button
              key={count}
              size="sm"
              variant="tertiary"
              aria-pressed={String(count) === typed}
              className="tw:aria-pressed:border-accent-line tw:aria-pressed:bg-accent-soft tw:aria-pressed:text-accent-strong"
              onClick={() => setTyped(String(count))}
            >
              {t("minutesShort", { minutes: count })}
            </Button>
          ))}
        </fieldset>
        <FormControl label={t(isEarly ? "minutesEarly" : "minutesLate")} htmlFor="flight-minutes">
          <FigureInput id="flight-minutes" value={typed} onChange={setTyped} />
        </FormControl>
        <TwCheckbox label={t("itIsEarly")} checked={isEarly} onChange={({ target }) => setEarly(target.checked)} />
        <div className="tw:text-ink-soft">
          {from && minutes && (
            <p className="tw:font-medium tw:text-ink">
              {t("lateResult", { from: clock(from), to: clock(shiftClock(from, { minutes })) })}
            </p>
          )}
          {scheduledArrivalAt && <p>{t("timetable", { time: clock(scheduledArrivalAt) })}</p>}
          <p>{pickup.driverName ? t("lateWithDriver", { name: pickup.driverName }) : t("lateNoDriver")}</p>
        </div>
        {error && (
          <Callout iconName="warning" role="alert">
            {error}
          </Callout>
        )}
      </div>
    </BaseModal>
  );
}
