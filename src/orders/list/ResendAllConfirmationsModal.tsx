/*
 * Asks before an event's confirmations are sent again, and says how many there are to send. The
 * path that gives the count while the dialog is open is also the one that is posted to. Confirming
 * first reads the event afresh, then posts, and closes the dialog whether or not that worked.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { number, record } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import { queryClient } from "@/kernel/cache/query-client";
import type { Event } from "@/kernel/events/event";
import { eventQuery } from "@/kernel/events/event-query";
import { useDistinctName } from "@/kernel/events/namesakes";
import { lookBefore } from "@/kernel/form/check-unchanged";
import { useWrite } from "@/kernel/form/useWrite";
import { ConfirmModal } from "@/kit/dialogs/ConfirmModal";

const Recipients = record({ count: number });

interface Props {
  event: Event;
  isOpen: boolean;
  onClose: () => void;
}

export function ResendAllConfirmationsModal({ event, isOpen, onClose }: Props) {
  const { t } = useTranslation("orders", { keyPrefix: "modal.resendAll" });
  const path = `event/${event.id}/resend-confirmations`;
  const eventName = useDistinctName(event);
  // Counts anew at each opening, as an earlier count may be out of date.
  const { data, isFetching, isError } = useQuery({
    ...recordQuery({ path, of: Recipients }),
    staleTime: 0,
    enabled: isOpen,
  });
  // Zero also covers a count that is pending or failed, so `text` must test those first, or a
  // failure would read as "none".
  const count = data?.count ?? 0;
  const resend = useWrite({
    isLetter: true,
    async write(_: void, attempt) {
      const reading = queryClient.fetchQuery({ ...eventQuery(event.id), staleTime: 0, retry: false });
      const now = await lookBefore(reading, false);
      return apiClient.post(path, {}, { ...attempt, tells: now && [now.startDate, now.endDate, now.venue] });
    },
    success: t("success", { eventName }),
  });
  // An unavailable count still lets the user confirm; only "counting" and "none" disable the
  // button.
  const text = isFetching ? "counting" : isError ? "countUnavailable" : count ? "body" : "none";

  return (
    <ConfirmModal
      isOpen={isOpen}
      title={t("title")}
      confirmLabel={t("confirm")}
      disabled={text === "counting" || text === "none"}
      isLoading={resend.isPending}
      onConfirm={() => void resend().then(onClose, onClose)}
      onClose={onClose}
    >
      {t(text, { count, eventName })}
    </ConfirmModal>
  );
}
