/*
 * Fetches a ticket type's printable tickets batch by batch and offers each batch to print or save,
 * or all of them as one archive. Picking a type fetches nothing yet; preparing it hands its id to
 * `useBulkTicketPrint`, which asks for one batch after another until the server reports no more.
 * Files appear in the list as they arrive, and a failure keeps those already there.
 */
import { useInfiniteQuery } from "@tanstack/react-query";
import { useEffect, useState } from "react";
import { useTranslation } from "react-i18next";
import { saveBlob } from "@/kernel/downloads/save-file";
import { notifyError, reportApiError } from "@/kernel/store/notices";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { ProgressBar } from "@/kit/status/ProgressBar";
import { RetryPanel } from "@/kit/status/RetryPanel";
import { downloadPosTickets } from "@/tickets/ticket-service";
import { TicketPicker } from "@/tickets/TicketPicker";
import { printTickets, ticketFileOf, toPdf, toZip } from "./ticket-files";

/**
 * Sent with every request and also quoted in the dialog's text, so the two agree.
 */
const BATCH_SIZE = 100;

/** A type's tickets as PDFs, one batch after another. Another type, or closing, cancels the request on its way. */
function useBulkTicketPrint(eventId: string, typeId: string) {
  // With `staleTime` at Infinity the query does not refetch by itself, which would download every
  // batch again. With `gcTime` at 0 the files leave memory once nothing shows them.
  const query = useInfiniteQuery({
    queryKey: ["printable-tickets", { typeId }],
    enabled: !!typeId,
    gcTime: 0,
    staleTime: Infinity,
    structuralSharing: false,
    initialPageParam: 0,
    async queryFn({ pageParam, signal }) {
      // The query's signal goes along with the request, which is what lets a change of type stop
      // it. `ticketsData` is taken out of the page and passed on only to make the file.
      const { ticketsData, ...batch } = await downloadPosTickets(eventId, typeId, BATCH_SIZE, pageParam, signal);
      return { ...batch, file: ticketFileOf({ ...batch, ticketsData }) };
    },
    // Undefined tells the query that this was the last batch.
    getNextPageParam: (last) => (last.hasNextOffset ? last.nextOffset : undefined),
  });
  const { data, hasNextPage, isFetching, isError, fetchNextPage } = query;
  // Each batch that arrives runs this again and so asks for the next. The `isFetching` check keeps
  // requests from overlapping, and `isError` stops a failed batch from being asked for endlessly.
  useEffect(() => {
    if (hasNextPage && !isFetching && !isError) void fetchNextPage();
  }, [data, hasNextPage, isFetching, isError, fetchNextPage]);

  // Between two batches nothing is on its way for a moment; counting `hasNextPage` as fetching
  // keeps the progress bar and the "cancel" label from flickering.
  return {
    files: data?.pages.flatMap(({ file }) => file ?? []) ?? [],
    total: data?.pages.at(-1)?.totalBatches ?? 0,
    isFetching: isFetching || (hasNextPage && !isError),
    hasFailed: isError && !isFetching,
    // If three batches are there and the fourth failed, only the fourth is asked for again.
    // Without any, the query starts over.
    retry: () => (data ? fetchNextPage() : query.refetch()),
  };
}

export function BulkPrintModal({ eventId, onClose }: { eventId: string; onClose: () => void }) {
  const { t } = useTranslation("orders", { keyPrefix: "modal.bulkPrint" });
  const { t: common } = useTranslation();
  const [typeId, setTypeId] = useState("");
  // The type being prepared, apart from the one merely picked in `typeId`. While it is empty, the
  // query stays off and the button reads "prepare".
  const [fetchedId, setFetchedId] = useState("");
  const { files, total, isFetching, hasFailed, retry } = useBulkTicketPrint(eventId, fetchedId);
  // After a failure nothing is being fetched either, so the count decides: 3 files of 4 must not
  // pass for the whole archive.
  const canDownloadAllFiles = !isFetching && files.length > 0 && files.length === total;
  const saveAll = () => toZip(files).then((archive) => saveBlob(archive, "all_tickets.zip"), reportApiError);

  // The progress value is 0 until the first batch tells the total, which avoids dividing by zero;
  // 2 files of 8 give 25.
  return (
    <BaseModal
      isOpen
      title={t("title")}
      onClose={onClose}
      actions={
        <>
          <Button variant="tertiary" onClick={onClose}>
            {common(isFetching ? "cancel" : "close")}
          </Button>
          {fetchedId ? (
            <Button disabled={!canDownloadAllFiles} onClick={() => void saveAll()}>
              {t("downloadAll")}
            </Button>
          ) : (
            <Button onClick={() => (typeId ? setFetchedId(typeId) : notifyError(t("noTicketTypeSelected")))}>
              {t("prepare")}
            </Button>
          )}
        </>
      }
    >
      <div className="tw:flex tw:flex-col tw:gap-4">
        <p className="tw:text-ink-soft">{t("body", { size: BATCH_SIZE })}</p>
        <TicketPicker
          eventId={eventId}
          withTables
          ariaLabel={t("ticketType")}
          placeholder={t("ticketType")}
          value={typeId}
          onChange={(id) => {
            // Clearing `fetchedId` too drops the former type's files from view, so they can't be
            // printed under the new type's name.
            setTypeId(id);
            setFetchedId("");
          }}
        />
        {isFetching && (
          <ProgressBar animated value={total && (100 * files.length) / total} ariaLabel={t("preparing")} />
        )}
        {files.length > 0 && (
          <RecordList isFramed>
            {files.map((file, at) => (
              <RecordRow key={file.name} title={t("batch", { number: at + 1, total })}>
                <Button variant="tertiary" size="sm" onClick={() => printTickets(file)}>
                  {common("print")}
                </Button>
                <Button variant="tertiary" size="sm" onClick={() => saveBlob(toPdf(file), file.name)}>
                  {common("download")}
                </Button>
              </RecordRow>
            ))}
          </RecordList>
        )}
        {hasFailed && <RetryPanel title={t("failed")} onRetry={retry} />}
        {fetchedId && !isFetching && !hasFailed && !files.length && <output>{t("noTicketsToPrint")}</output>}
      </div>
    </BaseModal>
  );
}
