/*
 * Asks which of three answers the agent gave to an offer and passes the choice on with the offer's
 * and the brand's id. An answer that was already read from a reply is chosen in advance and its
 * words are quoted above the choice. While "accepted" is chosen, and the brand runs a venue, a
 * notice about the offer's space is shown too.
 */
import { FormDialog } from "@/kernel/form/FormDialog";
import { whenWanted } from "@/kernel/when-wanted";
import { RadioField } from "@/kit/form/fields";
import { Callout } from "@/kit/status/Callout";
import { useRunsVenue } from "@/venue-operations/useRunsVenue";
import type { PaperworkAct } from "./papers";
import { usePaperworkActions } from "./usePaperworkActions";
import { usePaperworkLabels } from "./usePaperworkLabels";

/**
 * The dynamic import keeps the notice's module from being loaded together with this dialog.
 */
const OfferSpaceNotice = whenWanted(
  async () => (await import("@/venue-operations/OfferSpaceNotice")).OfferSpaceNotice,
  ["venueOps"],
);

/**
 * These values are the radio options in their order, the ends of their translation keys and what
 * is sent, so a new one needs a text under paperwork.answer as well.
 */
const ANSWERS = ["accepted", "countered", "declined"] as const;

interface RecordAnswerDialogProps {
  eventId: string;
  brandId: string;
  offer: NonNullable<PaperworkAct["offer"]>;
  onClose: () => void;
}

/** What the agent says of the offer; it starts from what Orin has read. */
export function RecordAnswerDialog({ eventId, brandId, offer, onClose }: RecordAnswerDialogProps) {
  const { t } = usePaperworkLabels();
  const { recordAnswer } = usePaperworkActions(eventId);
  const runsVenue = useRunsVenue(brandId);
  // Without a suggestion nothing is quoted or chosen. A suggestion of "declined" presets that
  // option, but one that isn't in ANSWERS leaves the required field empty, so somebody has to
  // choose.
  const { answer: read = "", quote = "" } = offer.replySuggestion ?? {};
  return (
    <FormDialog
      title={t("paperwork.next.record_answer")}
      submitLabel={t("paperwork.answer.record")}
      cancelLabel={t("actions.back")}
      draftName={false}
      initialValues={{ answer: ANSWERS.find((each) => each === read) ?? "" }}
      onSubmit={({ answer }) => recordAnswer({ brandId, offerId: offer.id, answer })}
      onClose={onClose}
    >
      {({ values }) => (
        <>
          {quote && (
            <Callout iconName="sparkle">
              <p>{t("paperwork.answer.found")}</p>
              <blockquote className="tw:whitespace-pre-line">{quote}</blockquote>
            </Callout>
          )}
          <RadioField
            name="answer"
            label={t("paperwork.answer.label")}
            required
            options={ANSWERS.map((value) => ({ value, label: t(`paperwork.answer.${value}`) }))}
          />
          {values.answer === "accepted" && runsVenue && <OfferSpaceNotice brandId={brandId} offerId={offer.id} />}
        </>
      )}
    </FormDialog>
  );
}
