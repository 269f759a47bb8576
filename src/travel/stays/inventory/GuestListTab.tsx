/*
 * Lists the guests who stay on one chosen night, and offers the same night as a CSV download. The
 * date is the one state that drives it: it goes into the list's query, the export's request and
 * the name of the saved file. What comes back are bookings, which are spread out into one table
 * row for each guest. The picker is held to the event's first and last day.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { saveDownload } from "@/kernel/downloads/save-file";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useWrite } from "@/kernel/form/useWrite";
import { useColumn } from "@/kernel/lists/columns";
import { Button } from "@/kit/actions/Button";
import { parseDateValue } from "@/kit/date-picker/date-values";
import { DatePicker } from "@/kit/date-picker/DatePicker";
import { FormControl } from "@/kit/form/FormControl";
import { Icon } from "@/kit/icons/Icon";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import { basePath, eventDays, guestListQuery, type Booking } from "./accommodation";
import { TabToolbar } from "./TabToolbar";

/**
 * A row is a guest together with the whole booking, so the columns can show property and dates
 * beside the name. Guests have no id of their own, so key is made of the booking's id and the
 * guest's place in it: two guests of booking 7 become 7-0 and 7-1.
 */
type Guest = Booking["guests"][number] & Booking & { key: string };

/** Who stays where on a night of the event. */
export function GuestListTab() {
  const { t } = useTranslation("accommodation");
  const event = useOpenEvent();
  // For an event from the 10th to the 12th the list opens on the 11th if that is today there, and
  // on the 10th if today lies outside the event.
  const { first, last, current } = eventDays(event);
  // The starting day counts for the first render alone; after that the picker decides. Clearing
  // the picker is ignored, so there is a date to ask for at any time, and a picked value is cut to
  // its first ten characters to drop a time of day.
  const [date, setDate] = useState(current);
  const bookings = useQuery(guestListQuery(event.id, date));
  const column = useColumn<Guest>();
  // A download changes nothing on the server, yet it runs through useWrite for the pending state
  // that the button shows and for the failure text.
  const download = useWrite({
    // The response must be asked for as a blob, since it is a file to be saved and not JSON to be
    // read.
    write: () =>
      apiClient.get<Blob>(`${basePath(event.id)}/manifest/export`, { params: { date }, responseType: "blob" }),
    onSuccess: (file) => saveDownload(file, `guest-list-${date}.csv`),
    failure: t("guestList.downloadFailed"),
  });
  // The download button depends on the loaded bookings: the double negation makes false of both a
  // missing list and a length of 0, which React would otherwise print as a digit. In the table, a
  // booking without guests adds no row.
  return (
    <>
      <TabToolbar
        action={
          !!bookings.data?.length && (
            <Button
              variant="tertiary"
              startIcon={<Icon name="download" size={16} />}
              isLoading={download.isPending}
              onClick={() => download.start()}
            >
              {t("guestList.download")}
            </Button>
          )
        }
      >
        <FormControl label={t("guestList.night")} htmlFor="night" className="tw:w-full tw:sm:w-48">
          <DatePicker
            showTimeSelect={false}
            id="night"
            value={date}
            minDate={parseDateValue(first)}
            maxDate={parseDateValue(last)}
            onChange={(day) => day && setDate(day.slice(0, 10))}
          />
        </FormControl>
      </TabToolbar>
      <LoadState
        of={bookings}
        failedTitle={t("errors.loadTitle")}
        empty={
          <EmptyState
            iconName="users"
            title={t("guestList.emptyTitle")}
            description={t("guestList.emptyDescription")}
          />
        }
      >
        {(all) => (
          <DataTable<Guest>
            aria-label={t("tabs.guestList")}
            data={all.flatMap((booking) =>
              booking.guests.map((guest, place) => ({ ...booking, ...guest, key: `${booking.id}-${place}` })),
            )}
            getRowId={({ key }) => key}
            initialSort={{ key: "name", direction: "asc" }}
            columns={[
              {
                key: "name",
                title: t("guestList.guest"),
                sortable: true,
                width: "minmax(180px, 2fr)",
                // Dietary requirements belong to the guest, special requests to the booking, so
                // the latter are repeated beside each guest of that booking. An empty name gets
                // the fallback text too, not just a missing one.
                render: ({ name, dietaryRequirements, specialRequests }) => (
                  <NotedCell isStacked notes={[dietaryRequirements, specialRequests]}>
                    {name || t("bookings.guestFallback")}
                  </NotedCell>
                ),
              },
              {
                key: "propertyName",
                title: t("bookings.columns.property"),
                sortable: true,
                isMobileSummary: true,
                width: "minmax(180px, 2fr)",
                // The notes hold the room type and the assigned room, both of which a booking may
                // lack.
                render: ({ propertyName, roomTypeName, roomAssignment }) => (
                  <NotedCell notes={[roomTypeName, roomAssignment]}>{propertyName || "—"}</NotedCell>
                ),
              },
              column.venueDay("checkIn", t("bookings.columns.checkIn")),
              column.venueDay("checkOut", t("bookings.columns.checkOut")),
            ]}
          />
        )}
      </LoadState>
    </>
  );
}
