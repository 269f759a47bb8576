/*
 * Builds the writes for the files that agents send, each a `useWrite` entry around one POST. Most
 * requests go to the event's paperwork path; recording an answer to an offer goes to a brand's
 * path. The entries spread the same `shared` options, so a success refreshes the same lists and a
 * failure is worded the same way. Writes on an existing paper send the version that the caller saw
 * as `expected_version`. Requests with a file are built by `formOf`, the others are plain objects.
 */
import { apiClient } from "@/kernel/api/api-client";
import { readAnswer, record, flag, number } from "@/kernel/api/record";
import { useWrite } from "@/kernel/form/useWrite";
import { decimalToMinor } from "@/kernel/format/minor-units";
import { notifySuccess } from "@/kernel/store/notices";
import { showToast } from "@/kit/popups/toast";
import { PaperworkPaper, paperworkPath } from "./papers";
import { usePaperworkLabels } from "./usePaperworkLabels";

/**
 * Names a paper together with the version that the user was looking at. Callers pass the version
 * they showed, not one read just before sending, or the comparison that `expected_version` asks
 * for loses its meaning.
 */
interface Versioned {
  paperId: string;
  version: number;
}

/**
 * The values as a form holds them, where an empty text means "not given". `addInvoice` turns them
 * into the request's names and units.
 */
export interface InvoiceDraft {
  /** "deposit", "balance", "fee", "per_diem", "backline" or "other". */
  part: string;
  /** In major units. */
  amount: number | null;
  currency: string;
  dueDate: string;
  number: string;
  issuer: string;
}

interface BookingValues {
  talentBookingId: string;
  /** Without one, the accepted offer's terms are used. */
  paperId?: string;
  fields: string[];
  version: number;
}

const CheckInboxResult = record({ mailboxConnected: flag, filesFound: number, repliesRead: number });

/**
 * Null values are left out, as `String(null)` would send the word "null" as a value. Numbers
 * become text, so version 3 is sent as "3".
 */
function formOf(file: File, fields: Record<string, string | number | null>): FormData {
  const form = new FormData();
  form.append("file", file);
  for (const [name, value] of Object.entries(fields)) if (value !== null) form.append(name, String(value));
  return form;
}

