import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { LoadState } from "@/kit/status/LoadState";
import { NothingToDecide } from "./ProposalQueueCard";
import { ProposalList, type ProposalActions } from "./ProposalList";
import { allProposalsQuery } from "./today";

interface AllProposalsDialogProps extends ProposalActions {
  eventId: string;
  onClose: () => void;
}

/** Everything that waits for a decision, page by page. Drawn only while it is open. */
export function AllProposalsDialog({ eventId, onClose, ...actions }: AllProposalsDialogProps) {
  const { t } = useTranslation("eventOps", { keyPrefix: "all" });
  const [page, setPage] = useState(1);
  const query = useQuery(allProposalsQuery(eventId, page));
  // The last ones of the last page have just been decided.
  if (page > 1 && query.data?.rows.length === 0) setPage(page - 1);
  return (
    <BaseModal
      isOpen
      size="lg"
      title={t(actions.canDecide ? "title" : "undecided")}
      onClose={onClose}
      actions={
        <>
          <Button variant="tertiary" disabled={page === 1 || query.isFetching} onClick={() => setPage(page - 1)}>
            {t("previous")}
          </Button>
          <Button
            variant="tertiary"
            disabled={!query.data?.hasMore || query.isFetching}
            onClick={() => setPage(page + 1)}
          >
            {t("next")}
          </Button>
        </>
      }
    >
      <LoadState
        of={query}
        failedTitle={t("error")}
        isEmpty={({ rows }) => rows.length === 0}
        empty={<NothingToDecide />}
      >
        {({ rows }) => <ProposalList proposals={rows} {...actions} />}
      </LoadState>
    </BaseModal>
  );
}
