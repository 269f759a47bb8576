/*
 * Renders a journey's flights as editable rows inside the surrounding form, whose values it reads
 * and patches through useForm. A changed time goes through changeTime, which may fill in the
 * arrival, and then through follow, which may move the pickup. Both work from values as they stood
 * before the edit, so the new times are handed along as arguments.
 */
import { useTranslation } from "react-i18next";
import { parse } from "@/kernel/api/record";
import { usePlannedEvent } from "@/kernel/events/useOpenEvent";
import { FieldRow } from "@/kit/form/Field";
import { DateField, SelectField } from "@/kit/form/fields";
import { RowsField } from "@/kit/form/RowsField";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { CollapsibleSection } from "@/kit/layout/CollapsibleSection";
import { labelled } from "@/kit/values/labelled";
import { TravelSegment, type TravelReservation } from "../travel-reservations";
import { arrivalWith, pickupWith, usualDays, type FlightKind } from "./journeys";

/**
 * Builds a row by parsing an empty object, so the starting values come from TravelSegment itself
 * and need no second list here.
 */
const newSegment = () => parse(TravelSegment, {});

/**
 * Without planned, as for a new journey, follow leaves the pickup time alone.
 */
interface SegmentsFieldProps {
  statuses: { value: string; label: string }[];
  /** The journey as it is saved. */
  planned?: TravelReservation;
}

/** The flights of a journey, in their order. The usual details come first; the others are folded away. */
export function SegmentsField({ statuses, planned }: SegmentsFieldProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "travel" });
  const { values, set, patch } = useForm<TravelReservation>();
  const usual = usualDays(values, usePlannedEvent());
  /** The pickup moves with its flight, unless it was given a time of its own. */
  function follow(index: number, change: Partial<TravelSegment>) {
    // Works out the flights as they will be after the change, because values.segments still holds
    // the old ones. The pickup moves only if its present time equals what pickupWith gives for the
    // old flights; a time typed by hand differs and stays.
    const segments = values.segments.map((each, at) => (at === index ? { ...each, ...change } : each));
    if (planned && values.pickupDueAt === pickupWith(values.segments, planned))
      patch({ pickupDueAt: pickupWith(segments, planned) });
  }
  const texts = (at: string, names: string[]) =>
    names.map((name) => <TextField key={name} name={`${at}.${name}`} label={t(`fields.${LABELS[name] ?? name}`)} />);
  // The edited time is not set here, only passed on to follow; what this sets is the arrival
  // belonging to a new departure.
  function changeTime(index: number, kind: FlightKind, end: "Departure" | "Arrival", time: string) {
    const arrivalAt = end === "Departure" && arrivalWith(values.segments[index]!, kind, time);
    if (arrivalAt) set(`segments.${index}.${kind}ArrivalAt`, arrivalAt);
    // The keys are put together from kind and end: "estimated" and "Departure" give
    // estimatedDepartureAt. When no arrival was derived, the spread adds nothing.
    follow(index, { [`${kind}${end}At`]: time, ...(arrivalAt && { [`${kind}ArrivalAt`]: arrivalAt }) });
  }
  // Gives a departure and an arrival field per kind, in that order, so ["estimated", "actual"]
  // yields four fields.
  const times = (index: number, kinds: FlightKind[]) =>
    kinds.flatMap((kind) =>
      (["Departure", "Arrival"] as const).map((end) => (
        <DateField
          withTime
          usualDay={usual.flight(index)}
          // After an evening's departure, 7:10 is on the next morning.
          isEnd={end === "Arrival" && !!values.segments[index]?.scheduledDepartureAt}
          key={kind + end}
          name={`segments.${index}.${kind}${end}At`}
          label={t(`fields.${kind}${end}`)}
          onChange={(time) => changeTime(index, kind, end, time)}
        />
      )),
    );
  return (
    <RowsField
      name="segments"
      newRow={newSegment}
      addLabel={t("actions.addSegment")}
      removeLabel={(_, index) => labelled(t("actions.removeSegment"), index + 1)}
    >
      {(at, segment, index) => (
        <fieldset className="tw:flex tw:min-w-0 tw:flex-col tw:gap-4 tw:border-0">
          <legend className="tw:mb-3 tw:font-medium">{t("segment.heading", { number: index + 1 })}</legend>
          <FieldRow>
            {texts(at, ["flightNumber", "airlineName", "originIata", "destinationIata"])}
            {times(index, ["scheduled"])}
            <SelectField name={`${at}.status`} label={t("fields.status")} options={statuses} />
          </FieldRow>
          <CollapsibleSection title={t("moreDetails")} defaultOpen={false}>
            <FieldRow>
              {texts(at, ["originName", "destinationName", "operatingCarrier", "cabinClass"])}
              {texts(at, ["seatAssignments", "ticketNumber"])}
              {times(index, ["estimated", "actual"])}
              {texts(at, ["departureTerminal", "departureGate", "arrivalTerminal", "arrivalGate", "baggageClaim"])}
              {texts(at, ["notes"])}
            </FieldRow>
          </CollapsibleSection>
        </fieldset>
      )}
    </RowsField>
  );
}

/**
 * Holds the field names whose label key differs: seatAssignments reads fields.seats, while
 * flightNumber is not listed and reads fields.flightNumber. An entry is needed only where the two
 * names part.
 */
const LABELS: Record<string, string> = {
  airlineName: "airline",
  originIata: "origin",
  destinationIata: "destination",
  operatingCarrier: "carrier",
  cabinClass: "cabin",
  seatAssignments: "seats",
  notes: "segmentNotes",
};
