/*
 * Two forms that collect what a hotel or flight search needs and hand a finished request to
 * `onSubmit`. Both start from what is known of the act and the event's venue, so often little is
 * left to type. The hotel form builds its request itself, from the wishes found in the booking and
 * its documents, while the flight form leaves that to `flightRequest`. Both pass `onUnsaved` on to
 * `TellUnsaved` inside the form.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { TellUnsaved } from "@/kernel/form/TellUnsaved";
import { MoneyField } from "@/kernel/form/MoneyField";
import { FieldRow } from "@/kit/form/Field";
import { CheckboxGroupField, DateField, NumberField, SelectField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { extractedDataPoints } from "@/workspace/field-records";
import { CABIN_CLASSES, type FindFlightsRequest, type FindHotelsRequest } from "@/workspace/research-runs";
import { bookingIdOf } from "@/workspace/subject";
import { useCollection } from "@/workspace/useCollection";
import type { ArtistBooking } from "../artists";
import { useDocuments } from "../useDocuments";
import {
  defaultStayDates,
  flightRequest,
  HOTEL_WISHES,
  hotelPreferencesFromRequirements,
  type FlightSearch,
  type HotelWish,
} from "./travel-research";

/**
 * The object's own order is the order of the checkboxes.
 */
const WISHES = Object.keys(HOTEL_WISHES) as HotelWish[];

/**
 * `Request` ties each form to the one kind of request its `onSubmit` takes.
 */
interface SearchFormProps<Request> {
  artist: ArtistBooking;
  onSubmit: (request: Request) => Promise<unknown>;
  onUnsaved: (isUnsaved: boolean) => void;
}

/** Starts with what the act's booking and riders ask for. */
export function FindHotelsForm({ artist, onSubmit, onUnsaved }: SearchFormProps<FindHotelsRequest>) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "artists.search" });
  const { venue, currency } = useOpenEvent();
  const eventCurrency = currency?.currency ?? "GBP";
  // Facts know only their document, so they are reached in two steps: first the documents whose
  // subject is this booking, then the facts drawn from those.
  const papers = useDocuments().rows.filter(({ subject }) => bookingIdOf(subject) === artist.id);
  const facts = useCollection(extractedDataPoints).rows.filter(({ documentId }) =>
    papers.some(({ id }) => id === documentId),
  );
  // With the stars and notes taken out, `wished` holds just the yes or no of each wish, which the
  // checkboxes need as a list of names.
  const { minStarRating, additionalNotes, ...wished } = hotelPreferencesFromRequirements(artist, facts);
  // These are worked out on each render, so they follow documents and facts as they load. `submit`
  // reads them too, for `usualDates`. The stars are text because the select's options are, and
  // become a number again on submit.
  const initialValues = {
    city: venue?.city ?? "",
    ...defaultStayDates(artist),
    budgetCents: null as number | null,
    stars: String(minStarRating),
    wishes: WISHES.filter((wish) => wished[wish]),
    notes: additionalNotes,
  };

  // The search is around the venue only while the city is still the venue's and the venue has a
  // name; any other city is searched as a whole. `usualDates` carries the suggested nights next to
  // the chosen ones, so the request shows both. Only ticked wishes are sent, each as true, and a
  // budget of 0 or none is left undefined.
  function submit({ city, checkIn, checkOut, budgetCents, stars, wishes, notes }: typeof initialValues) {
    return onSubmit({
      kind: "find_hotels",
      location:
        venue?.displayName && city.trim() === venue.city
          ? { kind: "venue", address: venue.displayName, city: venue.city, radiusKm: 10 }
          : { kind: "city", city: city.trim() },
      dates: { checkInDate: checkIn, checkOutDate: checkOut },
      usualDates: { checkInDate: initialValues.checkIn, checkOutDate: initialValues.checkOut },
      budget: budgetCents ? { perNightAmountCents: budgetCents, currency: eventCurrency } : undefined,
      requirements: {
        minStarRating: Number(stars),
        ...Object.fromEntries(wishes.map((wish) => [wish, true])),
        additionalNotes: notes.trim() || undefined,
      },
    });
  }
  // The dates are compared as text, which is right for year-month-day. The stay must last at least
  // one night: leaving on the day of arrival is refused. An empty date is left to `required`.
  return (
    <Form
      aria-label={t("find_hotels.open")}
      initialValues={initialValues}
      validate={({ checkIn, checkOut }) => ({ checkOut: checkOut && checkOut <= checkIn ? t("stayWrong") : undefined })}
      onSubmit={submit}
    >
      <TextField name="city" label={t("city")} required />
      <FieldRow>
        <DateField name="checkIn" label={t("checkIn")} required />
        <DateField name="checkOut" label={t("checkOut")} required />
      </FieldRow>
      <FieldRow>
        <MoneyField name="budgetCents" label={t("nightBudget")} currency={eventCurrency} />
        <SelectField
          name="stars"
          label={t("minStars")}
          options={["3", "4", "5"].map((value) => ({ value, label: t("stars", { count: Number(value) }) }))}
        />
      </FieldRow>
      <CheckboxGroupField
        isInline
        name="wishes"
        label={t("wishes")}
        options={WISHES.map((value) => ({ value, label: t(`wish.${value}`) }))}
      />
      <TextAreaField name="notes" label={t("notes")} />
      <SubmitButton>{t("start")}</SubmitButton>
      <TellUnsaved onUnsaved={onUnsaved} />
    </Form>
  );
}

