/*
 * Asks somebody for their food needs, either as a note or as a tick for having none. What is saved
 * becomes the form's starting values, and the same values later decide whether there is anything
 * new to save. The version travels through the form unseen and goes back with the answer.
 */
import { useStaffDocumentsLabels } from "@/artists/useStaffDocumentsLabels";
import { Form } from "@/kernel/form/Form";
import { CheckboxField, TextAreaField } from "@/kit/form/fields";
import { Card } from "@/kit/layout/Card";
import type { MyEvent } from "@/people/my-shifts-api";
import { SaveButton } from "../page/SaveButton";
import { useMyInductionActions } from "./useMyInductionActions";

interface FoodNeedsCardProps {
  token: string;
  eventId: string;
  foodNeeds: NonNullable<MyEvent["foodNeeds"]>;
}

/** What the kitchen should know of somebody. */
export function FoodNeedsCard({ token, eventId, foodNeeds }: FoodNeedsCardProps) {
  const { t } = useStaffDocumentsLabels();
  const { setDietary } = useMyInductionActions(token);
  const { answered, needs, fromApplication, version } = foodNeeds;
  // The tick is derived: it is set only where somebody has answered and left neither a note nor
  // any needs. An unanswered form therefore starts without it.
  const saved = { hasNone: answered && !foodNeeds.note && !needs.length, note: foodNeeds.note ?? "", version };
  return (
    <Card
      title={t("mine.foodTitle")}
      subtitle={t(fromApplication && saved.note ? "mine.foodFromApplication" : "mine.foodHint")}
    >
      <Form
        aria-label={t("mine.foodTitle")}
        draftPlace={`food/${eventId}`}
        initialValues={saved}
        onSubmit={(needs) => setDietary({ eventId, ...needs })}
      >
        {({ values: { hasNone, note } }) => {
          // Both notes are trimmed, so added spaces at either end don't count as a change.
          const isChanged = hasNone !== saved.hasNone || note.trim() !== saved.note.trim();
          const isSaid = hasNone || !!note.trim();
          // Saving needs a tick or a note. An answer given earlier must also differ from what is
          // saved, but one that came from an application can be saved as it stands, which confirms
          // it.
          return (
            <>
              <CheckboxField name="hasNone" label={t("mine.noFoodNeeds")} />
              {!hasNone && (
                <TextAreaField
                  name="note"
                  label={t("mine.foodLabel")}
                  placeholder={t("mine.foodPlaceholder")}
                  rows={2}
                  maxLength={500}
                />
              )}
              <SaveButton
                variant="tertiary"
                size="lg"
                disabled={!isSaid || (answered && !fromApplication && !isChanged)}
              >
                {t("mine.saveFood")}
              </SaveButton>
            </>
          );
        }}
      </Form>
    </Card>
  );
}
