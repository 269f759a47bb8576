/*
 * Draws the fields for one recipient's guest tickets inside a surrounding form, whose values it
 * reads and writes through useForm. The chosen tab and the presence of a seating decide between
 * two layouts: a type with a quantity and numbered holders, or a seat chart with a holder and a
 * type for each picked seat. Both layouts draw a holder with the same component, which is told by
 * a path where in the form values its fields live. Stock and earlier tickets are judged by the
 * caller, which hands in the finished notices.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { Button } from "@/kit/actions/Button";
import { Field, FieldRow } from "@/kit/form/Field";
import { NumberField, SelectField } from "@/kit/form/fields";
import { RowsField } from "@/kit/form/RowsField";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { Callout } from "@/kit/status/Callout";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import type { TicketType } from "@/tickets/ticket-type";
import type { GuestSeating } from "../guest-seating";
import type { AddOnChoice } from "../guest-upload";
import { NameFields, NotesAndTags, TypeAndQuantity } from "./guest-fields";
import { seatTicketsOf, withHoldersFor, type GuestFormValues, type GuestSeatTicket } from "./guest-form";
import { addOnOptions, typesOf, type GuestInventory } from "./guest-inventory";

interface GuestTicketFormProps {
  event: Event;
  inventory: GuestInventory;
  /**
   * Types that may be issued, parted by tab. A list can be empty while the inventory still has
   * types.
   */
  issuable: { regular: TicketType[]; onMap: TicketType[] };
  /**
   * With it, the map tab shows the seat chart; without it, that tab keeps the type and the
   * quantity and draws on the onMap types.
   */
  seating?: GuestSeating;
  /** Stands under the type and the quantity. */
  stockNotice: ReactNode;
  /** Stands under the first holder's name. */
  holderNotice: ReactNode;
}

/** One recipient's tickets, with a holder for each ticket or seat. */
export function GuestTicketForm({
  event,
  inventory,
  issuable,
  seating,
  stockNotice,
  holderNotice,
}: GuestTicketFormProps) {
  const { t } = useTranslation("events");
  const { values, set, patch } = useForm<GuestFormValues>();
  const isOnMap = values.selectedTab === "ticketsOnMap";
  const types = isOnMap ? issuable.onMap : issuable.regular;

  // Copies the names alone, so add-ons chosen for the others stay. Every entry in ticketHolders
  // gets them, including any beyond the quantity on screen.
  function copyFirstHolder() {
    // The defaults cover an empty list and missing names, which then copy as empty strings.
    const [{ first_name = "", last_name = "" } = {}] = values.ticketHolders;
    patch({ ticketHolders: values.ticketHolders.map((holder) => ({ ...holder, first_name, last_name })) });
  }

  // Changing the tab clears the ticket type, because the other tab offers different ones. An empty
  // or zero quantity still shows one holder; a quantity of 3 shows places 0 to 2, with the notice
  // and the copy button under place 0. On the regular tab the callout appears only if the
  // inventory has no types whatsoever, on the map tab as soon as none can be issued there.
  return (
    <>
      {(seating || event.flagSeatMapAllowed) && (
        <TabsGroup<GuestFormValues["selectedTab"]>
          aria-label={t("guestTickets.fieldTicketType")}
          tabs={[
            { value: "regular", label: t("guestTickets.regularTickets") },
            { value: "ticketsOnMap", label: t("guestTickets.ticketsOnMap") },
          ]}
          selectedValue={values.selectedTab}
          onChange={(selectedTab) => patch({ selectedTab, ticketTypeID: "" })}
        />
      )}
      <FieldRow data-walkthrough="guest-tickets-modal-recipients">
        <TextField name="email" type="email" label={t("guestTickets.fieldEmail")} required isFirst />
        <TextField name="confirmEmail" type="email" label={t("guestTickets.confirmEmail")} required />
      </FieldRow>
      {isOnMap && seating ? (
        <Seats {...{ seating, inventory, holderNotice }} />
      ) : (
        <>
          {!types.length && (isOnMap || !typesOf(inventory).length) && (
            <Callout>{isOnMap ? t("guestTickets.noTicketTypesOnSeatMap") : t("guestTickets.noTicketTypes")}</Callout>
          )}
          <TypeAndQuantity
            eventId={event.id}
            types={types}
            tables={inventory.tables}
            onQuantity={(quantity) => set("ticketHolders", withHoldersFor(quantity, values.ticketHolders))}
          />
          {stockNotice}
          {values.ticketHolders.slice(0, values.quantity || 1).map((_, place, shown) => (
            <Holder
              key={place}
              at={`ticketHolders.${place}`}
              place={place}
              title={t("guestTickets.ticketHolderNumber", { number: place + 1 })}
              inventory={inventory}
            >
              {place === 0 && holderNotice}
              {place === 0 && shown.length > 1 && (
                <Button variant="tertiary" fitContent onClick={copyFirstHolder}>
                  {t("guestTickets.copyDetailsBelow")}
                </Button>
              )}
            </Holder>
          ))}
          <NotesAndTags event={event} />
        </>
      )}
    </>
  );
}

