/*
 * Shows an event's waiting proposals in a modal, a page at a time. `useInnerPages` keeps the page
 * number and its query, `LoadState` chooses between the states of loading and the list, and what
 * can be done to a proposal is passed from the caller on to `ProposalList`.
 */
import { useTranslation } from "react-i18next";
import { useInnerPages } from "@/kernel/lists/useInnerPages";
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
  // Twenty to a page. Both buttons are disabled during a fetch, so quick presses can't run ahead
  // of what `hasMore` says about the page shown.
  const { query, page, setPage, hasMore } = useInnerPages(allProposalsQuery(eventId), 20);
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
          <Button variant="tertiary" disabled={!hasMore || query.isFetching} onClick={() => setPage(page + 1)}>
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
