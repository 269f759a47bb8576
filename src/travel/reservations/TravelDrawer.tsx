/*
 * Lays out one journey for reading, part by part, and leaves editing, notifying and refreshing to
 * callbacks from its parent. Flights, contacts and passengers are turned into rows of a title and
 * notes by Flight and People, and an empty list gives way to a sentence in Nothing. Missing
 * details stay in the notes as empty entries instead of being filtered out first. No copy of the
 * journey is kept, so the drawer shows whatever the prop holds at each render.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Drawer } from "@/kit/dialogs/Drawer";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { Part } from "@/kit/layout/Part";
import { PhoneLink } from "@/kit/phone/PhoneLink";
import { NotedCell } from "@/kit/table/NotedCell";
import { labelled } from "@/kit/values/labelled";
import { RecordPeople } from "@/workspace/RecordPeople";
import type { TravelReservation, TravelSegment } from "../travel-reservations";
import { useTravelWords } from "./useTravelWords";

/**
 * The drawer decides which buttons appear; what they do is up to the caller.
 */
interface TravelDrawerProps {
  journey: TravelReservation;
  /**
   * Governs the footer and the refresh button. Refreshing further needs trackingEnabled and at
   * least one flight, since the line it stands on is left out for a journey without flights.
   */
  mayEdit: boolean;
  onEdit: () => void;
  /**
   * In the travel section this opens the confirmation dialog, so pressing the button sends nothing
   * yet.
   */
  onNotify: () => void;
  /**
   * In the travel section this starts the tracking refresh directly, with no dialog of that
   * section in between.
   */
  onRefresh: () => void;
  onClose: () => void;
}

/** All that is known of somebody's journey. */
export function TravelDrawer({ journey, mayEdit, onEdit, onNotify, onRefresh, onClose }: TravelDrawerProps) {
  // StatusBadge is not given this t, which is why its texts prop spells out the namespace and the
  // prefix, as in "eventManagement:travel.status".
  const { t } = useTranslation("eventManagement", { keyPrefix: "travel" });
  const format = useFormat();
  // Supplies the tracking line under the flights and the readiness list. Here the list is used for
  // its length alone: when it is empty, the sentence about no blockers appears above the papers.
  // The travel table prints the entries themselves.
  const words = useTravelWords();
  // A contact without a name is titled by the phone number, which then appears in the notes as
  // well; passengers have no such fallback. In the heading line, empty codes are filtered out
  // before joining, so a journey with just a booking reference shows the traveller count and that
  // reference with a single dot between them.
  const { segments, passengerManifest, pickupNotificationRecipients: contacts, driverDispatchStatus } = journey;
  return (
    <Drawer
      open
      isBodyTabStop
      title={journey.travelerName}
      panelClassName="tw:w-[560px]"
      className="tw:flex tw:flex-col tw:gap-6"
      onClose={onClose}
      footer={
        mayEdit && (
          <>
            <Button variant="tertiary" onClick={onNotify}>
              {t("actions.notify")}
            </Button>
            <Button variant="tertiary" onClick={onEdit}>
              {t("actions.edit")}
            </Button>
          </>
        )
      }
    >
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
        <StatusBadge status={journey.status} texts="eventManagement:travel.status" />
        <span className="tw:text-ink-soft">
          {[t("travelerCount", { count: journey.travelerCount }), journey.confirmationCode, journey.bookingReference]
            .filter(Boolean)
            .join(" · ")}
        </span>
      </div>

      <Part title={t("flightSegments.title")}>
        {segments.length ? (
          <RecordList>
            {segments.map((segment) => (
              <Flight key={segment.segmentOrder} segment={segment} />
            ))}
          </RecordList>
        ) : (
          <Nothing>{t("noFlightSegments")}</Nothing>
        )}
        {segments.length > 0 && (
          <div className="tw:mt-2 tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-2 tw:text-sm tw:text-ink-soft">
            {words.tracking(journey)}
            {mayEdit && journey.trackingEnabled && (
              <Button size="sm" variant="tertiary" data-confirms onClick={onRefresh}>
                {t("actions.refreshFlightTracking")}
              </Button>
            )}
          </div>
        )}
      </Part>

      <Part title={t("pickupHandoff")}>
        <DefinitionList>
          <DefinitionItem label={t("fields.pickupStatus")}>{t(`pickupStatus.${journey.pickupStatus}`)}</DefinitionItem>
          <DefinitionItem label={t("fields.pickupDue")}>{format.venueTime(journey.pickupDueAt)}</DefinitionItem>
          <DefinitionItem label={t("fields.pickupLocation")}>
            {journey.pickupLocation ?? t("noPickupLocation")}
          </DefinitionItem>
          <DefinitionItem label={t("fields.driverName")}>
            <NotedCell notes={journey.pickupDriverPhone && <PhoneLink phone={journey.pickupDriverPhone} />}>
              {journey.pickupDriverName ?? t("unassigned")}
            </NotedCell>
          </DefinitionItem>
          <DefinitionItem label={t("fields.vehicle")}>{journey.pickupVehicle}</DefinitionItem>
          <DefinitionItem label={t("fields.handoffNotification")}>
            {t(`driverDispatchStatus.${driverDispatchStatus}`)}
          </DefinitionItem>
        </DefinitionList>
        <p className="tw:mt-3 tw:mb-0 tw:wrap-anywhere tw:whitespace-pre-line tw:text-ink-soft">
          {journey.pickupNotes ?? t("noPickupNotes")}
        </p>
      </Part>

      <Part title={t("additionalNotifications")}>
        {contacts.length ? (
          <People
            people={contacts.map(({ id, name, role, phone, notes }) => ({
              id,
              name: name || phone,
              notes: [role, phone, notes],
            }))}
          />
        ) : (
          <Nothing>{t("noAdditionalHandoffContacts")}</Nothing>
        )}
      </Part>

      <Part title={t("passengers")}>
        {passengerManifest.length ? (
          <People
            people={passengerManifest.map(
              ({ id, name, role, phone, email, nationality, passportExpiryDate, notes }) => ({
                id,
                name,
                notes: [
                  role,
                  phone,
                  email,
                  nationality,
                  passportExpiryDate &&
                    t("passenger.passportExpiryInline", { date: format.venueDay(passportExpiryDate) }),
                  notes,
                ],
              }),
            )}
          />
        ) : (
          <Nothing>{t("noPassengerManifest")}</Nothing>
        )}
      </Part>

      <Part title={t("internationalReadiness")}>
        {!words.readiness(journey).length && (
          <p className="tw:-mt-1 tw:mb-3 tw:text-ink-soft">{t("noTravelBlockers")}</p>
        )}
        <DefinitionList>
          <DefinitionItem label={t("fields.passportStatus")}>
            {t(`documentStatus.${journey.passportStatus}`)}
          </DefinitionItem>
          <DefinitionItem label={t("fields.passportExpiry")}>
            {format.venueDay(journey.passportExpiryDate)}
          </DefinitionItem>
          <DefinitionItem label={t("fields.visaStatus")}>{t(`visaStatus.${journey.visaStatus}`)}</DefinitionItem>
          <DefinitionItem label={t("fields.checkInStatus")}>
            <NotedCell notes={journey.checkInReference}>{t(`checkInStatus.${journey.checkInStatus}`)}</NotedCell>
          </DefinitionItem>
          <DefinitionItem label={t("fields.baggageNotes")}>{journey.baggageNotes}</DefinitionItem>
          <DefinitionItem label={t("fields.entryRequirements")}>{journey.entryRequirements}</DefinitionItem>
        </DefinitionList>
      </Part>

      {journey.notes && (
        <Part title={t("fields.internalNotes")}>
          <p className="tw:wrap-anywhere tw:whitespace-pre-line">{journey.notes}</p>
        </Part>
      )}
      <RecordPeople kind="travel_reservation" id={journey.id} label={journey.travelerName} version={journey.version} />
    </Drawer>
  );
}