/**
 * Seating is required here, as the form draws Seats only after checking for one.
 */
type SeatsProps = Pick<GuestTicketFormProps, "inventory" | "holderNotice"> & { seating: GuestSeating };

function Seats({ seating, inventory, holderNotice }: SeatsProps) {
  const { t } = useTranslation("events");
  // Renamed because the Field below hands out a set of its own: that one replaces the seat list,
  // this one writes any value of the form.
  const { values, set: setValue } = useForm<GuestFormValues>();
  const activeId = values.seatsIoActiveId;
  // The chart and the rows below share one list, so a seat removed in a row is gone from the
  // chart's seats on the next render. Rows are keyed by seat id but addressed by place: with the
  // first of three removed, the other two keep their components while their paths move to places 0
  // and 1, and the notice moves to the new first. A single remaining seat has no remove button.
  return (
    <Field<GuestSeatTicket[]> name="seat_io_tickets" required={t("guestTickets.pickSeats")}>
      {({ value: seats, set }) => (
        <div className="tw:flex tw:flex-col tw:gap-4">
          {seating.renderChart?.({
            activeId,
            // Changes the active id and leaves the picked seats alone.
            setActiveId: (id) => setValue("seatsIoActiveId", id),
            seats: seats.map((seat) => ({ id: seat.seats_io_seats })),
            // The chart reports picked seats, not form rows. seatTicketsOf makes the rows, and is
            // handed the present ones along with the active id.
            setSeats: (picked) => set(seatTicketsOf(picked, seating, activeId, seats)),
          })}
          {seats.map(({ seats_io_seats: seatId, seatsIoLabel, ticketTypeOptions }, place) => (
            <Holder
              key={seatId}
              at={`seat_io_tickets.${place}`}
              place={place}
              title={seating.forNight?.(seatsIoLabel, activeId) ?? seatsIoLabel}
              inventory={inventory}
            >
              {place === 0 && holderNotice}
              <SelectField
                name={`seat_io_tickets.${place}.ticketTypeId`}
                label={t("guestTickets.labelTicketType")}
                required={t("guestTickets.seatWithoutType")}
                options={ticketTypeOptions}
              />
              {/* One of them may be sold while the names are typed. */}
              {seats.length > 1 && (
                <Button
                  variant="tertiary"
                  size="sm"
                  fitContent
                  aria-label={t("common:removeItem", { item: seatsIoLabel })}
                  onClick={() => set(seats.toSpliced(place, 1))}
                >
                  {t("common:remove")}
                </Button>
              )}
            </Holder>
          ))}
        </div>
      )}
    </Field>
  );
}

interface HolderProps {
  /**
   * Path of this holder in the form values without a closing dot, such as "ticketHolders.2" or
   * "seat_io_tickets.0".
   */
  at: string;
  /**
   * Counted from 0. It goes into the ids of the add-on fields, which would otherwise repeat from
   * holder to holder.
   */
  place: number;
  title: string;
  inventory: GuestInventory;
  children: ReactNode;
}

/**
 * The fields find their values by name, so at has to match the holder's position in its list. For
 * place 2 and the first add-on row the ids are "addonId-2-_i0" and "addon_quantity_2__i0".
 */
function Holder({ at, place, title, inventory, children }: HolderProps) {
  const { t } = useTranslation("events");
  // Without add-ons the whole section is left out. Their number also caps the rows, so three
  // add-ons allow three rows at most.
  const options = addOnOptions(inventory);
  return (
    <fieldset className="tw:flex tw:min-w-0 tw:flex-col tw:gap-3 tw:rounded-card tw:border tw:border-line tw:p-3">
      <legend className="tw:px-1 tw:text-sm tw:text-ink-soft">{title}</legend>
      <NameFields at={`${at}.`} />
      {children}
      {options.length > 0 && (
        <RowsField<AddOnChoice>
          name={`${at}.add_ons`}
          newRow={{ id: "", quantity: 1 }}
          addLabel={t("guestTickets.attachAddon")}
          max={options.length}
        >
          {(row, _, index) => (
            <>
              <SelectField
                name={`${row}.id`}
                id={`addonId-${place}-_i${index}`}
                label={t("guestTickets.addonNumber", { number: index + 1 })}
                placeholder={t("guestTickets.selectPlaceholder")}
                required
                options={options}
              />
              <NumberField
                name={`${row}.quantity`}
                id={`addon_quantity_${place}__i${index}`}
                label={t("common:quantity")}
                required
                check={(quantity) => quantity < 1 && t("guestTickets.validation.quantityGreaterThanZero")}
              />
            </>
          )}
        </RowsField>
      )}
    </fieldset>
  );
}