/**
 * The flights are taken to run from the day before the show to the day after, or on the booked
 * nights' dates. The origin isn't known from the booking, so it starts empty and has the focus
 * flag.
 */
export function FindFlightsForm({ artist, onSubmit, onUnsaved }: SearchFormProps<FindFlightsRequest>) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "artists.search" });
  const { venue } = useOpenEvent();
  const { checkIn, checkOut } = defaultStayDates(artist);
  // State without a setter keeps the values of the first render, so a later change to the act or
  // venue doesn't alter what the form started with. A party size of null or 0 starts as one adult.
  const [initialValues] = useState<FlightSearch>({
    origin: "",
    destination: venue?.city ?? "",
    departDate: checkIn,
    arriveBy: "",
    returnDate: checkOut,
    adults: artist.travelPartySize || 1,
    children: null,
    infants: null,
    cabinClass: "best_value",
    maxStops: null,
    budgetCents: null,
    notes: "",
  });
  // A return on the day of departure is allowed, unlike a hotel stay of no nights, and an empty
  // return means one way. The budget field is fixed to pounds because `flightRequest` sends it as
  // GBP whatever the event's currency; the two must change together.
  return (
    <Form
      aria-label={t("find_flights.open")}
      initialValues={initialValues}
      validate={({ departDate, returnDate }) => ({
        returnDate: returnDate && returnDate < departDate ? t("returnWrong") : undefined,
      })}
      onSubmit={(search) => onSubmit(flightRequest(artist.id, search))}
    >
      <FieldRow>
        <TextField name="origin" label={t("from")} required isFirst />
        <TextField name="destination" label={t("to")} required />
      </FieldRow>
      <FieldRow>
        <DateField name="departDate" label={t("departs")} required />
        <DateField name="returnDate" label={t("returns")} />
      </FieldRow>
      <FieldRow>
        <NumberField name="adults" label={t("adults")} min={1} />
        <NumberField name="children" label={t("children")} />
        <NumberField name="infants" label={t("infants")} />
      </FieldRow>
      <FieldRow>
        <SelectField
          name="cabinClass"
          label={t("cabin")}
          options={CABIN_CLASSES.map((value) => ({ value, label: t(`cabins.${value}`) }))}
        />
        <NumberField name="maxStops" label={t("maxStops")} />
      </FieldRow>
      <FieldRow>
        <TextField name="arriveBy" label={t("arriveBy")} placeholder="15:00" />
        <MoneyField name="budgetCents" label={t("seatBudget")} hint={t("seatBudgetHint")} currency="GBP" />
      </FieldRow>
      <TextAreaField name="notes" label={t("notes")} />
      <SubmitButton>{t("start")}</SubmitButton>
      <TellUnsaved onUnsaved={onUnsaved} />
    </Form>
  );
}
