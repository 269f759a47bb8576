/*
 * Shows the rooms of one property night by night and lets the user change many nights at once. A
 * start day, a list or grid view and a room type are held as state once a property is chosen. The
 * start day drives one query, whose answer feeds the room type select, the table for one room
 * type, the grid that compares room types and the ids used to pick hotel blocks. The bulk form
 * works on the selected room type, while the blocks come from a second query that depends on the
 * user's rights.
 */
import { keepPreviousData, useQuery } from "@tanstack/react-query";
import { useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Link, useNavigate } from "react-router";
import { useOpenEvent, usePlannedEvent } from "@/kernel/events/useOpenEvent";
import { decimalToMinor } from "@/kernel/format/minor-units";
import { useFormat } from "@/kernel/format/useFormat";
import { useMay } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { DatePicker } from "@/kit/date-picker/DatePicker";
import { FormControl } from "@/kit/form/FormControl";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { Select } from "@/kit/select/Select";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import { labelled } from "@/kit/values/labelled";
import { sectionAddress } from "@/workspace/sections";
import { HotelBlockCards } from "../blocks/HotelBlockCards";
import { hotelBlocksQuery, isForBuyers } from "../blocks/hotel-blocks";
import { availabilityQuery, basePath, eventDays, type Night, type Property } from "./accommodation";
import { dayAfter } from "./bulk-nights";
import { BulkNightsForm } from "./BulkNightsForm";
import { PropertyChoice } from "./PropertyChoice";
import { TabToolbar } from "./TabToolbar";

/**
 * Serves both as the length of the loaded window and as the step of the two paging buttons.
 * Keeping them equal means that paging neither repeats nor skips a night.
 */
const SHOWN_NIGHTS = 14;

/** How many rooms are on sale each night, what they cost, and what is still free. */
export function AvailabilityTab({ properties }: { properties: Property[] }) {
  // The key remounts the view when another property is chosen. The start day, the view and the
  // room type then begin afresh, and a room type id of the former property is not carried over.
  return (
    <PropertyChoice properties={properties} texts="inventory">
      {({ id }, choice) => <Availability key={id} propertyId={id} choice={choice} />}
    </PropertyChoice>
  );
}

function Availability({ propertyId, choice }: { propertyId: string; choice: ReactNode }) {
  const { t } = useTranslation("accommodation");
  const event = usePlannedEvent();
  const { first: firstDay } = eventDays(event);
  // Many arrive on the eve of the event.
  const [from, setFrom] = useState(dayAfter(firstDay, -1));
  const [view, setView] = useState<"list" | "grid">("list");
  // Stays undefined until the user picks a room type. It may also outlive its room type when a
  // later answer no longer holds that id, so it is resolved against the loaded list before use.
  const [roomTypeId, setRoomTypeId] = useState<string>();
  // The last night is the start plus 13, because both ends count: a start of 1 June asks for 1 to
  // 14 June, and the next page starts on 15 June. The previous answer stays as a placeholder while
  // another window loads, so the tables don't vanish with each step.
  const grid = useQuery({
    ...availabilityQuery(event.id, propertyId, from, dayAfter(from, SHOWN_NIGHTS - 1)),
    placeholderData: keepPreviousData,
  });

  // The property choice is repeated in the empty state. Without it, a user who lands on a property
  // that has no room types could not switch to another one from here.
  return (
    <LoadState
      of={grid}
      failedTitle={t("errors.loadTitle")}
      isEmpty={({ roomTypes }) => !roomTypes.length}
      empty={
        <>
          <TabToolbar>{choice}</TabToolbar>
          <EmptyState
            iconName="home"
            title={t("inventory.noRoomTypesTitle")}
            description={t("inventory.noRoomTypesDescription")}
            actions={
              <Button as={Link} variant="tertiary" to={`/${basePath(event.id)}/room-types?property=${propertyId}`}>
                {t("tabs.roomTypes")}
              </Button>
            }
          />
        </>
      }
    >
      {({ roomTypes }) => {
        // Falls back to the first room type when none is picked or the picked one is gone. The
        // assertion relies on isEmpty above to keep an empty list out of this branch. The
        // resulting id also keys the bulk form below, so changing the room type discards what was
        // typed for the former one.
        const room = roomTypes.find((type) => type.roomTypeId === roomTypeId) ?? roomTypes[0]!;
        const options = roomTypes.map((type) => ({ value: type.roomTypeId, label: type.name }));
        // The date picker ignores a cleared value, since the query needs a start day, and keeps
        // just the first ten characters, the length of a YYYY-MM-DD day. The bulk form starts from
        // the first day of the event and does not follow the window shown here.
        return (
          <>
            <TabToolbar>
              {choice}
              <FormControl label={t("inventory.roomType")} htmlFor="room-type" className="tw:w-full tw:sm:w-64">
                <Select
                  id="room-type"
                  placeholder={t("inventory.roomTypePlaceholder")}
                  options={options}
                  value={options.find(({ value }) => value === room.roomTypeId)}
                  onChange={(option) => setRoomTypeId(option?.value)}
                />
              </FormControl>
              <FormControl label={t("inventory.viewFrom")} htmlFor="from" className="tw:w-full tw:sm:w-48">
                <DatePicker
                  id="from"
                  showTimeSelect={false}
                  value={from}
                  onChange={(day) => day && setFrom(day.slice(0, 10))}
                />
              </FormControl>
              <div className="tw:flex tw:gap-2">
                <Button variant="tertiary" onClick={() => setFrom(dayAfter(from, -SHOWN_NIGHTS))}>
                  {t("inventory.previousNights", { nights: SHOWN_NIGHTS })}
                </Button>
                <Button variant="tertiary" onClick={() => setFrom(dayAfter(from, SHOWN_NIGHTS))}>
                  {t("inventory.nextNights", { nights: SHOWN_NIGHTS })}
                </Button>
              </div>
              <SegmentedSwitch
                ariaLabel={t("inventory.viewModeLabel")}
                options={[
                  { value: "list", label: t("inventory.viewModeList") },
                  { value: "grid", label: t("inventory.viewModeGrid") },
                ]}
                value={view}
                onChange={setView}
              />
            </TabToolbar>
            <BulkNightsForm
              key={room.roomTypeId}
              roomTypeId={room.roomTypeId}
              currency={room.currency}
              firstNight={firstDay}
            />
            {view === "list" ? (
              <NightsOfRoom nights={room.nights} currency={room.currency} />
            ) : (
              <AllRooms roomTypes={roomTypes} />
            )}
            <HeldNights roomTypeIds={roomTypes.map((type) => type.roomTypeId)} />
          </>
        );
      }}
    </LoadState>
  );
}

