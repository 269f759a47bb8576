/*
 * Offers to add a survey for one audience, as a card whose button creates the survey for that
 * audience alone.
 */
import { Button } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import type { SurveyAudience } from "./feedback";
import { useFeedbackLabels } from "./useFeedbackLabels";
import { useFeedbackMutations } from "./useFeedbackMutations";

interface FeedbackAudienceOfferProps {
  eventId: string;
  /**
   * Also part of the translation keys: "missed" reads audience.missed.title, missedOffer.body and
   * missedOffer.add, so a new audience needs those three texts.
   */
  audience: SurveyAudience;
}

export function FeedbackAudienceOffer({ eventId, audience }: FeedbackAudienceOfferProps) {
  const { t } = useFeedbackLabels();
  const { create } = useFeedbackMutations(eventId);
  return (
    <Card
      title={t(`audience.${audience}.title`)}
      subtitle={t(`${audience}Offer.body`)}
      rightAction={
        <Button
          size="sm"
          variant="tertiary"
          data-confirms
          isLoading={create.isPending}
          onClick={() => create.start([audience])}
        >
          {t(`${audience}Offer.add`)}
        </Button>
      }
    />
  );
}
