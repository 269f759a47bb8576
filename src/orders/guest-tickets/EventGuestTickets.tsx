/*
 * Shows the guest tickets issued for the open event and the ways to issue more: a form, an
 * uploaded guest list, an uploaded list for time slots, or the brand's top customers. A single
 * state names the open dialog, so two can't be open at once. Three of the four values share one
 * dialog, which differs by title and by the kind of file it expects.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useMay, useMayInBrand } from "@/kernel/roles/useMay";
import { notifySuccess } from "@/kernel/store/notices";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { guestTicketsPageWalkthrough } from "@/kit/walkthrough/definitions/tickets";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useEventTicketsQuery } from "@/tickets/inventory-queries";
import { isTimeSlot } from "@/tickets/ticket-type";
import { GuestTicketDialog } from "./GuestTicketDialog";
import { GuestTicketsIssued } from "./GuestTicketsIssued";
import { TopCustomersDialog } from "./TopCustomersDialog";

export function EventGuestTickets() {
  const { t } = useTranslation("events", { keyPrefix: "guestTickets" });
  const event = useOpenEvent();
  const managesEvent = useMay("event.manage");
  // The brand is that of the event's owner. The hook stands before `&&` so that it runs at every
  // render; behind it, a missing event permission would skip it and change the order of hooks.
  const maySeeCustomers = useMayInBrand(event.owner.id, "brand.customers") && managesEvent;
  // Undefined while the tickets load, which leaves the time slot upload out of the menu until a
  // slot is known to exist.
  const hasTimeSlots = useEventTicketsQuery(event.id).data?.some(isTimeSlot);
  const [dialog, setDialog] = useState<"form" | "guests" | "timeSlots" | "topCustomers">();
  // Pauses the walkthrough while a dialog is open.
  useWalkthrough(guestTicketsPageWalkthrough, { enabled: !dialog });
  const close = () => setDialog(undefined);
  const titles = { form: t("sendModalTitle"), guests: t("uploadModalTitle"), timeSlots: t("uploadTimeSlotTitle") };
  // Keyed by the way the tickets were issued, as `onIssued` reports it, and not by the dialog's
  // name as the titles are.
  const news = { form: t("sentSuccess"), seats: t("uploadedSuccess"), list: t("csvUploadedSuccess") };

  return (
    <DashboardSectionShell
      title={t("title")}
      walkthroughId="guest-tickets-card"
      actions={
        <Button startIcon={<Icon name="send" />} onClick={() => setDialog("form")}>
          {t("sendGuestTicketsButton")}
        </Button>
      }
      secondaryActions={[
        { label: t("uploadCsvButton"), startIcon: "upload", onClick: () => setDialog("guests") },
        hasTimeSlots && { label: t("uploadTimeSlots"), startIcon: "clock-2", onClick: () => setDialog("timeSlots") },
        maySeeCustomers && { label: t("topCustomers"), startIcon: "star", onClick: () => setDialog("topCustomers") },
      ]}
    >
      <GuestTicketsIssued eventId={event.id} />
      {dialog === "topCustomers" && <TopCustomersDialog event={event} onClose={close} />}
      {dialog && dialog !== "topCustomers" && (
        <GuestTicketDialog
          event={event}
          title={titles[dialog]}
          file={dialog === "form" ? undefined : dialog}
          onIssued={(_, way) => notifySuccess(news[way])}
          onClose={close}
        />
      )}
    </DashboardSectionShell>
  );
}
