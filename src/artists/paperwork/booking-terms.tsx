/*
 * Shows where a document and a booking disagree and lets the booking take over the document's
 * values. The list only displays, and its label says whose values they are, so it serves a file as
 * well as an offer. The section adds the button and a confirmation, then sends the names of the
 * differing fields rather than their values.
 */
import { Button } from "@/kit/actions/Button";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { Part } from "@/kit/layout/Part";
import type { Difference, PaperworkPaper } from "./papers";
import { usePaperworkActions } from "./usePaperworkActions";
import { usePaperworkLabels } from "./usePaperworkLabels";

/** Where a file, or the offer, says something else than the booking. */
export function BookingDifferenceList({
  differences,
  documentLabel,
}: {
  differences: Difference[];
  documentLabel: string;
}) {
  // The values are of unknown type, so valueText is given the field's name along with each of
  // them.
  const { t, valueText } = usePaperworkLabels();
  if (!differences.length) return null;
  return (
    <ul className="tw:flex tw:flex-col tw:gap-3">
      {differences.map(({ field, booking, document }) => (
        <li key={field}>
          <div className="tw:font-medium">{t(`paperwork.fields.${field}`, { defaultValue: field })}</div>
          <div className="tw:text-sm tw:text-ink-soft">
            {t("paperwork.differences.line", {
              booking: valueText(field, booking),
              document: documentLabel,
              value: valueText(field, document),
            })}
          </div>
        </li>
      ))}
    </ul>
  );
}

interface BookingTermsSectionProps {
  eventId: string;
  paper: PaperworkPaper;
  canEdit: boolean;
}

/** Lets the booking take over what a checked file says. */
export function BookingTermsSection({ eventId, paper, canEdit }: BookingTermsSectionProps) {
  const { t, kindLabel } = usePaperworkLabels();
  const { applyBookingValues } = usePaperworkActions(eventId);
  const question = useConfirm();
  const { id: paperId, booking, bookingDifferences: differences, status } = paper;
  // Needs a booking, at least one difference and a paper that is "confirmed" or "applied"; one
  // that is "found" or "dismissed" shows nothing. The return stands below the hooks because React
  // needs the same hooks to run on each render.
  if (!booking || !differences.length || !/^(confirmed|applied)$/.test(status)) return null;

  const kind = kindLabel(paper.kind);
  // The booking comes in as an argument because the null check above doesn't narrow its type
  // inside a function declaration. The version taken from it is the booking's, not the paper's.
  async function use({ talentBookingId, version }: NonNullable<typeof booking>) {
    const isSure = await question.confirm({
      title: t("paperwork.bookingTerms.confirmTitle"),
      message: t("paperwork.bookingTerms.confirmBody", { kind }),
      confirmLabel: t("paperwork.bookingTerms.use"),
      cancelLabel: t("actions.back"),
    });
    // Taken from the render in which the button was pressed, so these are the differences that
    // were listed then, even if newer data arrives while the question is open.
    const fields = differences.map(({ field }) => field);
    // Backing out of the question sends nothing.
    if (isSure) applyBookingValues.start({ talentBookingId, version, paperId, fields });
  }
  return (
    <Part title={t("paperwork.bookingTerms.title")} data-walkthrough="em-paperwork-booking">
      <p>{t("paperwork.bookingTerms.intro", { kind })}</p>
      <BookingDifferenceList differences={differences} documentLabel={kind} />
      {canEdit && (
        <Button
          size="sm"
          variant="tertiary"
          fitContent
          isLoading={applyBookingValues.isPending}
          onClick={() => void use(booking)}
        >
          {t("paperwork.bookingTerms.use")}
        </Button>
      )}
      {question.dialog}
    </Part>
  );
}
