/*
 * Lists the organisation's delivery bookings and lets it book, edit, move or cancel them while the
 * page is open for changes. One dialog serves the first three, and its state here says which mode
 * and booking it is for. Cancelling runs through the actions hook, which brings its own dialog.
 * The hook's actions are passed down to the booking dialog, so all changes go through the same
 * place.
 */
import { useState } from "react";
import { RowMenu } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { RecordList } from "@/kit/display/RecordList";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { useDeliveryTimeLabels } from "@/site/delivery-times";
import { laterDialog } from "../../later-dialog";
import type { OrganisationSectionProps } from "../sections";
import { canChange, type DeliveriesData, type Delivery } from "./deliveries";
import { useOrganisationDeliveryActions } from "./useOrganisationDeliveryActions";

/**
 * Split off so that the form's code is imported separately from the list.
 */
const BookingDialog = laterDialog(async () => (await import("./BookingDialog")).BookingDialog);

/** When the organisation's vehicles come. */
export function DeliveriesSection({ token, data, closed }: OrganisationSectionProps<DeliveriesData>) {
  const { t } = useDeliveryTimeLabels();
  const actions = useOrganisationDeliveryActions(token);
  // Undefined means closed. The booking kept here is the one from the moment of the click, so the
  // dialog is given the current one with the same id from the list, and falls back on the kept one
  // if it has gone from there. Without that lookup an open dialog would not notice a changed
  // status.
  const [dialog, setDialog] = useState<{ mode: "book" | "edit" | "move"; booking?: Delivery }>();
  const { windows, bookings } = data;
  // Booking and moving both need a time to choose, so both go when there are none. Editing and
  // cancelling remain, as they only ask for an open page and a booking that can still change. With
  // no bookings either, the text says that there are no times instead of inviting one.
  const canBook = !closed && windows.length > 0;
  return (
    <Card title={t("page.title")} subtitle={t("page.intro")} contentClassName="tw:flex tw:flex-col tw:gap-4">
      {bookings.length > 0 ? (
        <RecordList>
          {bookings.map((booking) => (
            <li key={booking.id} className="tw:flex tw:items-start tw:gap-2 tw:py-3">
              <DeliveryLines booking={booking} />
              {!closed && canChange(booking) && (
                <RowMenu
                  name={booking.referenceCode}
                  actions={[
                    { label: t("bookings.edit"), onClick: () => setDialog({ mode: "edit", booking }) },
                    canBook && { label: t("bookings.move"), onClick: () => setDialog({ mode: "move", booking }) },
                    {
                      label: t("bookings.cancel"),
                      variant: "danger",
                      // Only starts the cancelling; the dialog that belongs to it is rendered at
                      // the end of the card, outside the row.
                      onClick: () => actions.cancel.start(booking),
                    },
                  ]}
                />
              )}
            </li>
          ))}
        </RecordList>
      ) : (
        <p className="tw:text-ink-soft">{t(canBook ? "page.none" : "page.noTimes")}</p>
      )}
      {canBook && (
        <Button
          variant="tertiary"
          fitContent
          startIcon={<Icon name="plus" size={14} />}
          onClick={() => setDialog({ mode: "book" })}
        >
          {t("bookings.book")}
        </Button>
      )}
      <BookingDialog
        isOpen={!!dialog}
        mode={dialog?.mode ?? "book"}
        booking={bookings.find(({ id }) => id === dialog?.booking?.id) ?? dialog?.booking}
        windows={windows}
        actions={actions}
        onClose={() => setDialog(undefined)}
      />
      {actions.cancel.dialog}
    </Card>
  );
}

/**
 * Shows one booking as its time and status, its reference code and its details. Details that are
 * missing leave no separator behind: contents "Chairs" and plate "AB12 CDE" without a vehicle or
 * carrier give "Chairs · AB12 CDE". When all four are missing the paragraph is empty, and its
 * empty:hidden class takes it out of the layout.
 */
function DeliveryLines({ booking }: { booking: Delivery }) {
  const { t, windowLabel } = useDeliveryTimeLabels();
  const { window, status, statusReason, referenceCode, contents, vehicle, vehiclePlate, carrier } = booking;
  return (
    <div className="tw:flex tw:min-w-0 tw:grow tw:flex-col tw:gap-1 tw:text-sm tw:wrap-anywhere tw:text-ink-soft">
      <p className="tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:text-base tw:font-medium tw:text-ink">
        {window && windowLabel(window)}
        <StatusBadge size="small" status={status} texts="eventDeliveries:status" exceptions={{ approved: "orin" }} />
      </p>
      <p className="tw:font-mono tw:tracking-widest tw:wrap-normal">{referenceCode}</p>
      <p className="tw:empty:hidden">
        {[contents, vehicle, vehiclePlate, carrier].filter((detail) => !!detail).join(" · ")}
      </p>
      {statusReason && <p>{t("booking.reason", { reason: statusReason })}</p>}
    </div>
  );
}
