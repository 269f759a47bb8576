/*
 * Takes the payment for a booking inside the page and keeps an eye on it while its outcome is
 * open. A press of the button asks for a payment session, hands the booking's new data to
 * writeReceipt and mounts the provider's form in a div that React itself leaves empty. A time
 * stamp in browser storage then marks the payment as open, so a later visit or another tab shows a
 * warning and refetches at an interval. Attempts are numbered, so an answer that arrives after the
 * page was left is dropped.
 */
import { useEffect, useEffectEvent, useId, useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { failureCode, failureMessage } from "@/kernel/api/failures";
import { toFiniteNumber } from "@/kernel/api/loose-values";
import { askForAssistant } from "@/kernel/desktop";
import { Button } from "@/kit/actions/Button";
import { browserStorage } from "@/kit/browser/stored";
import { Callout } from "@/kit/status/Callout";
import { EventOffNotice } from "@/workspace/EventOffNotice";
import { mountTravelPayment } from "./mount-travel-payment";
import { travelClient, type SentBooking, type TravelType } from "./travel-client";

interface TravelPaymentProps {
  eventId: string;
  type: TravelType;
  reference: string;
  writeReceipt: (answer: SentBooking) => void;
  refetch: () => unknown;
  onExpired: () => void;
}

/**
 * How long the provider's form has to put an iframe into the container before the attempt counts
 * as failed.
 */
const FRAME_DEADLINE = 15_000;
const LOOK_MS = 10_000;

/** After that, whatever was paid is known to the server. */
const MARK_MS = 60 * 60_000;

/** Remembers that a payment may be under way, for a user who comes back to the booking. */
export const paymentMark = (reference: string) => {
  const place = `travel-payment:${reference}`;
  return {
    // A mark set at 12:00 holds until just before 13:00. A missing one turns into 0 or NaN here,
    // and both give false.
    isSet: () => Date.now() - Number(browserStorage.read(place)) < MARK_MS,
    set: () => void browserStorage.write(place, String(Date.now())),
    clear: () => browserStorage.remove(place),
  };
};

/** Follows a booking that may be paid in another tab, or was paid before the page was left. */
export function useFollowPayment(isOpen: boolean, refetch: () => unknown): void {
  // An effect event calls the latest refetch, so a new function on a later render doesn't restart
  // the interval.
  const look = useEffectEvent(() => void refetch());
  useEffect(() => {
    if (!isOpen) return undefined;
    const timer = setInterval(look, LOOK_MS);
    return () => clearInterval(timer);
  }, [isOpen]);
}

/** The button that asks for a payment session, and the provider's form that opens in its place. */
export function TravelPayment(props: TravelPaymentProps) {
  const { eventId, type, reference, writeReceipt, refetch, onExpired } = props;
  const { t } = useTranslation("organisationTravel");
  const container = useRef<HTMLDivElement>(null);
  // React's id may contain characters such as colons, which have a meaning in CSS selectors. Only
  // word characters stay, so ":r1:" gives "travel-payment-r1".
  const containerId = `travel-payment-${useId().replaceAll(/\W/g, "")}`;
  const attempts = useRef(0);
  const [isBusy, setBusy] = useState(false);
  const [isShown, setShown] = useState(false);
  const [isThemed, setThemed] = useState(false);
  const [error, setError] = useState<string>();
  const mark = paymentMark(reference);
  // The storage is read on the first render only. A mark that another tab sets later is noticed
  // when the button is pressed.
  const [isOpen, setOpen] = useState(mark.isSet);
  // An answer that comes after the page was left concerns nobody.
  useEffect(() => () => void (attempts.current = Infinity), []);
  useFollowPayment(isOpen, refetch);

  /** The mark of an earlier payment stays: nobody knows yet what came of that. */
  function fail(words: string): void {
    // React doesn't know the nodes the provider put here, so they are removed by hand. The empty
    // container is then hidden by its own class.
    container.current?.replaceChildren();
    setBusy(false);
    setShown(false);
    setError(words);
  }

  async function startTravelPayment(): Promise<void> {
    // Another tab has been here since. Nobody pays twice without being told.
    if (!isOpen && mark.isSet()) return setOpen(true);
    // The first press is attempt 1. Once the counter has moved on, isCurrent is false for that
    // press and its late results are ignored.
    const attempt = (attempts.current += 1);
    const isCurrent = () => attempts.current === attempt;
    setBusy(true);
    setThemed(false);
    setError(undefined);
    try {
      if (window.__ksMayChange) await askForAssistant();
      const answer = await travelClient.payment(eventId, type, reference);
      // The session's own fields are split off, so that the receipt holds only the rest of the
      // answer.
      const { payment, payment_environment: _environment, payment_return_url: _return, ...receipt } = answer;
      if (!isCurrent() || !container.current) return;
      const isRevised = toFiniteNumber(answer.revision) !== null;
      if (isRevised) writeReceipt(receipt);
      // With a changed price and no session there is nothing to mount. The receipt has already
      // been written, and the button is freed for another press.
      if (!payment?.sdk_secret && answer.price_changed === true && isRevised) return setBusy(false);
      await mountTravelPayment(answer, {
        container: container.current,
        submitLabel: t("pay"),
        isCurrent,
        expected: { eventId, type, reference },
        onThemed: () => setThemed(true),
      });
      if (!isCurrent()) return;
      // Marked only after mounting has succeeded, so a failure before this point leaves no new
      // mark behind.
      mark.set();
      setOpen(true);
      setShown(true);
      // The timer isn't cancelled when the page is left; isCurrent makes it do nothing then.
      setTimeout(() => {
        if (!isCurrent() || container.current?.querySelector("iframe")) return;
        // No form appeared, so nothing could be paid in it. The mark has to be cleared here
        // because fail leaves it alone.
        mark.clear();
        setOpen(false);
        fail(t("paymentFailed"));
      }, FRAME_DEADLINE);
    } catch (failure) {
      if (!isCurrent()) return;
      const isExpired = failureCode(failure) === "hold_expired";
      // This message is an internal code, not words for a user, so the translated text takes its
      // place.
      const isOurs = failure instanceof Error && failure.message === "payment_unavailable";
      fail(isOurs ? t("paymentFailed") : failureMessage(failure, t("paymentFailed")));
      if (isExpired) onExpired();
      void refetch();
    }
  }

  return (
    <div className="tw:flex tw:flex-col tw:gap-3">
      {error && (
        <Callout role="alert" iconName="error-circle">
          {error}
        </Callout>
      )}
      <EventOffNotice />
      {isOpen && !isShown && <Callout iconName="warning">{t("paymentOpen")}</Callout>}
      {!isShown && (
        <div className="tw:flex tw:flex-wrap tw:gap-2">
          {isOpen && <Button onClick={() => void refetch()}>{t("checkPayment")}</Button>}
          <Button
            variant={isOpen ? "tertiary" : "primary"}
            data-confirms
            isLoading={isBusy}
            onClick={() => void startTravelPayment()}
          >
            {t("continuePayment")}
          </Button>
        </div>
      )}
      <div ref={container} id={containerId} data-themed={isThemed || undefined} className="tw:empty:hidden" />
    </div>
  );
}
