/*
 * Asks for confirmation before a performance is deleted, naming the act and, where it is known,
 * the stage. It deletes nothing itself: the parent does so in `onConfirm`.
 */
import { Trans, useTranslation } from "react-i18next";
import { StageBadge } from "@/kit/badges/StageBadge";
import { ConfirmModal } from "@/kit/dialogs/ConfirmModal";
import type { StageRecord } from "../stages";

interface PerformanceDeleteDialogProps {
  artistName: string;
  /**
   * Without it another text is chosen, one that needs no stage, so the empty badge name below
   * isn't meant to be seen.
   */
  stage?: StageRecord;
  onClose: () => void;
  /**
   * The modal is open for as long as it is rendered, so the parent has to stop rendering it here
   * as well as in `onClose`.
   */
  onConfirm: () => void;
}

export function PerformanceDeleteDialog({ artistName, stage, onClose, onConfirm }: PerformanceDeleteDialogProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "schedule" });
  return (
    <ConfirmModal
      isOpen
      tone="danger"
      title={t("deleteModal.title")}
      cancelLabel={t("deleteModal.cancel")}
      confirmLabel={t("deleteModal.confirm")}
      onClose={onClose}
      onConfirm={onConfirm}
    >
      <Trans
        t={t}
        i18nKey={stage ? "deleteModal.descriptionOnStage" : "deleteModal.description"}
        values={{ artist: artistName }}
        components={{
          artist: <strong />,
          stage: <StageBadge emphasis="primary" name={stage?.name ?? ""} color={stage?.color} />,
        }}
      />
    </ConfirmModal>
  );
}
