/*
 * Sets up the list of journeys: its columns, search, form, drawer, row steps and file import.
 * Notifying takes one path from both the drawer and the row: the journey is put into notified,
 * which brings up NotifyDialog, and closing that clears it again. A tracking refresh starts
 * directly from either place. The import button, the row steps and the ground transport panel
 * appear only while isLive holds, and the import button needs canManage too.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { FilesButton } from "@/artists/FilesButton";
import { PAPERWORK_TYPES } from "@/artists/chosen-file";
import { useFormat } from "@/kernel/format/useFormat";
import { notifySuccess } from "@/kernel/store/notices";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Icon } from "@/kit/icons/Icon";
import { NotedCell } from "@/kit/table/NotedCell";
import { useBookingImports } from "@/workspace/booking-imports";
import { ListSection } from "@/workspace/ListSection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { GroundTransportPanel } from "../transport/GroundTransportPanel";
import { travelReservations, type TravelReservation } from "../travel-reservations";
import { ImportCards } from "./ImportCards";
import { opsAlertOf, summariseItinerary } from "./journeys";
import { NotifyDialog } from "./NotifyDialog";
import { TravelDrawer } from "./TravelDrawer";
import { TravelForm } from "./TravelForm";
import { useJourneyActions } from "./useJourneyActions";
import { useTravelWords } from "./useTravelWords";

/** Who travels to the event and away from it, and the cars that fetch them. */
export function TravelReservationsSection() {
  const { t } = useTranslation("eventManagement", { keyPrefix: "travel" });
  const format = useFormat();
  // The readiness words go under the alert badge here and decide a sentence in the drawer, so a
  // change to them shows in both places.
  const words = useTravelWords();
  const { eventId, canManage, isLive, participant } = useWorkspace();
  const { refreshTracking } = useJourneyActions();
  const { startBookingImport } = useBookingImports();
  // Holds the journey as it was when notifying was chosen; undefined means that no dialog is
  // shown.
  const [notified, setNotified] = useState<TravelReservation>();

  // What is neither an artist's booking nor crew gets the external wording. The word for an artist
  // comes from the workspace, not from the travel texts.
  const kindOf = ({ subjectType }: TravelReservation) =>
    subjectType === "talent_booking"
      ? participant.singular
      : t(subjectType === "crew" ? "subjectTypes.crew" : "subjectTypes.externalShort");

  // Called with at least one file, because the button's handler drops an empty choice.
  function importFiles(files: File[]) {
    // The notice tells that the import has started, not that its bookings are in. The empty second
    // handler keeps a rejected start from becoming an unhandled rejection, and no notice is given
    // from here in that case.
    startBookingImport({ files }).then(
      () => notifySuccess(t("toasts.importStarted")),
      () => {},
    );
  }

  // Gives the note under the itinerary. With no flights, or no arrival time on the last one, the
  // result is empty and the note is left out.
  function arrival({ segments }: TravelReservation) {
    // Last by place in the list, not by time, so the order of the flights matters. For an empty
    // list at(-1) gives undefined, hence the optional chaining that follows.
    const last = segments.at(-1);
    // The same precedence as in the drawer's flights: scheduled 21:00 with an estimate of 21:25
    // reads 21:25 until the actual arrival is known.
    const time = last?.actualArrivalAt ?? last?.estimatedArrivalAt ?? last?.scheduledArrivalAt;
    return time && t("arrivesAt", { time: format.venueTime(time) });
  }

  return (
    <ListSection
      of={travelReservations}
      title={t("title")}
      empty={{ iconName: "airplane", title: t("empty.title"), hint: t("empty.description") }}
      above={<ImportCards />}
      add={t("actions.addTravel")}
      actions={
        canManage &&
        isLive && (
          <FilesButton
            variant="tertiary"
            startIcon={<Icon name="upload" />}
            accept={PAPERWORK_TYPES.join()}
            isLoading={startBookingImport.isPending}
            onFiles={(files) => void (files.length && importFiles(files))}
          >
            {t("actions.importReservation")}
          </FilesButton>
        )
      }
      form={(journey, { onClose }) => <TravelForm journey={journey} onClose={onClose} />}
      drawer={(journey, does) => (
        <TravelDrawer
          journey={journey}
          mayEdit={canManage}
          onNotify={() => setNotified(journey)}
          onRefresh={() => refreshTracking.start(journey)}
          {...does}
        />
      )}
      stepsOf={(journey) =>
        isLive
          ? [
              journey.trackingEnabled && {
                label: t("actions.refreshFlightTracking"),
                // This step is there only for a journey with tracking on; otherwise its place in
                // the array holds the falsy trackingEnabled itself.
                onClick: () => refreshTracking.start(journey),
              },
              { label: t("actions.notifyTravelRecipients"), onClick: () => setNotified(journey) },
            ]
          : []
      }
      removal={({ travelerName }) => ({
        title: t("deleteModal.title"),
        message: t("deleteModal.description", { name: travelerName || t("thisTravelReservation") }),
        notice: t("toasts.removed"),
      })}
      searched={({ travelerName, confirmationCode, bookingReference, segments }) => [
        travelerName,
        confirmationCode,
        bookingReference,
        ...segments.flatMap(({ flightNumber, originIata, destinationIata }) => [
          flightNumber,
          originIata,
          destinationIata,
        ]),
      ]}
      columns={[
        {
          key: "travelerName",
          title: t("columns.traveler"),
          sortable: true,
          width: "minmax(170px, 2fr)",
          // The count is added from two travellers up: 1 leaves just the kind of traveller, 4 adds
          // the count after it.
          render: (journey) => (
            <NotedCell
              notes={[
                kindOf(journey),
                journey.travelerCount > 1 && t("travelerCount", { count: journey.travelerCount }),
              ]}
            >
              <span className="tw:font-medium tw:text-ink">{journey.travelerName}</span>
            </NotedCell>
          ),
        },
        {
          key: "itinerary",
          title: t("columns.itinerary"),
          isMobileSummary: true,
          width: "minmax(160px, 2fr)",
          render: (journey) => (
            <NotedCell notes={arrival(journey)}>{summariseItinerary(journey.segments, t)}</NotedCell>
          ),
        },
        {
          key: "status",
          title: t("columns.status"),
          sortable: true,
          width: "minmax(140px, 1fr)",
          render: ({ status }) => <StatusBadge status={status} texts="eventManagement:travel.status" />,
        },
        {
          key: "opsAlert",
          title: t("columns.opsAlert"),
          sortable: true,
          width: "minmax(120px, 1.5fr)",
          value: opsAlertOf,
          // The badge calls the same opsAlertOf that the column has as its value, so the two
          // cannot disagree. The reasons from readiness are stacked beneath it.
          render: (journey) => (
            <NotedCell isStacked notes={words.readiness(journey)}>
              <StatusBadge
                status={opsAlertOf(journey)}
                texts="eventManagement:travel.opsAlert"
                exceptions={{ watch: "pending" }}
              />
            </NotedCell>
          ),
        },
        {
          key: "pickupDueAt",
          title: t("columns.pickup"),
          sortable: true,
          width: "minmax(150px, 1.5fr)",
          // When no pickup is required, time and driver are held back even if the journey still
          // carries them, so leftovers do not look like a planned pickup.
          render: ({ pickupStatus, pickupDueAt, pickupDriverName }) => (
            <NotedCell
              isStacked
              notes={pickupStatus === "not_required" ? [] : [format.venueTime(pickupDueAt), pickupDriverName]}
            >
              {t(`pickupStatus.${pickupStatus}`)}
            </NotedCell>
          ),
        },
      ]}
    >
      {isLive && <GroundTransportPanel eventId={eventId} canManage={canManage} />}
      {notified && <NotifyDialog journey={notified} onClose={() => setNotified(undefined)} />}
    </ListSection>
  );
}
