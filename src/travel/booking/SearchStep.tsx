/*
 * Collects the details of a hotel or flight search in one form and hands them on once they pass
 * validation. Both types share the same value shape; `type` decides which fields appear and how
 * the dates are labelled. Edits stay in the form until it is submitted, and `onSearch` then
 * receives the full set of values.
 */
import { useTranslation } from "react-i18next";
import { ShownFailure } from "@/kernel/api/failures";
import { readDate } from "@/kernel/format/dates";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { CheckboxField, DateField, NumberField, SelectField } from "@/kit/form/fields";
import { RowsField } from "@/kit/form/RowsField";
import { Card } from "@/kit/layout/Card";
import { teamTravelSearchWalkthrough } from "@/kit/walkthrough/definitions/travel";
import { CountrySelect, CurrencySelect, DestinationSelect, PartyField } from "./search-fields";
import { CABINS, validateTravelSearch, type TravelSearchState } from "./search-state";
import type { TravelBookingsPage, TravelType } from "./travel-client";
import type { TravelEvent } from "./useTravelEvent";

interface SearchStepProps {
  type: TravelType;
  event: TravelEvent;
  page: TravelBookingsPage;
  /**
   * Fills the form at the start. `draftName={false}` goes with it, so what is shown comes from
   * this value and not from a draft under a name.
   */
  search: TravelSearchState;
  onSearch: (search: TravelSearchState) => void;
}

const grid = "tw:grid tw:items-start tw:gap-4 tw:sm:grid-cols-2 tw:lg:grid-cols-3";

/** Where, when and for whom. */
export function SearchStep({ type, event, page, search, onSearch }: SearchStepProps) {
  const { t } = useTranslation("organisationTravel");
  const isHotel = type === "hotels";
  // Spread into the destination selects, so they share the same event and search type and differ
  // in field name and label.
  const place = { eventId: event.eventId, type };

  // Runs the checks that span several fields, with the venue at hand because a hotel search may
  // fall back on it as its destination. A problem is thrown as `ShownFailure`, so the form learns
  // that the submit failed and `onSearch` is not reached.
  function submit(values: TravelSearchState) {
    const problem = validateTravelSearch(isHotel, values, event.venue, t);
    if (problem) throw new ShownFailure(problem);
    onSearch(values);
  }

  // The return date hangs on `oneWay`, whose checkbox is offered for flights alone; a hotel search
  // must therefore arrive with it off, or the check-out field is missing with no way to bring it
  // back. The earliest return is the chosen outbound day: with an outbound of 10 May, 10 May is
  // the first day offered. Until an outbound date can be read, today is the limit. Hotels take 1
  // to 9 rooms, and `index + 1` numbers them from 1.
  return (
    <Card data-walkthrough={teamTravelSearchWalkthrough.anchors.search}>
      <Form initialValues={search} draftName={false} onSubmit={submit} aria-label={t("search")}>
        {({ values }) => (
          <>
            <div className={grid}>
              {isHotel ? (
                <DestinationSelect
                  {...place}
                  name="hotelDestination"
                  label={t("hotelDestination")}
                  defaultLabel={event.venue ? t("venueDefault") : undefined}
                />
              ) : (
                <>
                  <DestinationSelect {...place} name="origin" label={t("origin")} />
                  <DestinationSelect {...place} name="destination" label={t("destination")} />
                  <SelectField
                    name="cabin"
                    label={t("cabin")}
                    options={CABINS.map((cabin) => ({ value: cabin, label: t(`cabins.${cabin}`) }))}
                  />
                </>
              )}
              <DateField name="outbound" label={t(isHotel ? "checkIn" : "departure")} minDate={new Date()} />
              {!values.oneWay && (
                <DateField
                  name="inbound"
                  label={t(isHotel ? "checkOut" : "returnDate")}
                  minDate={readDate(values.outbound) ?? new Date()}
                />
              )}
              <CurrencySelect
                name="currency"
                label={t("currency")}
                value={values.currency}
                codes={page.currencyOptions}
              />
              {isHotel && (
                <>
                  <NumberField name="radius" label={t("radius")} min={1} max={100} />
                  <CountrySelect name="nationality" label={t("nationality")} />
                </>
              )}
            </div>
            {isHotel ? (
              <RowsField
                name="rooms"
                newRow={{ adults: 1, childrenAges: [] }}
                addLabel={t("addRoom")}
                removeLabel={() => t("removeRoom")}
                min={1}
                max={9}
              >
                {(at, _, index) => <PartyField name={at} label={t("roomNumber", { number: index + 1 })} />}
              </RowsField>
            ) : (
              <>
                <CheckboxField name="oneWay" label={t("oneWay")} />
                <PartyField name="passengers" />
              </>
            )}
            <SubmitButton>{t("search")}</SubmitButton>
          </>
        )}
      </Form>
    </Card>
  );
}
