import { useEffect, useRef } from "react";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { Button } from "@/kit/actions/Button";
import { Field } from "@/kit/form/Field";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { Textarea } from "@/kit/inputs/Textarea";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { LEAD_NOTES_LENGTH } from "@/site/leads";
import { useLeadLabels } from "@/site/useLeadLabels";
import { cutText } from "@/kit/values/cut-text";

export interface LeadInput {
  rating: string | null;
  notes: string;
  isDeclined: boolean;
}

interface LeadEditorProps {
  /** Tells the drafts of one page apart. */
  id: string;
  title: string;
  hint: string;
  ratings: string[];
  start: LeadInput;
  /** The visitor has taken back their consent since, which nobody changes here. */
  isWithdrawn?: boolean;
  /** `seen` is what the input was typed over, which may be older than what is saved by now. */
  onSave: (input: LeadInput, seen: LeadInput) => Promise<unknown>;
  onClose: () => void;
}

/** What booth staff note about a visitor, right after the scan or later. */
export function LeadEditor({ id, title, hint, ratings, start, isWithdrawn, onSave, onClose }: LeadEditorProps) {
  const { t } = useLeadLabels();
  const heading = useRef<HTMLHeadingElement>(null);
  // The scan field, which had the focus, takes nothing for now. A field would bring up the phone's keyboard.
  useEffect(() => heading.current?.focus(), []);
  // A word that the exhibitor no longer uses still stands with the lead.
  const words = [...new Set([...ratings, start.rating].filter((word) => !!word))] as string[];
  return (
    <SurfaceCard as="section" aria-label={title} className="tw:flex tw:flex-col tw:gap-5">
      <div className="tw:wrap-anywhere">
        <h2 ref={heading} tabIndex={-1} className="tw:text-xl tw:font-semibold tw:outline-none">
          {title}
        </h2>
        <p className="tw:text-ink-soft tw:empty:hidden">{hint}</p>
      </div>
      <Form
        draftPlace={id}
        // The next visitor can't wait until a lost connection is back.
        draftStays
        initialValues={start}
        onSubmit={({ notes, ...rest }, { saved }) =>
          onSave({ ...rest, notes: cutText(notes.trim(), LEAD_NOTES_LENGTH) }, saved)
        }
      >
        <Field<string | null> name="rating" label={t("rating.label")}>
          {({ value, set }) => (
            <SegmentedSwitch
              ariaLabel={t("rating.label")}
              size="large"
              wrap
              options={words.map((word) => ({ value: word, label: word }))}
              value={value}
              onChange={set}
            />
          )}
        </Field>
        <Field<string> name="notes" label={t("notes.label")} hint={t("notes.hint")}>
          {({ id: fieldId, value, set, leave }) => (
            <Textarea
              id={fieldId}
              rows={3}
              maxLength={LEAD_NOTES_LENGTH}
              value={value}
              onChange={({ target }) => set(target.value)}
              onBlur={leave}
            />
          )}
        </Field>
        {isWithdrawn ? (
          <p>{t("contact.refused")}</p>
        ) : (
          <Field<boolean> name="isDeclined" label={t("contact.question")}>
            {({ value, set }) => (
              <SegmentedSwitch
                ariaLabel={t("contact.question")}
                size="large"
                stackOnSmallScreens
                options={[
                  { value: false, label: t("contact.allowed") },
                  { value: true, label: t("contact.refused") },
                ]}
                value={value}
                onChange={set}
              />
            )}
          </Field>
        )}
        <div className="tw:flex tw:flex-col tw:gap-2">
          <SubmitButton size="lg" fitContent={false} fullWidth data-main-action>
            {t("actions.save")}
          </SubmitButton>
          <Button size="lg" variant="tertiary" fullWidth onClick={onClose}>
            {t("actions.close")}
          </Button>
        </div>
      </Form>
    </SurfaceCard>
  );
}
