/*
 * Holds the two forms that edit an agreement: one for a section, one for the consent sentence.
 * Both build a complete new agreement and hand it to onSave, whose promise goes back to the form
 * dialog. The agreement may be refreshed while a form is open, so on submit both lay the typed
 * values over its present state.
 */
import { useTranslation } from "react-i18next";
import { layOver } from "@/kernel/form/form-values";
import { FormDialog } from "@/kernel/form/FormDialog";
import { RichTextField } from "@/kernel/form/upload-fields";
import { Button } from "@/kit/actions/Button";
import { TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { buildConsentSentence, currentSection, referenceTo, visibleText, withSection } from "./agreement";
import type { Agreement, Section } from "./agreement";
import { ConsentPreview } from "./ConsentPreview";

interface AgreementDialogProps {
  agreement: Agreement;
  onSave: (agreement: Agreement) => Promise<unknown>;
  onClose: () => void;
}

/** Adds a section, or edits the `opened` one, which is there again after a colleague has removed it. */
export function SectionDialog({ agreement, opened, onSave, onClose }: AgreementDialogProps & { opened?: Section }) {
  const { t } = useTranslation("events", { keyPrefix: "customTerms" });
  // Finds the section by its content, in case its label has changed since the dialog was opened.
  // When adding, there is no content to look for and nothing is found.
  const renamed = agreement.htmlArray.find(({ html }) => html === opened?.html);
  // The order matters: the present section first, then one with the same content, and last the
  // opened one itself if neither is there. Undefined means that a new section is added.
  const section = opened && (currentSection(agreement, opened) ?? renamed ?? opened);
  const checkVisible = (html: string) => !visibleText(html) && t("errorInvalidContent");
  // The section being edited is left out by identity, so it may keep its own name.
  const isTaken = (name: string) => agreement.htmlArray.some((other) => other !== section && other.label === name);
  return (
    <FormDialog
      title={t(section ? "editRuleTitle" : "addRuleTitle")}
      size="lg"
      initialValues={section ?? { label: "", html: "" }}
      onSubmit={(values, { saved }) => {
        // An existing section may have changed since the form began with the saved values, hence
        // the merge. A new one has nothing to merge with.
        const draft = section ? layOver(section, saved, values) : values;
        return onSave(withSection(agreement, draft, section));
      }}
      onClose={onClose}
    >
      <TextField
        name="label"
        label={t("nameLabel")}
        placeholder={t("namePlaceholder")}
        required={t("errorLabelRequired")}
        check={(name) =>
          checkVisible(name) ||
          (/[{}]/.test(name) && t("errorLabelBraces")) ||
          (isTaken(visibleText(name)) && t("errorLabelTaken"))
        }
        isFirst
      />
      <RichTextField
        name="html"
        label={t("contentLabel")}
        required={t("errorContentRequired")}
        check={checkVisible}
        disableEmbeds
      />
    </FormDialog>
  );
}

export function SentenceDialog({ agreement, onSave, onClose }: AgreementDialogProps) {
  const { t } = useTranslation("events", { keyPrefix: "customTerms" });
  const { htmlArray } = agreement;
  // Made from the present sections, so the reset button offers a sentence that fits them.
  const automatic = buildConsentSentence(htmlArray);
  const example = referenceTo(htmlArray[0]?.label ?? "");
  return (
    <FormDialog
      title={t("editConsentTitle")}
      initialValues={{ mainLabel: agreement.mainLabel || automatic }}
      onSubmit={(values, { saved }) => {
        // Needs the same fallback as the initial value. With a bare empty sentence here, the
        // automatic one that the form began with would look like a change made elsewhere.
        const { mainLabel } = layOver({ mainLabel: agreement.mainLabel || automatic }, saved, values);
        return onSave({ mainLabel: mainLabel.trim(), htmlArray });
      }}
      onClose={onClose}
      actions={({ values, set }) => (
        <Button variant="ghost" disabled={values.mainLabel === automatic} onClick={() => set("mainLabel", automatic)}>
          {t("resetToDefault")}
        </Button>
      )}
    >
      {({ values }) => (
        <>
          <TextAreaField
            name="mainLabel"
            label={t("consentSentenceLabel")}
            placeholder={t("consentSentencePlaceholder")}
            hint={`${t("sectionLinkHint")} ${example} – ${t("sectionLinkHintSuffix")}`}
            required={t("errorMainLabelRequired")}
            check={(sentence) => !visibleText(sentence) && t("errorInvalidContent")}
            isFirst
          />
          <ConsentPreview mainLabel={values.mainLabel} htmlArray={htmlArray} />
        </>
      )}
    </FormDialog>
  );
}
