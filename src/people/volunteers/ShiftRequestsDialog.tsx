/*
 * Lists the requests of an event page by page in a modal, each with the volunteer's name and the
 * buttons to answer it. It keeps no state of its own beyond the current page; the answers are
 * given inside ShiftRequestItem.
 */
import { useInnerPages } from "@/kernel/lists/useInnerPages";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { Pagination } from "@/kit/table/Pagination";
import { useVolunteeringLabels } from "../useVolunteeringLabels";
import { ShiftRequestItem } from "./ShiftRequestItem";
import { shiftRequestsQuery } from "./volunteering";

/** All wishes to change a shift that wait for an answer. */
export function ShiftRequestsDialog({ eventId, onClose }: { eventId: string; onClose: () => void }) {
  const { t } = useVolunteeringLabels();
  // `requests` is the query for the current page, and setPage moves to another. Its result is an
  // object with `rows`, not a bare list, which is why LoadState is told below how to recognise an
  // empty one.
  const { query: requests, page, pageCount, setPage } = useInnerPages(shiftRequestsQuery(eventId), 20);
  // The modal is always open while mounted, so the parent closes it by no longer rendering it when
  // `onClose` is called.
  return (
    <BaseModal
      isOpen
      title={t("requests.title")}
      onClose={onClose}
      actions={
        <Button variant="tertiary" onClick={onClose}>
          {t("actions.close")}
        </Button>
      }
    >
      <LoadState
        of={requests}
        loading={<LoadingPanel title={t("requests.loading")} />}
        failedTitle={t("errors.loadTitle")}
        isEmpty={({ rows }) => !rows.length}
        empty={<p className="tw:text-ink-soft">{t("requests.empty")}</p>}
      >
        {({ rows }) => (
          <>
            <ul className="tw:divide-y tw:divide-line">
              {rows.map((request) => (
                <ShiftRequestItem key={request.id} {...{ eventId, request }} showName canManage />
              ))}
            </ul>
            {pageCount > 1 && <Pagination current={page} total={pageCount} onChange={setPage} />}
          </>
        )}
      </LoadState>
    </BaseModal>
  );
}
