/*
 * Loads one paper and shows it in a drawer, with the sections that fit its kind and status. The
 * decision on kind and act comes first; the contract, invoice and rider sections follow only once
 * the paper is confirmed or applied. While another act is chosen but not yet confirmed, all
 * sections that act on the booking are hidden. The footer's buttons fetch the file addresses
 * through queries of their own.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { fileAddress } from "@/kernel/api/file-address";
import { notifyError } from "@/kernel/store/notices";
import { Button } from "@/kit/actions/Button";
import { Drawer } from "@/kit/dialogs/Drawer";
import { LoadState } from "@/kit/status/LoadState";
import { PaperStatusBadge } from "./ActCard";
import { BookingTermsSection } from "./booking-terms";
import { ContractTermsSection } from "./ContractTermsSection";
import { InvoiceSection } from "./InvoiceSection";
import { PaperHistoryList, PaperNewerVersionNotice, PaperReadingNotice, PaperSourceLine } from "./paper-notes";
import { PaperKindDecision } from "./PaperKindDecision";
import { paperFileQuery, paperQuery, type PaperFile, type PaperworkAct } from "./papers";
import { RiderAdvanceSection } from "./RiderAdvanceSection";
import { usePaperworkLabels } from "./usePaperworkLabels";

interface PaperDrawerProps {
  eventId: string;
  paperId: string;
  /** Those with a booking. */
  acts: PaperworkAct[];
  canEdit: boolean;
  onClose: () => void;
}

/** One file from an agent: what Orin read in it, and what can be done with it. */
export function PaperDrawer({ eventId, paperId, acts, canEdit, onClose }: PaperDrawerProps) {
  const { t } = usePaperworkLabels();
  const paper = useQuery(paperQuery(eventId, paperId));
  // Falls back to an empty object because the title and footer are drawn before the paper has
  // loaded.
  const { kind, hasSignedCopy } = paper.data ?? {};
  // Holds the `decided` key under which another act was chosen, and not a plain flag. Once the
  // move is confirmed and the paper comes back changed, the key no longer matches, and the hidden
  // sections return without anybody resetting this.
  const [movedAfter, setMovedAfter] = useState<string>();
  return (
    <Drawer
      open
      isBodyTabStop
      title={paper.data ? paper.data.filename || t("paperwork.untitled") : t("section.views.paperwork")}
      panelClassName="tw:w-[560px]"
      className="tw:flex tw:flex-col tw:gap-6"
      onClose={onClose}
      footer={
        paper.data && (
          <>
            {hasSignedCopy && <OpenFileButton {...{ eventId, paperId }} which="signed_copy" />}
            <OpenFileButton {...{ eventId, paperId }} which="file" />
          </>
        )
      }
    >
      <LoadState of={paper}>
        {(data) => {
          const block = { eventId, paper: data, canEdit };
          const isChecked = /^(confirmed|applied)$/.test(data.status);
          // Sums up the decision as one string; missing values leave gaps, as in
          // `contract,,confirmed,b1`. As the key of `PaperKindDecision` it throws away that
          // component's choices when any of the four values changes, while a refetch that brings
          // the same values keeps them.
          const decided = [data.kind, data.suggestedKind, data.status, data.booking?.talentBookingId].join();
          return (
            <>
              <div className="tw:flex tw:flex-col tw:items-start tw:gap-2">
                <PaperStatusBadge status={data.status} />
                <PaperSourceLine paper={data} />
              </div>
              <PaperReadingNotice {...block} />
              <PaperNewerVersionNotice paper={data} />
              {canEdit && data.status !== "applied" && (
                <PaperKindDecision
                  // Starts afresh with whatever was decided.
                  key={decided}
                  {...{ eventId, acts }}
                  paper={data}
                  onMove={(isMoved) => setMovedAfter(isMoved ? decided : undefined)}
                />
              )}
              {/* They act on the booking that the file has, and not on one that is only chosen yet. */}
              {movedAfter !== decided && (
                <>
                  {kind === "contract" && isChecked && <ContractTermsSection {...block} />}
                  {kind === "invoice" && isChecked && <InvoiceSection {...block} />}
                  {kind?.endsWith("_rider") && isChecked && <RiderAdvanceSection {...block} />}
                  <BookingTermsSection {...block} />
                </>
              )}
              <PaperHistoryList paper={data} />
            </>
          );
        }}
      </LoadState>
    </Drawer>
  );
}

type OpenFileButtonProps = Pick<PaperDrawerProps, "eventId" | "paperId"> & { which: PaperFile };

/**
 * Draws a real link once there is an address that `fileAddress` accepts, so the browser opens the
 * tab itself. Until then it is a button, which shows as loading while the query runs.
 */
function OpenFileButton({ eventId, paperId, which }: OpenFileButtonProps) {
  const { t } = usePaperworkLabels();
  const link = useQuery(paperFileQuery(eventId, paperId, which));
  const address = fileAddress(link.data?.url);
  const label = t(which === "file" ? "paperwork.drawer.openFile" : "paperwork.drawer.openSignedCopy");
  if (address)
    return (
      <Button as="a" variant="tertiary" href={address} target="_blank" rel="noopener noreferrer">
        {label}
      </Button>
    );
  // Reached only when there is no usable address. It tells the user so and fetches again; if that
  // brings an address, the button becomes a link and has to be pressed once more.
  const explain = () => {
    notifyError(t("paperwork.errors.unsafe_link"));
    void link.refetch();
  };
  return (
    <Button variant="tertiary" isLoading={link.isFetching} onClick={explain}>
      {label}
    </Button>
  );
}
