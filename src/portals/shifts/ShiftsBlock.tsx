import { Fragment } from "react";
import { fileAddress } from "@/kernel/api/file-address";
import { Button } from "@/kit/actions/Button";
import { RecordList } from "@/kit/display/RecordList";
import { Card } from "@/kit/layout/Card";
import { SectionTitle } from "@/kit/layout/SectionTitle";
import type { MyShiftsPage } from "@/people/my-shifts-api";
import { usePeopleLabels } from "@/people/usePeopleLabels";
import { FoodNeedsCard } from "./FoodNeedsCard";
import { InductionCard } from "./InductionCard";
import { AvailabilityCard } from "./AvailabilityCard";
import { OfferItem, PlaceItem } from "./ShiftItems";

interface ShiftsBlockProps {
  token: string;
  page: MyShiftsPage;
  /** On a page that lists the shifts and the documents itself: only what waits for an answer. */
  embedded?: boolean;
}

const None = ({ text }: { text: string }) => <p className="tw:text-ink-soft">{text}</p>;

/** What somebody is offered, and where they are expected. */
export function OffersAndPlaces({ token, page, embedded = false }: ShiftsBlockProps) {
  const { t } = usePeopleLabels();
  const calendar = fileAddress(page.calendarUrl);
  const offers = page.offers.toSorted(
    (one, other) => Number(!one.allowedActions.length) - Number(!other.allowedActions.length),
  );
  const places = embedded
    ? page.places.filter(({ stillComing, allowedActions }) => stillComing.askedAt && allowedActions.length)
    : page.places;
  return (
    <>
      {(!embedded || offers.length > 0) && (
        <Card title={t("mine.offersTitle")} subtitle={t("mine.offersHint")}>
          {!offers.length && <None text={t("mine.noOffers")} />}
          <RecordList>
            {offers.map((offer) => (
              <OfferItem key={offer.id} token={token} offer={offer} />
            ))}
          </RecordList>
        </Card>
      )}
      {(!embedded || places.length > 0) && (
        <Card title={t(embedded ? "mine.stillComingTitle" : "mine.placesTitle")}>
          {!places.length && <None text={t("mine.noPlaces")} />}
          <RecordList>
            {places.map((place) => (
              <PlaceItem key={place.assignmentId} token={token} place={place} />
            ))}
          </RecordList>
          {calendar && page.places.length > 0 && (
            <Button as="a" href={calendar} variant="tertiary" size="lg" fullWidth wraps className="tw:mt-3 tw:min-h-11">
              {t("mine.addAllToCalendar")}
            </Button>
          )}
        </Card>
      )}
    </>
  );
}

/** What the events of somebody's shifts need them to know, and need to know of them. */
export const EventBlocks = ({ token, page: { events, places }, embedded = false }: ShiftsBlockProps) =>
  events.map(({ id, name, availability, induction, foodNeeds }) => (
    <Fragment key={id}>
      {events.length > 1 && <SectionTitle title={name} />}
      {induction && !embedded && <InductionCard token={token} eventId={id} induction={induction} />}
      {foodNeeds && <FoodNeedsCard token={token} eventId={id} foodNeeds={foodNeeds} />}
      {availability.days.length > 0 && (
        <AvailabilityCard
          token={token}
          eventId={id}
          availability={availability}
          shifts={places.filter(({ eventName, allowedActions }) => eventName === name && allowedActions.includes("no"))}
        />
      )}
    </Fragment>
  ));
