/*
 * Puts together the travel pages of an event in two forms: separate pages chosen by the address,
 * and one page with a switch between hotels and flights. Both pass through the same access check
 * and share the search view, which decides from the bookings list whether to show an error, a
 * placeholder, a notice or the search form. A booking that has been held leads on to its detail
 * page.
 */
import { useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Link, useLocation, useNavigate, useParams } from "react-router";
import { failureMessage } from "@/kernel/api/failures";
import { useAppSelector } from "@/kernel/store/store";
import { Button } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Callout } from "@/kit/status/Callout";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { eventTravelWalkthrough, teamTravelSearchWalkthrough } from "@/kit/walkthrough/definitions/travel";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { TravelReportPanel } from "../money/TravelReportPanel";
import { useOrganisationTravelAccess } from "./travel-access";
import { WaitingNote } from "./booking-status";
import { TRAVEL_TYPES, type TravelBooking, type TravelType } from "./travel-client";
import { TravelBookingDetail } from "./TravelBookingDetail";
import { TravelBookingsList } from "./TravelBookingsList";
import { TravelSearchForm } from "./TravelSearchForm";
import { useTravelBookingsList } from "./useTravelBookingsList";
import { useTravelEvent } from "./useTravelEvent";

/**
 * Children are rendered only with access, so their own hooks and requests don't start for an
 * organisation without it.
 */
function EventTravelRoot({ children }: { children: ReactNode }) {
  const { t } = useTranslation("organisationTravel");
  if (useOrganisationTravelAccess()) return children;
  return (
    <DashboardSectionShell title={t("title")} width="focused">
      <WaitingNote>{t("notAvailableYet")}</WaitingNote>
    </DashboardSectionShell>
  );
}

/**
 * Falls back to a general subtitle as long as the event has no name to show.
 */
function useSubtitle() {
  const { t } = useTranslation("organisationTravel");
  const { eventName } = useTravelEvent();
  return eventName ? t("subtitleEvent", { eventName }) : t("subtitle");
}

interface TravelSearchViewProps {
  type: TravelType;
  /**
   * Told by the search form when it is busy, so that a page with a switch can lock it meanwhile.
   */
  onBusyChange?: (isBusy: boolean) => void;
}

/** The search, for those who may book. */
function TravelSearchView({ type, onBusyChange }: TravelSearchViewProps) {
  const { t } = useTranslation("organisationTravel");
  const navigate = useNavigate();
  const event = useTravelEvent();
  // The first page of bookings is needed even though only the search is shown: it says whether the
  // user may book, and the form receives it as `page`.
  const { first, mayBook, isRefused, error, isFetching, refetch } = useTravelBookingsList(event.eventId, type);
  // Held back until booking is known to be possible, as the tour would otherwise run without the
  // form.
  useWalkthrough(teamTravelSearchWalkthrough, { enabled: mayBook && !isRefused });

  // A failed refresh doesn't take away a form that is already in use: with a first page loaded,
  // the error is shown only if access was refused.
  if (error && (isRefused || !first))
    return (
      <Callout role="alert" iconName="warning">
        {failureMessage(error, t("requestFailed"))}
        <Button size="sm" variant="tertiary" isLoading={isFetching} onClick={() => void refetch()}>
          {t("refresh")}
        </Button>
      </Callout>
    );
  // Must come before the next check, which reads `first.canManage`.
  if (!first) return <LoadingPanel rows={4} label={t("loadingSearch")} />;
  // Tells those who may manage travel that new bookings are unavailable, and the others that they
  // can only read.
  if (!mayBook) return <Callout>{t(first.canManage ? "newBookingsUnavailable" : "readOnly")}</Callout>;
  // Leads to the new booking's own page, under the type that was searched.
  const open = ({ bookingRef }: TravelBooking) => navigate(`/event/${event.eventId}/travel/${type}/${bookingRef}`);
  return <TravelSearchForm key={type} {...{ type, event, onBusyChange }} page={first} onHeld={open} />;
}

/** What the team has spent, as a file. */
function PurchasesReport() {
  // The key joins user and event, so a change of either mounts a new panel and no state of the
  // previous report carries over. Without a signed-in user nothing is rendered.
  const { eventId } = useTravelEvent();
  const actorId = useAppSelector(({ auth }) => auth.user?.id);
  return actorId && <TravelReportPanel key={actorId + eventId} mode="purchases" {...{ actorId, eventId }} />;
}

/** The overview of all bookings, with its filter. */
function TravelOverview() {
  const { t } = useTranslation("organisationTravel");
  const { eventId } = useTravelEvent();
  // "all" is no status of a booking; it is turned into `undefined` for the lists, which leaves
  // them unfiltered.
  const [filter, setFilter] = useState<"all" | "confirmed">("all");
  const { anchors } = eventTravelWalkthrough;
  useWalkthrough(eventTravelWalkthrough);
  return (
    <>
      <TabsGroup
        aria-label={t("table.filter")}
        data-walkthrough={anchors.filter}
        tabs={[
          { value: "all", label: t("allBookings") },
          { value: "confirmed", label: t("statusShort.confirmed") },
        ]}
        selectedValue={filter}
        onChange={setFilter}
      />
      <div data-walkthrough={anchors.lists} className="tw:flex tw:flex-col tw:gap-4">
        {TRAVEL_TYPES.map((type) => (
          <Card key={type} title={t(type)}>
            <TravelBookingsList
              eventId={eventId}
              type={type}
              status={filter === "confirmed" ? filter : undefined}
              newTripPath={`/event/${eventId}/travel/${type}`}
            />
          </Card>
        ))}
      </div>
      <PurchasesReport />
    </>
  );
}

