/*
 * Gives an organisation's page its four writes for deliveries: book, update, move and cancel. Each
 * goes through `useLinkAction`, with the same link query and error texts, and sends to a path made
 * from the token. Booking also runs through `sendOnce`, because a repeated request would otherwise
 * make a second delivery. The others name the version that the page has seen, so a booking changed
 * in the meantime can be told apart.
 */
import { linkClient } from "@/kernel/api/api-client";
import { readAnswer, record, text, type Infer } from "@/kernel/api/record";
import { toServerId } from "@/kernel/api/server-id";
import { useDeliveryTimeLabels, type DeliveryDetails } from "@/site/delivery-times";
import { toServerBody } from "@/workspace/collection";
import { useLinkAction } from "../../useLinkAction";
import { organisationLinkPath, organisationLinkQuery, sectionIn, type OrganisationPage } from "../organisation-link";
import { useSendOnce } from "../useSendOnce";
import { DeliveriesData, type Delivery } from "./deliveries";

const Booked = record({ referenceCode: text });

interface NewDelivery {
  windowId: string;
  details: DeliveryDetails;
}

/**
 * Undefined both when the page has no deliveries section and when no booking fits, so callers
 * can't tell the two apart.
 */
const deliveryIn = (page: OrganisationPage, isIt: (delivery: Delivery) => boolean): Delivery | undefined =>
  sectionIn(page, "deliveries", DeliveriesData)?.bookings.find(isIt);

export function useOrganisationDeliveryActions(token: string) {
  const { t, errorMessage: failure } = useDeliveryTimeLabels();
  const path = `${organisationLinkPath(token)}/deliveries`;
  const shared = { link: organisationLinkQuery(token), failure };
  const sendOnce = useSendOnce<Infer<typeof Booked>>({
    token,
    // Finds the booking that an earlier attempt made, by the key that `write` sends as
    // `request_key`.
    findIn: (page, key) => deliveryIn(page, ({ requestKey }) => requestKey === key),
    firstArrived: ({ referenceCode }) => t("page.firstBooked", { code: referenceCode }),
  });
  // The chosen window as the page has it, hours included. If these change while the dialog is
  // open, the choice was made for something else, even though the id is the same.
  const goesBy = (page: OrganisationPage, { windowId }: { windowId: string }) =>
    sectionIn(page, "deliveries", DeliveriesData)?.windows.find(({ id }) => id === windowId);
  return {
    book: useLinkAction({
      ...shared,
      goesBy,
      write: ({ windowId, details }: NewDelivery, attempt) =>
        sendOnce(attempt.key, async () => {
          const body = { ...toServerBody(details), window_id: toServerId(windowId), request_key: attempt.key };
          return readAnswer(Booked, await linkClient.post(path, body, attempt));
        }),
      success: (answer) => t("page.booked", { code: answer?.referenceCode }),
    }),
    update: useLinkAction({
      ...shared,
      // Takes the changed fields alone, so one that somebody else has edited isn't overwritten by
      // its old value.
      write: ({ booking, changes }: { booking: Delivery; changes: Partial<DeliveryDetails> }, attempt) =>
        linkClient.patch(
          `${path}/${booking.id}`,
          { ...toServerBody(changes), expected_version: booking.version },
          attempt,
        ),
    }),
    move: useLinkAction({
      ...shared,
      goesBy,
      write: ({ booking, windowId }: { booking: Delivery; windowId: string }, attempt) =>
        linkClient.post(
          `${path}/${booking.id}/move`,
          { window_id: toServerId(windowId), expected_version: booking.version },
          attempt,
        ),
      // Compares the window on the page with the one asked for: a move to window 5 is done once
      // the booking's window has id 5. A booking without a window doesn't count.
      isDone: (page, { booking, windowId }) => deliveryIn(page, ({ id }) => id === booking.id)?.window?.id === windowId,
      success: t("page.moved"),
    }),
    cancel: useLinkAction({
      ...shared,
      write: ({ id: bookingId, version }: Delivery, attempt) =>
        linkClient.post(`${path}/${bookingId}/cancel`, { expected_version: version }, attempt),
      isDone: (page, { id: bookingId }) => deliveryIn(page, ({ id }) => id === bookingId)?.status === "cancelled",
      confirm: ({ referenceCode }) => ({
        title: t("page.cancelTitle", { code: referenceCode }),
        message: t("page.cancelBody"),
        confirmLabel: t("bookings.cancel"),
        cancelLabel: t("bookings.keep"),
        tone: "danger",
      }),
      success: (_, { referenceCode }) => t("bookings.cancelled", { code: referenceCode }),
    }),
  };
}
