/*
 * Asks what a paper is and which act it belongs to, and sends both together when the user
 * confirms. The choices live in local state that starts from the paper, so nothing is saved by
 * choosing alone. Each change of act is reported through `onMove`, so that the parent can react
 * before anything is confirmed. The same form brings back a dismissed paper, with other wording.
 */
import { useState } from "react";
import { Button } from "@/kit/actions/Button";
import { FormControl } from "@/kit/form/FormControl";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { Select } from "@/kit/select/Select";
import { PAPER_KINDS, type PaperworkAct, type PaperworkPaper } from "./papers";
import { usePaperworkActions } from "./usePaperworkActions";
import { usePaperworkLabels } from "./usePaperworkLabels";

interface PaperKindDecisionProps {
  eventId: string;
  paper: PaperworkPaper;
  /** Those with a booking. */
  acts: PaperworkAct[];
  /** Told once another act than the file's is chosen, and when it no longer is. */
  onMove: (isMoved: boolean) => void;
}

/** What a file is and whose, which only a person can say; also how one that was set aside comes back. */
export function PaperKindDecision({ eventId, paper, acts, onMove }: PaperKindDecisionProps) {
  const { t, kindLabel } = usePaperworkLabels();
  const { confirm, dismiss } = usePaperworkActions(eventId);
  const { id: paperId, version, status, allowedActions, booking } = paper;
  // A confirmed paper starts folded behind a change button; with any other status the form is open
  // from the start.
  const [isOpen, setOpen] = useState(status !== "confirmed");
  // The settled kind goes before the suggested one. A suggestion is only filled in beforehand and
  // still needs the confirm button.
  const [kind, setKind] = useState(paper.kind ?? paper.suggestedKind ?? "");
  const [bookingId, setBookingId] = useState(booking?.talentBookingId ?? "");
  if (!isOpen)
    return (
      <Button size="sm" variant="tertiary" fitContent onClick={() => setOpen(true)}>
        {t("paperwork.drawer.change")}
      </Button>
    );

  const isDismissed = status === "dismissed";
  const kinds = PAPER_KINDS.map((value) => ({ value, label: kindLabel(value) }));
  const bookings = acts.map((act) => ({ value: act.talentBookingId ?? "", label: act.performerName }));
  // Compares with the booking that the paper has now. For a paper on `b1`, choosing `b2` is a move
  // and going back to `b1` is not; for a paper without a booking, any choice is a move. Confirming
  // sends the booking only after a move and otherwise leaves it undefined.
  const isMovedTo = (id: string) => id !== booking?.talentBookingId;
  // Names the kind on the button, so the user sees what is about to be confirmed. A dismissed
  // paper gets the restore wording instead.
  const confirmLabel = kind
    ? t("paperwork.drawer.confirmAs", { kind: kindLabel(kind) })
    : t("paperwork.drawer.confirm");
  return (
    <SurfaceCard data-walkthrough="em-paperwork-decide" className="tw:flex tw:flex-col tw:gap-4">
      <h3 className="tw:text-base tw:font-semibold">
        {t(isDismissed ? "paperwork.drawer.restoreTitle" : "paperwork.drawer.whatIsIt")}
      </h3>
      <FormControl label={t("paperwork.add.kind")} htmlFor={`paper-kind-${paperId}`}>
        <Select
          id={`paper-kind-${paperId}`}
          placeholder={t("paperwork.drawer.chooseKind")}
          options={kinds}
          value={kinds.find(({ value }) => value === kind) ?? null}
          onChange={(option) => setKind(option?.value ?? "")}
        />
      </FormControl>
      <FormControl label={t("paperwork.add.act")} htmlFor={`paper-act-${paperId}`}>
        <Select
          id={`paper-act-${paperId}`}
          placeholder={t("paperwork.add.chooseAct")}
          options={bookings}
          value={bookings.find(({ value }) => value === bookingId) ?? null}
          onChange={(option) => {
            // The parent is told on every change and not just the first, because choosing the
            // original act again has to bring its hidden sections back.
            const chosen = option?.value ?? "";
            setBookingId(chosen);
            onMove(isMovedTo(chosen));
          }}
        />
      </FormControl>
      <div className="tw:flex tw:flex-wrap tw:gap-2">
        <Button
          data-confirms
          disabled={!kind || !bookingId}
          isLoading={confirm.isPending}
          onClick={() =>
            confirm.start({ paperId, version, kind, bookingId: isMovedTo(bookingId) ? bookingId : undefined })
          }
        >
          {isDismissed ? t("paperwork.drawer.restore") : confirmLabel}
        </Button>
        {allowedActions.includes("dismiss") && (
          <Button variant="tertiary" isLoading={dismiss.isPending} onClick={() => dismiss.start({ paperId, version })}>
            {t("paperwork.drawer.dismiss")}
          </Button>
        )}
      </div>
      {dismiss.dialog}
    </SurfaceCard>
  );
}
