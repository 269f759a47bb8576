/*
 * Loads one proposal by its id and shows it in a dialog, with the same row and buttons as in the
 * queue. The modal is fixed as open, so it closes only when the caller, told through onClose,
 * stops drawing it.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { LoadState } from "@/kit/status/LoadState";
import { ProposalRow, type ProposalActions } from "./ProposalList";
import { proposalQuery } from "./today";

interface SuggestionDialogProps extends ProposalActions {
  eventId: string;
  proposalId: string;
  onClose: () => void;
}

/** What Orin suggests for one section. Drawn only while it is open. */
export function SuggestionDialog({ eventId, proposalId, onClose, ...actions }: SuggestionDialogProps) {
  const { t } = useTranslation("eventOps", { keyPrefix: "tiles" });
  const proposal = useQuery(proposalQuery(eventId, proposalId));
  return (
    <BaseModal isOpen size="lg" title={t("suggestionTitle")} onClose={onClose}>
      <LoadState of={proposal}>{(loaded) => <ProposalRow proposal={loaded} {...actions} />}</LoadState>
    </BaseModal>
  );
}
