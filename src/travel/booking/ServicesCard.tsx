/*
 * Lets the team add extras to a flight booking, per passenger, and follows the request until its
 * outcome is known. Ticked rows gather in `chosen`; sending freezes them in `pending` with a
 * request key, and the controls stay locked while that attempt stands. It ends by the answer to
 * the request, by reading the booking again after a conflict, or by a later `booking` prop that no
 * longer says "requested".
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { failureCode, failureStatus } from "@/kernel/api/failures";
import { newRequestKey } from "@/kernel/api/request-key";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { Icon } from "@/kit/icons/Icon";
import { CountStepper } from "@/kit/inputs/CountStepper";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { Card } from "@/kit/layout/Card";
import { Callout } from "@/kit/status/Callout";
import { labelled } from "@/kit/values/labelled";
import { WaitingNote } from "./booking-status";
import type { TravelBooking } from "./travel-client";
import type { useTravelBooking } from "./useTravelBooking";
import { useTravelFormat } from "./useTravelFormat";

interface ServiceChoice {
  /**
   * Position in `booking.passengers`, counted from 0. It must follow the order of that array,
   * since no other passenger identity is sent.
   */
  passenger_index: number;
  service_id: string;
  quantity: number;
}

interface PendingServices {
  /**
   * Made once per attempt and sent again with the same body on a retry, so that repeating a
   * request is recognisable as the same one and not as a second order.
   */
  key: string;
  body: { services: ServiceChoice[] };
  /** The server has it, and is at work. */
  isTaken: boolean;
}

interface ServicesCardProps {
  booking: TravelBooking;
  act: ReturnType<typeof useTravelBooking>["act"];
  /** Reads the booking again; nothing where that fails. */
  reload: () => Promise<TravelBooking | undefined>;
}

/**
 * Conflicts for which the booking itself can tell what happened, so `send` reads it again instead
 * of leaving the attempt open straight away.
 */
const RESOLVED_BY_READING = ["services_version_conflict", "services_not_available", "services_intent_mismatch"];
const SETTLED = ["none", "applied", "failed"];

/**
 * True when nothing is under way any more, whether the change was applied or failed. `canModify`
 * and the absence of a recovery are needed too: a final state alone does not yet free the form.
 */
const isSettled = ({ canModify, servicesRecovery, servicesChangeState }: TravelBooking) =>
  canModify && !servicesRecovery && SETTLED.includes(servicesChangeState);

/** Bags and seats that can still be added to a flight. An attempt keeps its key until it is known what came of it. */
export function ServicesCard({ booking, act, reload }: ServicesCardProps) {
  const { t } = useTranslation("organisationTravel");
  const format = useTravelFormat();
  // Keyed by row id, passenger position and service id joined, such as `0:bag` and `1:bag`, so the
  // same service can be chosen separately for two passengers.
  const [chosen, setChosen] = useState<Record<string, ServiceChoice>>({});
  const [pending, setPending] = useState<PendingServices>();
  const isRequested = booking.servicesChangeState === "requested";
  // Ends a taken attempt as soon as the booking has moved on from "requested". Setting state
  // during render is sound here because clearing `pending` makes the condition false on the next
  // pass. It relies on `booking` already saying "requested" when `isTaken` is set.
  if (pending?.isTaken && !isRequested) {
    setPending(undefined);
    setChosen({});
  }

  async function send() {
    // A retry reuses the standing attempt whole, key and body alike; a new key is drawn only when
    // none is pending. It is stored before the call, so the rows are locked and the attempt
    // survives a failed request.
    const attempt = pending ?? { key: newRequestKey(), body: { services: Object.values(chosen) }, isTaken: false };
    setPending(attempt);
    const settle = () => {
      setPending(undefined);
      setChosen({});
    };
    try {
      const answer = await act({ action: "services", ...attempt });
      if (answer.services_change_state === "requested") setPending({ ...attempt, isTaken: true });
      else settle();
    } catch (failure) {
      // A 422 means that the request was turned down as it stands. The attempt is dropped but the
      // choices stay, so they can be corrected and sent under a new key.
      if (failureStatus(failure) === 422) return setPending(undefined);
      // After other failures, such as a lost connection, the outcome is unknown. `pending` stays,
      // the rows remain locked and the button offers a retry of the same attempt.
      if (failureStatus(failure) !== 409 || !RESOLVED_BY_READING.includes(failureCode(failure) ?? "")) return;
      const current = await reload();
      // If the reading failed or the booking is still in motion, the attempt is kept, for the same
      // reason as above.
      if (current && isSettled(current)) settle();
    }
  }

  // One row per passenger and service: 2 passengers and 3 options give 6 rows. A row counts as
  // booked when an extra matches both its passenger position and its service id, and then shows a
  // badge instead of a checkbox and price.
  const rows = booking.passengers.flatMap(({ firstName, lastName }, passenger_index) =>
    booking.serviceOptions.map((option) => ({
      id: `${passenger_index}:${option.serviceId}`,
      choice: { passenger_index, service_id: option.serviceId, quantity: 1 },
      label: labelled(`${firstName} ${lastName}`, option.name || option.description || t("serviceOption")),
      price: format.sum(option.price) ?? t("amountUnknown"),
      isBooked: booking.extras.some(
        (extra) => extra.passengerIndex === passenger_index && extra.serviceId === option.serviceId,
      ),
    })),
  );
  const isLocked = act.isPending || !!pending;
  return (
    <Card title={t("services")} contentClassName="tw:flex tw:flex-col tw:gap-3">
      {isRequested && <WaitingNote>{t("servicesPending")}</WaitingNote>}
      {(!!booking.servicesRecovery || booking.servicesChangeState === "failed") && (
        <Callout iconName="warning">{t("servicesFailed")}</Callout>
      )}
      {rows.map(({ id, choice, label, price, isBooked }) => {
        const own = chosen[id];
        return (
          <div key={id} className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-x-4 tw:gap-y-2">
            {isBooked ? (
              <span className="tw:flex tw:items-center tw:gap-2">
                <Icon name="check" size={16} className="tw:text-positive" />
                {label}
              </span>
            ) : (
              <TwCheckbox
                label={label}
                checked={!!own}
                disabled={isLocked || !booking.canModify}
                onChange={({ target }) => {
                  // Unticking removes the key instead of storing an empty value, because the send
                  // button and the request body both go by the entries that are present.
                  const { [id]: _removed, ...others } = chosen;
                  setChosen(target.checked ? { ...chosen, [id]: choice } : others);
                }}
              />
            )}
            {isBooked ? <Badge text={t("review.inYourBooking")} variant="success" /> : <span>{price}</span>}
            {own && (
              <CountStepper
                density="compact"
                label={t("quantity")}
                decreaseLabel={t("review.fewer")}
                increaseLabel={t("review.more")}
                min={1}
                max={9}
                value={own.quantity}
                disabled={isLocked}
                className="tw:w-full"
                onChange={(quantity) => setChosen({ ...chosen, [id]: { ...own, quantity } })}
              />
            )}
          </div>
        );
      })}
      {Object.keys(chosen).length > 0 && !pending?.isTaken && (
        <Button fitContent data-confirms isLoading={act.isPending} onClick={() => void send()}>
          {t(pending ? "retryServices" : "addServices")}
        </Button>
      )}
    </Card>
  );
}
