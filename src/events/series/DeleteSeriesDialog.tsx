/*
 * Confirms and carries out the deletion of one series. The first press tries a plain delete; if
 * the service answers that the series is in use, the reason replaces the dialog's text and the
 * next press deletes with the pausing flag set. The obstacle state drives the flag, the text and
 * the button's label together, so they can't disagree.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { failureMessage } from "@/kernel/api/failures";
import { useWrite } from "@/kernel/form/useWrite";
import { ConfirmModal } from "@/kit/dialogs/ConfirmModal";
import { EventSeriesService, SeriesInUseError, seriesPath, type EventSeries } from "../event-series-service";

interface Props {
  brandId: string;
  series: EventSeries;
  onClose: () => void;
}

/** Asks a second time where automatic messages are sent for the series. */
export function DeleteSeriesDialog({ brandId, series, onClose }: Props) {
  const { t } = useTranslation("socialSeries", { keyPrefix: "delete" });
  /** What stands in the way of the first try. */
  const [obstacle, setObstacle] = useState<string>();
  const remove = useWrite({
    async write(): Promise<boolean> {
      try {
        // False on the first try, true once an obstacle has been shown, so nothing is paused
        // before the user has read why.
        await EventSeriesService.remove(brandId, series.id, !!obstacle);
        return true;
      } catch (failure) {
        // Any other failure goes on to useWrite. This one becomes a result of false, which gives
        // no success message and leaves the dialog open.
        if (!(failure instanceof SeriesInUseError)) throw failure;
        const { messageCount: count, cause } = failure;
        // Without a count, or with 0, the text comes from the underlying failure.
        setObstacle(count ? t("inUse", { count }) : failureMessage(cause, t("message")));
        return false;
      }
    },
    refreshes: { path: seriesPath(brandId) },
    success: (isDeleted) => (isDeleted ? t("done") : undefined),
    onSuccess: (isDeleted) => isDeleted && onClose(),
  });
  return (
    <ConfirmModal
      isOpen
      tone="danger"
      title={t("title", { name: series.name })}
      confirmLabel={t(obstacle ? "pauseAndConfirm" : "confirm")}
      isLoading={remove.isPending}
      onConfirm={() => remove.start()}
      onClose={onClose}
    >
      {obstacle ?? t("message")}
    </ConfirmModal>
  );
}