/** Everything that can be done with the files that agents send. */
export function usePaperworkActions(eventId: string) {
  const { t, failure, kindLabel } = usePaperworkLabels();
  const path = paperworkPath(eventId);
  // For paper "12" and action "confirm" this gives `${path}/papers/12/confirm`.
  const pathOf = (paperId: string, action: string) => `${path}/papers/${paperId}/${action}`;
  // Spread first in each entry, so that a key written after it wins. Beside the paperwork itself
  // it refreshes three more lists of the event, for event "7" `event/7/contracts`,
  // `event/7/payments-due` and `event/7/purchase-orders`.
  const shared = {
    refreshes: {
      path: [path, ...["contracts", "payments-due", "purchase-orders"].map((each) => `event/${eventId}/${each}`)],
    },
    failure,
  };
  return {
    checkInbox: useWrite({
      ...shared,
      // Typed as void, so that it can be started without an argument while `attempt` still comes
      // second.
      write: async (_: void, attempt) =>
        readAnswer(CheckInboxResult, await apiClient.post(`${path}/check-inbox`, {}, attempt)),
      // The request can succeed without a connected mailbox, so the notice depends on the answer
      // and can't be a fixed `success` text. The counts are only told when there was a mailbox to
      // read.
      onSuccess({ mailboxConnected, filesFound: files, repliesRead: replies }) {
        if (mailboxConnected) notifySuccess(t("paperwork.inbox.done", { files, replies }));
        else showToast(t("paperwork.inbox.noMailbox"), "warning");
      },
    }),
    addFile: useWrite({
      ...shared,
      // A null `kind` never reaches the request, because `formOf` skips it. The booking id goes
      // out as text here, unlike in `confirm`.
      write: async ({ file, bookingId, kind }: { file: File; bookingId: string; kind: string | null }, attempt) =>
        readAnswer(
          PaperworkPaper,
          await apiClient.post(`${path}/papers`, formOf(file, { talent_booking_id: bookingId, kind }), attempt),
        ),
      success: t("paperwork.add.added"),
    }),
    confirm: useWrite({
      ...shared,
      // An empty booking id must not reach `Number`, which would make it 0. So "42" is sent as 42,
      // and a missing or empty one as undefined.
      write: ({ paperId, version, kind, bookingId }: Versioned & { kind: string; bookingId?: string }, attempt) =>
        apiClient.post(
          pathOf(paperId, "confirm"),
          { kind, talent_booking_id: bookingId ? Number(bookingId) : undefined, expected_version: version },
          attempt,
        ),
      // A function, because the kind is only known from what the call was given; the server's
      // answer isn't used.
      success: (_, { kind }) => t("paperwork.drawer.confirmed", { kind: kindLabel(kind) }),
    }),
    dismiss: useWrite({
      ...shared,
      write: ({ paperId, version }: Versioned, attempt) =>
        apiClient.post(pathOf(paperId, "dismiss"), { expected_version: version }, attempt),
      confirm: {
        title: t("paperwork.drawer.dismissTitle"),
        message: t("paperwork.drawer.dismissBody"),
        confirmLabel: t("paperwork.drawer.dismiss"),
        cancelLabel: t("actions.back"),
      },
      success: t("paperwork.drawer.dismissed"),
    }),
    readAgain: useWrite({
      ...shared,
      write: ({ paperId, version }: Versioned, attempt) =>
        apiClient.post(pathOf(paperId, "read-again"), { expected_version: version }, attempt),
    }),
    sendToAdvance: useWrite({
      ...shared,
      isLetter: true,
      write: ({ paperId, version }: Versioned, attempt) =>
        apiClient.post(pathOf(paperId, "send-to-advance"), { expected_version: version }, attempt),
      success: t("paperwork.rider.sent"),
    }),
    addInvoice: useWrite({
      ...shared,
      write({ paperId, version, invoice }: Versioned & { invoice: InvoiceDraft }, attempt) {
        // Cleaned before the amount is converted, since the conversion depends on the currency: "
        // eur " becomes "EUR", and that same code is both converted with and sent.
        const currency = invoice.currency.trim().toUpperCase();
        // Texts left blank become undefined and not "": a number of three spaces is trimmed to
        // nothing and then dropped.
        const body = {
          part: invoice.part,
          amount_cents: decimalToMinor(invoice.amount, currency),
          currency,
          due_date: invoice.dueDate || undefined,
          number: invoice.number.trim() || undefined,
          issuer: invoice.issuer.trim() || undefined,
          expected_version: version,
        };
        return apiClient.post(pathOf(paperId, "invoice"), body, attempt);
      },
      success: t("paperwork.invoice.addedToast"),
    }),
    addSignedCopy: useWrite({
      ...shared,
      // `differing` isn't sent; it is part of the input only because the question in `confirm`
      // below needs it.
      write: ({ paperId, version, file }: Versioned & { file: File; differing: number | null }, attempt) =>
        apiClient.post(pathOf(paperId, "signed-copy"), formOf(file, { expected_version: version }), attempt),
      // Null has to be told apart before the truth test, as null and 0 are both falsy. Null says
      // that there is no offer to compare with, 0 gives the plain question, and 2 gives the one
      // that names 2 differences.
      confirm: ({ differing }) => ({
        title: t("paperwork.contract.confirmTitle"),
        message:
          (differing === null && t("paperwork.contract.noOffer")) ||
          (differing
            ? t("paperwork.contract.confirmBodyDifferent", { count: differing })
            : t("paperwork.contract.confirmBody")),
        confirmLabel: t("paperwork.contract.upload"),
        cancelLabel: t("actions.back"),
      }),
      success: t("paperwork.contract.countersigned"),
    }),
    applyBookingValues: useWrite({
      ...shared,
      // The paper id alone decides the source. With "9" it sends source "paper" and `paper_id` 9;
      // without one it sends source "offer" and an undefined `paper_id`.
      write: ({ talentBookingId, paperId, fields, version }: BookingValues, attempt) =>
        apiClient.post(
          `${path}/booking-values`,
          {
            talent_booking_id: Number(talentBookingId),
            source: paperId ? "paper" : "offer",
            paper_id: paperId && Number(paperId),
            fields,
            expected_version: version,
          },
          attempt,
        ),
      success: t("paperwork.bookingTerms.used"),
    }),
    recordAnswer: useWrite({
      ...shared,
      // Needs the brand and the offer but no version. The event's lists are still refreshed
      // afterwards, through `shared`.
      write: ({ brandId, offerId, answer }: { brandId: string; offerId: string; answer: string }, attempt) =>
        apiClient.post(`brand/${brandId}/venue-ops/offers/${offerId}/answer`, { answer }, attempt),
      success: t("paperwork.answer.recorded"),
    }),
  };
}
