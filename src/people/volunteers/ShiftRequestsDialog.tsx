import { keepPreviousData, useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { Pagination } from "@/kit/table/Pagination";
import { useVolunteeringLabels } from "../useVolunteeringLabels";
import { ShiftRequestItem } from "./ShiftRequestItem";
import { shiftRequestsQuery } from "./volunteering";

const PAGE_SIZE = 20;

/** All wishes to change a shift that wait for an answer. */
export function ShiftRequestsDialog({ eventId, onClose }: { eventId: string; onClose: () => void }) {
  const { t } = useVolunteeringLabels();
  const [page, setPage] = useState(1);
  const { key, meta, fetchPage } = shiftRequestsQuery(eventId);
  const requests = useQuery({
    queryKey: [...key, { page }],
    queryFn: ({ signal }) => fetchPage({ page, pageSize: PAGE_SIZE }, signal),
    meta,
    placeholderData: keepPreviousData,
  });
  // The last request of the last page has been answered.
  if (page > 1 && requests.data && !requests.data.rows.length && !requests.isPlaceholderData)
    setPage(Math.max(1, Math.min(page - 1, Math.ceil((requests.data.total ?? Infinity) / PAGE_SIZE))));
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
        {({ rows, total }) => (
          <>
            <ul className="tw:divide-y tw:divide-line">
              {rows.map((request) => (
                <ShiftRequestItem key={request.id} {...{ eventId, request }} showName canManage />
              ))}
            </ul>
            {(total ?? 0) > PAGE_SIZE && (
              <Pagination current={page} total={Math.ceil(total! / PAGE_SIZE)} onChange={setPage} />
            )}
          </>
        )}
      </LoadState>
    </BaseModal>
  );
}
