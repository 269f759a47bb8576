import { useParams } from "react-router";
import { Card } from "@/kit/layout/Card";
import { toSafeAddress } from "@/kit/values/web-address";
import { myShiftsApi, type MyShiftsPage as Page } from "@/people/my-shifts-api";
import { useHoursLabels } from "@/people/useHoursLabels";
import { usePeopleLabels } from "@/people/usePeopleLabels";
import { PublicHeader } from "../PublicFrame";
import { TokenPage } from "../TokenPage";
import { MyEventCards } from "./MyEventCards";
import { OfferItem, PlaceItem } from "./ShiftItems";

/** The page of somebody who works on shifts: what they are offered, where they are expected, and what they have worked. */
export function MyShiftsPage() {
  const { t } = usePeopleLabels();
  const { token = "" } = useParams();
  return (
    <TokenPage
      link={myShiftsApi.view(token)}
      texts={{
        loading: t("mine.loading"),
        failed: [t("mine.loadFailed")],
        notFound: [t("mine.notFound")],
        closed: ({ state, organiser }) => [t([`mine.${state}`, "mine.revoked"], { organiser: organiser?.name ?? "" })],
      }}
    >
      {(page) => <MyShifts token={token} page={page} />}
    </TokenPage>
  );
}

function MyShifts({ token, page }: { token: string; page: Page }) {
  const { t } = usePeopleLabels();
  const { organiser, person, places, hours, events } = page;
  const calendar = toSafeAddress(page.calendarUrl);
  const offers = page.offers.toSorted(
    (one, other) => Number(!one.allowedActions.length) - Number(!other.allowedActions.length),
  );
  return (
    <>
      <PublicHeader
        organiser={organiser}
        title={person.firstName ? t("mine.greeting", { name: person.firstName }) : t("mine.greetingNoName")}
        facts={[t("mine.intro", { organiser: organiser?.name ?? "" })]}
      />
      <Card title={t("mine.offersTitle")} subtitle={t("mine.offersHint")}>
        {!offers.length && <p className="tw:m-0 tw:text-ink-soft">{t("mine.noOffers")}</p>}
        <ul className="tw:divide-y tw:divide-line tw:empty:hidden">
          {offers.map((offer) => (
            <OfferItem key={offer.id} token={token} offer={offer} />
          ))}
        </ul>
      </Card>
      <Card title={t("mine.placesTitle")}>
        {!places.length && <p className="tw:m-0 tw:text-ink-soft">{t("mine.noPlaces")}</p>}
        <ul className="tw:divide-y tw:divide-line tw:empty:hidden">
          {places.map((place) => (
            <PlaceItem key={place.assignmentId} token={token} place={place} />
          ))}
        </ul>
        {calendar && places.length > 0 && (
          <p className="tw:m-0">
            <a href={calendar}>{t("mine.addAllToCalendar")}</a>
          </p>
        )}
      </Card>
      {hours.length > 0 && <MyHours hours={hours} />}
      {events.map((event) => (
        <MyEventCards key={event.id} token={token} event={event} />
      ))}
      <footer className="tw:mt-auto tw:text-sm tw:text-ink-soft">{t("mine.footer")}</footer>
    </>
  );
}

function MyHours({ hours }: Pick<Page, "hours">) {
  const { t, shiftWhen, duration, change } = useHoursLabels();
  return (
    <Card title={t("mine.title")} subtitle={t("mine.hint")}>
      <ul className="tw:divide-y tw:divide-line">
        {hours.map((line) => (
          <li key={line.assignmentId} className="tw:py-3">
            <div className="tw:flex tw:justify-between tw:gap-3">
              <span className="tw:font-medium">{shiftWhen(line)}</span>
              <span className="tw:text-sm tw:text-ink-soft">
                {t([`mine.states.${line.state}`, `states.${line.state}`])}
              </span>
            </div>
            <p className="tw:m-0 tw:text-sm tw:text-ink-soft">
              {[line.eventName, line.department, line.role].filter(Boolean).join(" · ")}
            </p>
            {line.checkedIn || line.totalMinutes ? duration(line.totalMinutes) : t("mine.notIn")}
            {line.adjustmentMinutes !== 0 && ` · ${t("mine.changed", { change: change(line.adjustmentMinutes) })}`}
          </li>
        ))}
      </ul>
    </Card>
  );
}
