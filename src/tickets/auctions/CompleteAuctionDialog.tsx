/*
 * Asks for confirmation before an auction is ended, then ends it. The text and the tone are
 * derived from the event, the auction's status and its highest bid. On submit the write first
 * checks that the terms to win are still those on display, and only then posts the completion. The
 * server's `message` then decides which toast appears.
 */
import { useTranslation } from "react-i18next";
import { isEventCancelled, isEventPast } from "@/kernel/events/event-time";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { checkUnchanged } from "@/kernel/form/check-unchanged";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { decimalToMinor } from "@/kernel/format/minor-units";
import { useFormat } from "@/kernel/format/useFormat";
import { showToast } from "@/kit/popups/toast";
import { labelled } from "@/kit/values/labelled";
import { statusOf, type EventAuction } from "./auction";
import { auctionsQuery, completeAuction } from "./auction-service";

export function CompleteAuctionDialog({ auction, onClose }: { auction: EventAuction; onClose: () => void }) {
  const { t } = useTranslation("eventAuctions");
  const format = useFormat();
  const event = useOpenEvent();
  const eventId = event.id;
  const currency = event.currency?.currency ?? "";
  const money = (amount: number | null) => format.money(decimalToMinor(amount, currency), currency);
  const isCancelled = isEventCancelled(event);
  // Both amounts are in major units, so they compare directly: a highest bid of 130.5 meets a
  // reserve of 60. Without a bid there is no winner, even at a reserve of 0.
  const hasWinner = auction.highestBid !== null && auction.highestBid >= auction.reserve;
  // The warning is about charging winners after the event, so it needs a bid that would win. A
  // cancelled event has its own text instead.
  const isTooLate = isEventPast(event) && !isCancelled && hasWinner;
  const isLive = statusOf(auction) === "live";
  const complete = useWrite({
    async write(_: object, attempt) {
      // New bids are welcome, but not other terms to win.
      await checkUnchanged(auctionsQuery(eventId), [auction], (auctions) =>
        auctions.flatMap(({ id, reserve, ticketTypeIds }) => (id === auction.id ? [reserve, ticketTypeIds] : [])),
      );
      // Must stay behind the awaited check: posting first would end the auction on terms the user
      // hasn't read.
      return completeAuction(eventId, auction.id, attempt);
    },
    // The winners' orders are sales of the event.
    refreshes: { eventId },
    // A non-empty `message` is shown as a warning, and `success` then returns undefined, so a
    // partly sold auction isn't also reported as plainly ended.
    onSuccess: ({ message }) => message && showToast(message, "warning"),
    success: ({ message }) => (message ? undefined : t("complete.toast")),
    failure: t("form.errors.generic"),
  });
  return (
    <FormDialog
      title={t("complete.title")}
      size="sm"
      tone={isLive || isTooLate ? "danger" : "default"}
      initialValues={{}}
      submitLabel={t("complete.confirm")}
      onSubmit={complete}
      onClose={onClose}
    >
      <p>
        {[
          auction.name,
          labelled(t("columns.items"), format.number(auction.numItems)),
          labelled(t("bids.title"), format.number(auction.bidCount)),
          auction.highestBid !== null && labelled(t("columns.highestBid"), money(auction.highestBid)),
        ]
          .filter(Boolean)
          .join(" · ")}
      </p>
      <p>{t(isCancelled ? "complete.bodyCancelled" : isLive ? "complete.bodyLive" : "complete.body")}</p>
      {isTooLate && <p className="tw:text-danger">{t("complete.eventOver")}</p>}
      {auction.reserve > 0 && !isCancelled && <p>{t("complete.reserve", { amount: money(auction.reserve) })}</p>}
    </FormDialog>
  );
}