/**
 * Shows one flight as a row, with its status as a badge. TravelDrawer keys these rows by
 * segmentOrder, so that number must be unique within a journey for React to tell the rows apart.
 */
function Flight({ segment }: { segment: TravelSegment }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "travel" });
  const format = useFormat();
  // Takes the best time known: actual before estimated before scheduled. A flight scheduled for
  // 18:00 and estimated for 18:40 shows 18:40 until an actual departure is recorded.
  const departure = segment.actualDepartureAt ?? segment.estimatedDepartureAt ?? segment.scheduledDepartureAt;
  // Chosen separately from the departure, so a flight in the air can show its actual departure
  // beside an estimated arrival.
  const arrival = segment.actualArrivalAt ?? segment.estimatedArrivalAt ?? segment.scheduledArrivalAt;
  // Returns the empty value itself when there is nothing to show, so no label appears without its
  // detail.
  const detail = (name: string, value: string | null) => value && labelled(t(`fields.${name}`), value);
  // The title uses || so that an empty string gets the placeholder as well as null does. A flight
  // with only its origin known reads as placeholder, origin, arrow, placeholder. In the notes, a
  // missing time or gate drops its whole phrase, not just the value.
  return (
    <RecordRow
      title={`${segment.flightNumber || t("flightTbc")} · ${segment.originIata || t("tbc")} → ${segment.destinationIata || t("tbc")}`}
      notes={[
        departure && t("segment.departureShort", { time: format.venueTime(departure) }),
        arrival && t("segment.arrivalShort", { time: format.venueTime(arrival) }),
        detail("arrivalTerminal", segment.arrivalTerminal),
        segment.arrivalGate && t("segment.gate", { gate: segment.arrivalGate }),
        segment.baggageClaim && t("segment.bags", { bags: segment.baggageClaim }),
        detail("seats", segment.seatAssignments),
        detail("ticketNumber", segment.ticketNumber),
        segment.notes,
      ]}
    >
      <StatusBadge status={segment.status} texts="eventManagement:travel.flightStatus" />
    </RecordRow>
  );
}

/**
 * Stands in for a list that has no entries, so that a part keeps its heading and says why it is
 * bare.
 */
const Nothing = ({ children }: { children: ReactNode }) => <p className="tw:text-ink-soft">{children}</p>;

/**
 * The common shape that contacts and passengers are mapped to, so that one component can list
 * both.
 */
interface Person {
  /**
   * Serves as the React key, so it must be unique within the list it is shown in.
   */
  id: string;
  name: string;
  /**
   * Shown in the order given. Null and undefined are allowed, so callers can pass optional details
   * without checking them first.
   */
  notes: (string | null | undefined)[];
}
/**
 * Lists people without knowing which kind they are; what goes into the notes, and in which order,
 * is settled by the caller.
 */
const People = ({ people }: { people: Person[] }) => (
  <RecordList>
    {people.map(({ id, name, notes }) => (
      <RecordRow key={id} title={name} notes={notes} />
    ))}
  </RecordList>
);
