/*
 * Leads the user from a search through offers and travellers to a review, where the chosen offer
 * is held. TravelSearchForm first deals with a hold whose answer was lost and mounts Steps only
 * when there is none. In Steps, a search becomes a request, the request is the key of the offers
 * query, and a chosen offer joins the travellers' draft to form the hold request. The search and
 * the draft live in useJourney, while step, request and choice are local state that starts afresh
 * with the component. A held booking leaves through onHeld.
 */
import { useQuery } from "@tanstack/react-query";
import { useEffect, useEffectEvent, useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { readDate, toDayText } from "@/kernel/format/dates";
import { useAppSelector } from "@/kernel/store/store";
import { Button } from "@/kit/actions/Button";
import { browserStorage } from "@/kit/browser/stored";
import { RouteLeavingGuard } from "@/kit/dialogs/RouteLeavingGuard";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { useNow } from "@/kit/status/useNow";
import { WizardStepper } from "@/kit/tabs/WizardStepper";
import { teamTravelSearchWalkthrough } from "@/kit/walkthrough/definitions/travel";
import { WaitingNote } from "./booking-status";
import type { TravelChoice } from "./choice";
import { ChoiceSummary } from "./ChoiceSummary";
import { FlightResults } from "./FlightResults";
import { HotelResults } from "./HotelResults";
import { ReviewStep } from "./ReviewStep";
import { initialTravelSearch, nightsBetween, toSearchRequest, type TravelSearchRequest } from "./search-state";
import { SearchStep } from "./SearchStep";
import { travelClient, type TravelBooking, type TravelBookingsPage, type TravelType } from "./travel-client";
import { newTravellers, toHoldRequest } from "./travellers";
import { TravellersStep } from "./TravellersStep";
import { useHold, useLostHold } from "./useHold";
import { useJourney } from "./useJourney";
import type { TravelEvent } from "./useTravelEvent";
import { useTravelFormat } from "./useTravelFormat";

interface TravelSearchFormProps {
  type: TravelType;
  event: TravelEvent;
  /** The first page of the bookings, which has the currencies. */
  page: TravelBookingsPage;
  /**
   * Receives a booking held from the review step, and also one that useLostHold has found again.
   */
  onHeld: (booking: TravelBooking) => void;
  onBusyChange?: (isBusy: boolean) => void;
}

/**
 * The order matters: positions in this list drive the stepper and decide what is drawn. The expiry
 * notice needs a position above 0, the choice's summary one above 1. Each id is also part of a
 * translation key.
 */
const STEPS = ["search", "choose", "travellers", "review"] as const;
type Step = (typeof STEPS)[number];

/** From the search to the held price, after which the booking's own page takes over. */
export function TravelSearchForm(props: TravelSearchFormProps) {
  const { type, event, onHeld } = props;
  const { t } = useTranslation("organisationTravel");
  const { isLost, booking, forget } = useLostHold(event.eventId, type);
  // As an effect event this uses the latest onHeld, while the effect below runs only when the
  // booking changes.
  const show = useEffectEvent((found: TravelBooking) => {
    forget();
    onHeld(found);
  });
  useEffect(() => {
    if (booking) show(booking);
  }, [booking]);

  // While a hold is lost the steps aren't mounted, so no second hold can be started from them.
  // Below, a booking of null brings the text about starting again, and undefined the one about
  // waiting. The button forgets the lost hold in both cases.
  if (!isLost) return <Steps {...props} />;
  return (
    <WaitingNote>
      {t(booking === null ? "restartExplanation" : "holdWaitingReloaded")}
      <Button size="sm" variant="tertiary" onClick={forget}>
        {t("searchAgain")}
      </Button>
    </WaitingNote>
  );
}

/**
 * The signed-in user serves as the starting point for a new draft. Missing values become empty
 * strings, and the phone number starts empty for everybody.
 */
function useBooker() {
  const user = useAppSelector(({ auth }) => auth.user);
  return { first_name: user?.firstName ?? "", last_name: user?.lastName ?? "", email: user?.email ?? "", phone: "" };
}

function Steps({ type, event, page, onHeld, onBusyChange }: TravelSearchFormProps) {
  const { t } = useTranslation("organisationTravel");
  const format = useTravelFormat();
  const isHotel = type === "hotels";
  const holder = useBooker();
  // The key joins event and type, so flights and hotels of one event have separate searches and
  // drafts.
  const { search, draft, setSearch, setDraft } = useJourney(`${event.eventId}/${type}`, () => {
    const known = browserStorage.read(page.currencyPreferenceKey);
    const usual = page.defaultCurrency || event.currency;
    // With EUR and GBP on offer, a stored USD is passed over for the usual currency. An empty list
    // of options sets no limit, so any stored currency is taken.
    const isOffered = !page.currencyOptions.length || page.currencyOptions.includes(known ?? "");
    const currency = known && isOffered ? known : usual;
    return initialTravelSearch(isHotel, toDayText(new Date()), currency, event.startDay, event.endDay);
  });
  const [step, setStep] = useState<Step>("search");
  // Undefined until the first search, which keeps the offers query switched off.
  const [request, setRequest] = useState<TravelSearchRequest>();
  const [choice, setChoice] = useState<TravelChoice>();
  const { hold, isHolding, refusal, forgetRefusal } = useHold(event.eventId, type, onHeld);

  const offers = useQuery({
    // Apart from all else of the event: a refresh would put new offers in the place of the chosen one.
    queryKey: ["travel offers", `${event.eventId}/${type}`, request],
    // The assertion holds because the query is enabled only with a request. Offers don't go stale
    // by themselves, so prices change only through a new request or an explicit refetch.
    queryFn: ({ signal }) => travelClient.search(event.eventId, type, request!, signal),
    enabled: !!request,
    staleTime: Infinity,
    gcTime: 0,
  });
  const { expiresAt = "" } = offers.data ?? {};
  const now = useNow(5000);
  // A missing or unreadable expiry counts as Infinity, so such offers don't expire here.
  const expiry = readDate(expiresAt, "UTC")?.getTime() ?? Infinity;
  // Prices that had expired as they came show a wrong clock. The platform refuses those that really have.
  const isClockWrong = expiry <= offers.dataUpdatedAt;
  // Take an expiry of 12:30. Offers that arrived at 12:10 by this device's clock are expired from
  // 12:30 on. Had they arrived at 12:35, the clock would count as wrong and they would not be
  // shown as expired.
  const isExpired = expiry <= now && !isClockWrong;
  const isBusy = offers.isFetching || isHolding;
  // The parent hears about a change of the busy state, not about each render or a new callback.
  const tellBusy = useEffectEvent((now: boolean) => onBusyChange?.(now));
  useEffect(() => tellBusy(isBusy), [isBusy]);

  // The pressed button goes with its step: whoever uses the keyboard goes on from the new one.
  const shownStep = useRef(step);
  useEffect(() => {
    // On the first render both values are equal, so opening the form doesn't take the focus.
    // Scrolling is left to go, which has already moved to the top.
    if (shownStep.current !== step) document.querySelector("main")?.focus({ preventScroll: true });
    shownStep.current = step;
  }, [step]);

  // Each change of step goes through here, so a refusal from an earlier attempt to hold doesn't
  // follow the user to another step.
  function go(next: Step) {
    forgetRefusal();
    setStep(next);
    scrollTo({ top: 0 });
  }
  function find(values: typeof search) {
    // Stored under the same key that the first search reads, so the currency is proposed again
    // next time.
    if (page.currencyPreferenceKey) browserStorage.write(page.currencyPreferenceKey, values.currency);
    setSearch(values);
    // The same people may go on other days, or somewhere else.
    const partyOf = ({ rooms, passengers }: typeof search) => JSON.stringify([rooms, passengers]);
    // Moving the trip by a day keeps the names already typed in. A change to the rooms or
    // passengers drops the draft, and the travellers step then begins with a new one.
    if (partyOf(values) !== partyOf(search)) setDraft(undefined);
    const next = toSearchRequest(isHotel, values);
    // The same search again asks for today's prices.
    if (JSON.stringify(next) === JSON.stringify(request)) void offers.refetch();
    // An equal request leaves the query key as it was and would fetch nothing, hence the refetch
    // above. A different one changes the key, and the query runs by itself.
    setRequest(next);
    go("choose");
  }
  // The request stays the same, so the query has to be told to run again. The user returns to the
  // results, where the new offers appear.
  function refreshPrices() {
    void offers.refetch();
    go("choose");
  }
  // While this is true the stepper has no handler, and the guard on leaving the page, which is
  // there once a draft exists, is told so too.
  const isLocked = isHolding || !!refusal?.isOpen;
  const at = STEPS.indexOf(step);

  return (
    <div className="tw:flex tw:flex-col tw:gap-4">
      <WizardStepper
        ariaLabel={t("steps.label")}
        isCompactOnPhones
        steps={STEPS.map((id) => ({ id, label: t(`steps.${id}`) }))}
        activeIndex={at}
        onStepSelect={isLocked ? undefined : (index) => go(STEPS[index]!)}
      />
      {at > 0 && expiresAt && !isClockWrong && !refusal?.isOpen && (
        <Callout iconName={isExpired ? "warning" : "info"} role={isExpired ? "alert" : "note"}>
          {isExpired
            ? t("pricesExpired")
            : t("pricesShownUntil", { time: format.moment(expiresAt, { timeStyle: "short" }) })}
          {isExpired && (
            <Button size="sm" variant="tertiary" isLoading={offers.isFetching} onClick={refreshPrices}>
              {t("refreshPrices")}
            </Button>
          )}
        </Callout>
      )}
      {step === "search" && <SearchStep {...{ type, event, page, search }} onSearch={find} />}
      {step === "choose" && (
        <section
          className="tw:flex tw:flex-col tw:gap-4"
          data-walkthrough={teamTravelSearchWalkthrough.anchors.results}
          aria-label={t("results")}
        >
          <div className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-3">
            <p className="tw:text-ink-soft">{describeSearch()}</p>
            <Button size="sm" variant="tertiary" onClick={() => go("search")}>
              {t("changeSearch")}
            </Button>
          </div>
          <LoadState
            of={{
              ...offers,
              data: offers.isFetching ? undefined : offers.data,
              isError: offers.isError && !offers.isFetching,
            }}
          >
            {(found) => (
              <>
                {found.partial && (
                  <Callout iconName="warning">
                    {t(found.hotels.length + found.flights.length ? "partial" : "partialEmpty")}
                  </Callout>
                )}
                {isHotel ? (
                  <HotelResults
                    hotels={found.hotels}
                    nights={nightsBetween(search.outbound, search.inbound)}
                    venue={search.hotelDestination ? null : event.venue}
                    onChoose={choose}
                  />
                ) : (
                  <FlightResults offers={found} event={event} onChoose={choose} />
                )}
                {found.hasMore && (
                  <Button variant="tertiary" fitContent onClick={() => setRequest({ ...request, show_all: true })}>
                    {t("seeAllStays")}
                  </Button>
                )}
              </>
            )}
          </LoadState>
        </section>
      )}
      {draft && <RouteLeavingGuard routerWillLeave={() => isLocked} />}
      {choice && at > 1 && (
        <div className="tw:grid tw:items-start tw:gap-4 tw:lg:grid-cols-[minmax(0,1fr)_340px]">
          {step === "travellers" ? (
            <TravellersStep
              draft={draft ?? newTravellers(isHotel, search, holder)}
              choice={choice}
              isNew={!draft}
              onLeave={setDraft}
              onBack={() => go("choose")}
              onDone={(values) => {
                // The review is drawn only when there is a draft, so the values are stored
                // together with the change of step.
                setDraft(values);
                go("review");
              }}
            />
          ) : (
            draft && (
              <ReviewStep
                draft={draft}
                refusal={refusal}
                isHolding={isHolding}
                isExpired={isExpired}
                onBack={() => go("travellers")}
                onHold={() => void hold(toHoldRequest(isHotel, choice.offerRef, draft))}
              />
            )
          )}
          <ChoiceSummary choice={choice} search={search} />
        </div>
      )}
    </div>
  );

  // Flights show the code of each place, or its name if it has no code, as in "LHR → JFK". Hotels
  // show the chosen destination, or the venue's default text without one. A one-way trip has only
  // its outbound day.
  function describeSearch(): string {
    const { origin, destination, hotelDestination, outbound, inbound, oneWay } = search;
    const place = isHotel
      ? (hotelDestination?.name ?? t("venueDefault"))
      : [origin, destination].map((each) => each?.code || each?.name).join(" → ");
    return [place, oneWay ? format.day(outbound) : format.dayRange(outbound, inbound)].join(" · ");
  }

  // Names and other details survive a new choice. Without a draft there is nothing to adjust, and
  // it stays undefined so that the travellers step creates one.
  function choose(chosen: TravelChoice) {
    setChoice(chosen);
    // Another room has other beds.
    setDraft(draft && { ...draft, beds: [] });
    go("travellers");
  }
}