/**
 * One row for each night of a single room type, keyed by its date, so a date may occur only once
 * in the list.
 */
function NightsOfRoom({ nights, currency }: { nights: Night[]; currency: string }) {
  const { t } = useTranslation("accommodation");
  const format = useFormat();
  // Wraps a value in the words for a default when the night has no setting of its own. Units and
  // price carry separate flags, so one night can show its own price beside a default number of
  // rooms.
  const ownOr = (isDefault: boolean, value: string) => (isDefault ? t("inventory.defaultValue", { value }) : value);
  return (
    <DataTable
      aria-label={t("tabs.availability")}
      data={nights}
      getRowId={({ date }) => date}
      columns={[
        { key: "date", title: t("inventory.columns.night"), render: ({ date }) => format.shortDay(date) },
        {
          key: "totalUnits",
          title: t("inventory.columns.units"),
          render: ({ totalUnits, isDefaultUnits }) => ownOr(isDefaultUnits, format.number(totalUnits)),
        },
        {
          key: "price",
          title: t("inventory.columns.price"),
          // A night without a price shows a dash and skips the conversion. Otherwise the decimal
          // is turned into minor units first, because that is what the money formatter takes.
          render: ({ pricePerNight, isDefaultPrice }) =>
            pricePerNight
              ? ownOr(isDefaultPrice, format.money(decimalToMinor(pricePerNight, currency), currency))
              : "—",
        },
        { key: "bookedUnits", title: t("inventory.columns.booked") },
        {
          key: "availableUnits",
          title: t("inventory.columns.available"),
          isMobileSummary: true,
          renderMobile: ({ availableUnits }) =>
            labelled(t("inventory.columns.available"), format.number(availableUnits)),
        },
      ]}
    />
  );
}

/**
 * The part of a room type that the grid needs. The nights are matched by position and not by date,
 * so each room type must bring the same dates in the same order.
 */
interface RoomNights {
  roomTypeId: string;
  name: string;
  currency: string;
  nights: Night[];
}

/** What is free of every room type, night by night. */
function AllRooms({ roomTypes }: { roomTypes: RoomNights[] }) {
  // The rows come from the nights of the first room type, and each row carries its place for the
  // other columns to look up. An empty list of room types must not get here.
  const { t } = useTranslation("accommodation");
  const format = useFormat();
  return (
    <DataTable
      aria-label={t("inventory.viewModeGrid")}
      data={roomTypes[0]!.nights.map((night, place) => ({ night, place }))}
      getRowId={({ night }) => night.date}
      columns={[
        {
          key: "night",
          title: t("inventory.columns.night"),
          render: ({ night }) => format.shortDay(night.date),
        },
        ...roomTypes.map(({ roomTypeId, name, currency, nights }) => ({
          key: roomTypeId,
          title: name,
          // The row with place 3 reads the fourth night of this column's room type. A list shorter
          // than the first one would have no entry to take apart here.
          render: ({ place }: { place: number }) => {
            // The check is for null and not for a falsy number, so a sold-out night still reads as
            // 0 free of its total, while an unknown number becomes a dash. The price is a note
            // under it, left out when there is none.
            const { availableUnits, totalUnits, pricePerNight } = nights[place]!;
            return (
              <NotedCell notes={pricePerNight && format.money(decimalToMinor(pricePerNight, currency), currency)}>
                {availableUnits === null ? "—" : t("inventory.freeOf", { free: availableUnits, total: totalUnits })}
              </NotedCell>
            );
          },
        })),
      ]}
    />
  );
}

/** The hotel blocks for buyers, which say what their nights offer. They are changed in the workspace. */
function HeldNights({ roomTypeIds }: { roomTypeIds: string[] }) {
  const { t } = useTranslation("eventHotelBlocks");
  const { id: eventId } = useOpenEvent();
  const navigate = useNavigate();
  const mayOpen = useMay("event.workspace");
  // Without the right to open the workspace no request is made. Of the loaded blocks, those kept
  // are for buyers, are not closed and belong to a room type of the property shown above.
  const held = useQuery({ ...hotelBlocksQuery(eventId), enabled: mayOpen }).data?.filter(
    (block) => isForBuyers(block) && block.status !== "closed" && roomTypeIds.includes(block.roomType?.id ?? ""),
  );
  // Also covers the time before the data is there and a failed request: the section simply stays
  // away, without a loading or error state of its own.
  if (!held?.length) return null;
  return (
    <section className="tw:flex tw:flex-col tw:gap-3">
      <h2 className="tw:text-base tw:font-semibold">{t("title")}</h2>
      <HotelBlockCards
        blocks={held}
        onOpen={(block) => void navigate(sectionAddress(eventId, "accommodation", { view: "blocks", block }))}
      />
    </section>
  );
}
