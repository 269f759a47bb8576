import { useState } from "react";
import { useTranslation } from "react-i18next";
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
  const [messageCount, setMessageCount] = useState(0);
  const remove = useWrite({
    async write(): Promise<boolean> {
      try {
        await EventSeriesService.remove(brandId, series.id, messageCount > 0);
        return true;
      } catch (failure) {
        if (!(failure instanceof SeriesInUseError) || messageCount > 0) throw failure;
        setMessageCount(failure.messageCount);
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
      confirmLabel={t(messageCount > 0 ? "pauseAndConfirm" : "confirm")}
      isLoading={remove.isPending}
      onConfirm={() => remove.start()}
      onClose={onClose}
    >
      {messageCount > 0 ? t("inUse", { count: messageCount }) : t("message")}
    </ConfirmModal>
  );
}