/**
 * Picks one of three pages from the address: the overview, a single booking or the search. The
 * order of the checks decides, with the overview first.
 */
function TravelSection() {
  const { t } = useTranslation("organisationTravel");
  const { t: nav } = useTranslation("nav");
  const { type: asked, reference } = useParams();
  const navigate = useNavigate();
  const { eventId } = useTravelEvent();
  const subtitle = useSubtitle();
  const home = `/event/${eventId}/travel`;
  // Anything other than "flights", including no type at all, counts as hotels, so the bare travel
  // address opens the hotel search.
  const type = asked === "flights" ? "flights" : "hotels";
  // Compares the whole path without its final slash, so ".../travel/bookings" and
  // ".../travel/bookings/" both open the overview.
  if (useLocation().pathname.replace(/\/$/, "") === `${home}/bookings`)
    return (
      <DashboardSectionShell
        title={nav("event.bookings")}
        subtitle={subtitle}
        actions={
          <Button as={Link} to={home}>
            {t("newTrip")}
          </Button>
        }
      >
        <TravelOverview />
      </DashboardSectionShell>
    );
  // The detail is keyed by type and reference, so going from one booking to another starts it
  // afresh instead of keeping the state of the first.
  if (reference)
    return (
      <DashboardSectionShell title={t(type)} back={{ to: `${home}/bookings`, label: t("allBookings") }}>
        <TravelBookingDetail
          key={`${type}/${reference}`}
          {...{ eventId, type, reference }}
          onSearchAgain={() => void navigate(`${home}/${type}`)}
        />
      </DashboardSectionShell>
    );
  // No `onBusyChange` is passed here, since this page has no switch to lock. The key resets the
  // search when the type in the address changes.
  return (
    <DashboardSectionShell
      title={t(type)}
      subtitle={subtitle}
      actions={
        <Button as={Link} to={`${home}/bookings`} variant="tertiary">
          {t("allBookings")}
        </Button>
      }
    >
      <TravelSearchView key={type} type={type} />
    </DashboardSectionShell>
  );
}

/** The pages that the sidebar leads to: the search of one type, all bookings, and one of them. */
export const TravelSectionPage = () => (
  <EventTravelRoot>
    <TravelSection />
  </EventTravelRoot>
);

/**
 * Keeps the type in state and not in the address, so switching doesn't navigate and the searches
 * can stay mounted.
 */
function TravelTabs() {
  const { t } = useTranslation("organisationTravel");
  const { eventId } = useTravelEvent();
  const [type, setType] = useState<TravelType>("hotels");
  // Types visited so far. Each one's search stays mounted and is merely hidden, so its input
  // survives a switch: opening flights turns ["hotels"] into ["hotels", "flights"], and going back
  // adds nothing.
  const [opened, setOpened] = useState([type]);
  // One flag for all mounted searches; while it is set, every switch button is disabled, so nobody
  // leaves a search in the middle of its work.
  const [isBusy, setBusy] = useState(false);
  // On a refusal the switch, the bookings and the report are all left out, and only the search
  // view remains to explain the error.
  const { isRefused } = useTravelBookingsList(eventId, type);
  function open(next: TravelType) {
    setType(next);
    if (!opened.includes(next)) setOpened([...opened, next]);
  }
  return (
    <DashboardSectionShell title={t("title")} subtitle={useSubtitle()}>
      {!isRefused && (
        <nav aria-label={t("title")} className="tw:flex tw:gap-2">
          {TRAVEL_TYPES.map((each) => (
            <Button
              key={each}
              variant={each === type ? "primary" : "tertiary"}
              aria-current={each === type ? "page" : undefined}
              disabled={isBusy}
              onClick={() => open(each)}
            >
              {t(each)}
            </Button>
          ))}
        </nav>
      )}
      {/* Whoever looks at flights in between finds the travellers of their hotel again. */}
      {opened.map((each) => (
        <div key={each} hidden={each !== type}>
          <TravelSearchView type={each} onBusyChange={setBusy} />
        </div>
      ))}
      {!isRefused && (
        <>
          <Card title={t("teamBookings")} data-walkthrough={teamTravelSearchWalkthrough.anchors.list}>
            <TravelBookingsList key={type} eventId={eventId} type={type} />
          </Card>
          <PurchasesReport />
        </>
      )}
    </DashboardSectionShell>
  );
}

/** Search and bookings of one type on one page, with a switch between the types. */
export const EventTravelPage = () => (
  <EventTravelRoot>
    <TravelTabs />
  </EventTravelRoot>
);
