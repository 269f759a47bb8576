/*
 * Lets somebody give or change their score for one application. The form starts from `own`, or
 * empty where that is null, and passes the score and the trimmed comment to `onSave`. Saving stays
 * disabled until a score is chosen and the values differ from `own`.
 */
import { useTranslation } from "react-i18next";
import { Form } from "@/kernel/form/Form";
import { useFormat } from "@/kernel/format/useFormat";
import { Field } from "@/kit/form/Field";
import { TextAreaField } from "@/kit/form/fields";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { SaveButton } from "./page/SaveButton";

export interface OwnScore {
  score: number;
  comment: string;
}

interface ScoreFormProps {
  /** Tells the applications of one page apart. */
  applicationId: string;
  /**
   * Null also selects the label for a first score instead of the one for a change.
   */
  own: OwnScore | null;
  onSave: (own: OwnScore) => Promise<unknown>;
  /** Where the page's own next step is another one. */
  isBeside?: boolean;
}

/** An application's score from 1 to 5, with a comment. Texts: `eventApplications`. */
export function ScoreForm({ applicationId, own, onSave, isBeside }: ScoreFormProps) {
  const { t } = useTranslation("eventApplications", { keyPrefix: "review" });
  const format = useFormat();
  const options = [1, 2, 3, 4, 5].map((value) => ({ value, label: format.number(value) }));
  // Trims as the submit does, so spaces alone don't count as a change: with "Good" kept, "Good "
  // is the same and "Good!" isn't. Without an `own`, null never equals undefined, so nothing
  // counts as kept and the missing score alone disables the button.
  const isKept = ({ score, comment }: { score: number | null; comment: string }) =>
    score === own?.score && comment.trim() === own?.comment;
  const label = t(own ? "yourScoreChange" : "yourScore");
  return (
    <Form
      draftPlace={`score/${applicationId}`}
      initialValues={{ score: own?.score ?? null, comment: own?.comment ?? "" }}
      onSubmit={({ score, comment }) => onSave({ score: score!, comment: comment.trim() })}
    >
      {({ values }) => (
        <>
          <Field<number | null> name="score" label={label} required>
            {({ value, set }) => (
              <SegmentedSwitch
                ariaLabel={t("yourScore")}
                isFullWidth
                size="large"
                options={options}
                value={value}
                onChange={set}
              />
            )}
          </Field>
          <TextAreaField
            name="comment"
            label={t("comment")}
            placeholder={t("commentPlaceholder")}
            rows={3}
            maxLength={2000}
          />
          <SaveButton variant={isBeside ? "tertiary" : "primary"} disabled={!values.score || isKept(values)}>
            {t("save")}
          </SaveButton>
        </>
      )}
    </Form>
  );
}
